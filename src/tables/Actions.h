#pragma once

#include <string_view>

namespace tables {

// What quests and marathons count. The game server tells it: each time that the club does something, or the value that
// it has reached.
enum class Action {
    None,

    MatchPlayed,
    MatchWon,
    GoalScored,
    CleanSheet,  // A match without a goal conceded.
    WorldTourMatchWon,
    TournamentPlayed,
    TournamentWon,
    ChampionshipPlayed,
    ChampionsLeagueMatchWon,
    Training,
    MasterClass,
    FootballerBought,
    FootballerSold,
    FootballerSigned,
    FootballerHealed,
    MoneyCollected,  // Of the club's base: each collection counts once.
    XpCollected,
    ProPointsCollected,
    Construction,
    SponsorPackOpened,
    ShopPackOpened,
    DailyQuestDone,
    BoosterSpent,

    ManagerLevel,
    League,
    Best11,
    Talent,  // The highest in the squad.
    Rarity,
    WorldTourCountries,
    BuildingLevel,
};

}  // namespace tables
