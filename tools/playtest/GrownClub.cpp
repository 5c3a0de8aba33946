/*
 * Changes the server's data of a club so that many screens have something to show. GrowClub gives
 * it a higher level, resources, buildings and a new squad with lineups. StirClub can be called
 * again and again: it adds resources, fills up the squad and moves every footballer to another
 * stage, depending on the turn. It also renews the daily quests and sponsor packs.
 */
#include "playtest/Stage.h"
#include "server/economy/Buildings.h"
#include "server/economy/Resources.h"
#include "server/squad/Footballers.h"
#include "server/squad/Squad.h"

// A club as it may be after some weeks.
namespace client::playtest {

namespace {
constexpr int GROWN_MANAGER_LEVEL = 14, GROWN_ELO = 1900, GROWN_BUILDING_LEVEL = 5, GROWN_FOOTBALLER_LEVEL = 20;

void GrowBase(server::Request& request) {
    for (const tables::BuildingParams& row : request.tables.BuildingsParameters.Buildings)
        SetBuildingLevel(request, row.Id, GROWN_BUILDING_LEVEL);
    // Comes after the levels are set, because the allowed upgrades are read from the table for the
    // level a building has now.
    for (vamra::Building& building : *request.details.mutable_buildings()) {
        const auto* level = request.tables.BuildingsParameters.GetById(building.id())->GetLevel(building.level());
        building.clear_upgrades();
        for (const tables::IdLevelPair& allowed : level->AllowedUpgrades.Upgrades) {
            vamra::ComplexUpgrade& part = *building.add_upgrades();
            part.set_id(allowed.Id);
            part.set_buildingid(building.id());
            // The part has just been added, so a size of 1 means the first. It gets the full level
            // and the others one less: with 5 allowed, 5, 4, 4. So there is still something to
            // upgrade.
            part.set_level(building.upgrades_size() == 1 ? allowed.Level : allowed.Level - 1);
        }
    }
    FillStores(request, .6f);
}

void GrowSquad(server::Request& request) {
    using namespace vamra;
    std::vector<Position> positions = request.tables.ServerRules.NewClub.Squad;
    positions.insert(positions.end(), {LD, RD, CD, DM, RF, CF});
    request.details.clear_kickers();
    for (int index = 0; const Position position : positions) {
        // Every second footballer is common; the others go through the rarities. Indices 0 to 9
        // give 0, 0, 1, 0, 2, 0, 3, 0, 4, 0, and then it starts over.
        const int rarity = index % 2 == 0 ? index / 2 % 5 : 0;
        const server::FootballerOrder order{position, GROWN_FOOTBALLER_LEVEL + request.dice.Between(-4, 0),
                                            request.dice.Between(4, 7), rarity};
        Kicker& kicker =
            AddToSquad(request, MakeFootballer(request.tables, request.dice, order, request.details.kickers()));
        const auto& perks = server::PerksFor(position);
        // Tops up the perks he was made with: at least one for rarity 1, two from rarity 2 on. One
        // added as the second has level 2.
        for (int count = kicker.perks_size(); count < std::min(rarity, 2); ++count) {
            Perk& perk = *kicker.add_perks();
            perk.set_type(perks[static_cast<size_t>(index + count) % perks.size()]);
            perk.set_level(1 + count);
        }
        ++index;
    }
    // The last in the list and the last but two are injured. This has to happen before the lineup
    // is chosen, as that takes only those who may play at this moment.
    Injure(request, *request.details.mutable_kickers()->rbegin(), HEAVY);
    Injure(request, *(request.details.mutable_kickers()->rbegin() + 2), LIGHT);

    server::Kickers fit;
    for (const Kicker& kicker : request.details.kickers())
        if (server::MayPlay(kicker, request.now)) *fit.Add() = kicker;
    vamra::Formation lineup = server::BestLineup(request.tables, fit);
    // Both builders get the same lineup, each copy with its own source in the key.
    for (const auto source : {TEAM_BUILDER, COMMON_MATCH_BUILDER}) {
        lineup.mutable_key()->set_source(source);
        SavedLineup(request, source) = lineup;
    }
}

// Done master classes and running ones, points to spend, the end of a training, an injury, and one with nothing to do.
void BringToStage(vamra::Kicker& kicker, int stage, vamra::MasterClassType type, Moment now) {
    constexpr int LEVEL_WITH_ROOM = 12;
    kicker.clear_master_class();
    // Points and training are written in every stage, with 0 where they don't belong, so that
    // those of an earlier turn don't remain. Times are in milliseconds: this training ends after
    // 40 seconds.
    kicker.set_skill_points(stage == 1 ? 5 : 0);
    kicker.set_training_end_date(stage == 2 ? now + 40'000 : 0);
    // Lowers those above 12 and leaves the others as they are.
    kicker.set_level(std::min(kicker.level(), LEVEL_WITH_ROOM));
    if (stage == 0 || stage == 4) {
        kicker.mutable_master_class()->set_masterclasstype(type);
        // Stage 0 has an end date of 0 and stands for the finished class; in stage 4 it has a
        // minute to go.
        kicker.mutable_master_class()->set_masterclassenddate(stage == 4 ? now + 60'000 : 0);
    } else if (stage == 3) {
        kicker.set_injury(vamra::HEAVY);
        kicker.set_injury_update_time(now + 600'000);
    }
}
}  // namespace

void GrowClub(server::Request& request) {
    using namespace vamra;
    request.info.set_manager_level(GROWN_MANAGER_LEVEL);
    ProfilePvPLeague& league = *request.details.mutable_pvp_league();
    // The highest rating is set along with the current one, so that it isn't below it.
    league.set_elo(GROWN_ELO);
    league.set_max_elo(GROWN_ELO);
    league.set_league_level(request.tables.LeaguesParameters.GetLeagueNumberByPoints(GROWN_ELO));
    const std::pair<ResourceType, int> owned[] = {
        {MONEY, 125'000},    {XP, 48'000},          {PRO_POINTS, 9'500},     {BOOSTERS, 2'400},     {TICKET, 12},
        {RARE_CONTRACT, 60}, {UNIQUE_CONTRACT, 25}, {LEGENDARY_CONTRACT, 4}, {SUPERIOR_CONTRACT, 1}};
    for (const auto& [type, amount] : owned) server::Change(request, type, amount);
    GrowBase(request);
    GrowSquad(request);
    request.details.clear_transfer();
}

void StirClub(server::Request& request, int turn) {
    using namespace vamra;
    constexpr int FOOTBALLERS = 24, STAGES = 6, MASTER_CLASSES = 4, PACKS = 3;
    for (const ResourceType type : {MONEY, XP, PRO_POINTS, BOOSTERS})
        server::Change(request, type, type == MONEY ? 500'000 : type == BOOSTERS ? 3'000 : 50'000);
    for (const ResourceType type : {RARE_CONTRACT, UNIQUE_CONTRACT, TICKET}) server::Change(request, type, 20);

    // 24 footballers are six stages times four master classes, so each stage occurs with each
    // class.
    while (request.details.kickers_size() < FOOTBALLERS)
        AddToSquad(request, MakeFootballer(request.tables, request.dice, {.level = 12, .talent = 4, .rarity = 2}));
    for (int index = 0; index < request.details.kickers_size(); ++index) {
        // Indices 0 to 5 get class 1, 6 to 11 class 2, and from 24 on it starts again with 1. The
        // stage moves on with the turn: index 3 is injured in turn 0 and in a running class in
        // turn 1.
        const auto type = static_cast<MasterClassType>(1 + index / STAGES % MASTER_CLASSES);
        BringToStage(*request.details.mutable_kickers(index), (index + turn) % STAGES, type, request.now);
    }

    for (auto& daily : *request.club.mutable_quests()->mutable_dailies()) {
        daily.set_progress(99'999);
        daily.set_collected(false);
    }
    request.club.mutable_quests()->set_daily_pack_taken(false);
    // Cleared first, or each call would add three more. The new ones have slots 1 to 3 and packs 5
    // to 7.
    request.details.clear_sponsor_packs();
    for (int slot = 1; slot <= PACKS; ++slot) {
        SponsorPack& pack = *request.details.add_sponsor_packs();
        pack.set_index_in_player_packs_list(slot);
        pack.set_pack_id(4 + slot);
        pack.set_league_id(3);
    }
}

}  // namespace client::playtest
