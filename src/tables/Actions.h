#pragma once

#include <array>
#include <string_view>
#include <utility>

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
inline std::array<std::pair<std::string_view, Action>, 30> Names(Action) {
    return {{{"MatchPlayed", Action::MatchPlayed},
             {"MatchWon", Action::MatchWon},
             {"GoalScored", Action::GoalScored},
             {"CleanSheet", Action::CleanSheet},
             {"WorldTourMatchWon", Action::WorldTourMatchWon},
             {"TournamentPlayed", Action::TournamentPlayed},
             {"TournamentWon", Action::TournamentWon},
             {"ChampionshipPlayed", Action::ChampionshipPlayed},
             {"ChampionsLeagueMatchWon", Action::ChampionsLeagueMatchWon},
             {"Training", Action::Training},
             {"MasterClass", Action::MasterClass},
             {"FootballerBought", Action::FootballerBought},
             {"FootballerSold", Action::FootballerSold},
             {"FootballerSigned", Action::FootballerSigned},
             {"FootballerHealed", Action::FootballerHealed},
             {"MoneyCollected", Action::MoneyCollected},
             {"XpCollected", Action::XpCollected},
             {"ProPointsCollected", Action::ProPointsCollected},
             {"Construction", Action::Construction},
             {"SponsorPackOpened", Action::SponsorPackOpened},
             {"ShopPackOpened", Action::ShopPackOpened},
             {"DailyQuestDone", Action::DailyQuestDone},
             {"BoosterSpent", Action::BoosterSpent},
             {"ManagerLevel", Action::ManagerLevel},
             {"League", Action::League},
             {"Best11", Action::Best11},
             {"Talent", Action::Talent},
             {"Rarity", Action::Rarity},
             {"WorldTourCountries", Action::WorldTourCountries},
             {"BuildingLevel", Action::BuildingLevel}}};
}

}  // namespace tables
