/*
 * Changes a club directly at a tester's request: resources, ranks, quests, buildings,
 * competitions, offers and footballers, or a whole new start. The handlers are registered through
 * a wrapper that checks the permission first, except for one that refuses everybody. The large
 * "debug" request carries many optional changes in one message and goes through them group by
 * group; in most fields zero, a negative number or absence means that nothing is asked. A refusal
 * in a late group also undoes what the earlier ones changed, so a request takes effect as a whole
 * or not at all.
 */
#include "protocol/ClubResources.h"
#include "protocol/Values.h"
#include "server/Features.h"
#include "server/Tutorial.h"
#include "server/competitions/WorldTour.h"
#include "server/economy/Buildings.h"
#include "server/economy/Quests.h"
#include "server/economy/Resources.h"
#include "server/economy/Rewards.h"
#include "server/squad/Footballers.h"
#include "server/squad/Squad.h"

// What testers ask for through the console. Each request is refused without the permission, and so is what has no
// meaning here: the console must not report a change that did not happen.
namespace server {

namespace {
constexpr int64_t DEBUG_MINUTE_MS = 60'000;

[[noreturn]] void RefuseTester(const std::string& why) { throw Refusal(common::INVALID_REQUEST, why); }

// Makes a plain function for each handler, of the form that Commands::On takes, with the handler's
// own answer type or none. The check comes before the handler can touch the club.
template <auto handle, class Question>
auto ForTesters(Request& request, const Question& question) {
    if (!IsTester(request)) RefuseTester("only for testers");
    return handle(request, question);
}

// All that is left is what leads the player to his club.
void StartAnew(Request& request, const vamra::DebugResources& asked) {
    // The new club is built beside the old one, which stays as it is during this request.
    Club& club = request.successor.emplace();
    *club.mutable_profile()->mutable_account() = request.club.profile().account();
    // A reset keeps the linked accounts, a deletion drops them.
    if (!asked.delete_()) *club.mutable_accounts() = request.club.accounts();
    club.set_create_date(request.now);
    club.set_dice(request.dice.Next());
    club.set_last_push(request.club.last_push());  // The client takes a lower number for news that it has heard.
    Request anew(club, request.tables, request.now);
    // Login and profile id stay the same, so the new club is saved to the old one's file. The id
    // is set before the steps for new clubs run, so that they find it in place.
    anew.details.set_profile_id(request.details.profile_id());
    for (const Commands::Step step : request.commands.newClub) step(anew);
    // This flag alone does nothing: it is read only when a reset or a deletion is asked for too.
    if (!asked.reset_and_skip_init()) return;
    club.mutable_squad()->set_named(true);
    anew.details.set_terms_of_use_accepted(true);
    SkipTutorial(anew, protocol::Bool(true));
}

// Within what every counter can hold.
void AddResource(Request& request, vamra::ResourceType type, int64_t delta, vamra::ResourceUpdateList& changes) {
    // Takes no more than there is and adds no more than fits below half of INT32_MAX. Of 100
    // owned, a change of -250 takes 100; with 1,073,741,800 owned, a change of 100 adds 23.
    // Whoever is above the limit already gains nothing.
    const int64_t owned = Amount(request, type);
    if (delta != 0)
        Change(request, type, std::clamp(delta, -owned, std::max<int64_t>(INT32_MAX / 2 - owned, 0)), changes);
}

void ChangeResources(Request& request, const vamra::DebugResources& asked, vamra::ResourceUpdateList& changes) {
    for (const protocol::ResourceFields& fields : protocol::AllResources())
        if (fields.askedFor) AddResource(request, fields.type, fields.askedFor(asked), changes);
    request.deeds.clear();  // Boosters that are taken away were not spent.
}

void ChangeRanks(Request& request, const vamra::DebugResources& asked, vamra::ResourceUpdateList& changes) {
    // Zero is a request too and gives level 1; only a negative number leaves the level alone.
    if (asked.manager_lvl() >= 0) {
        // At least 1, because clamp needs a range whose top is not below its bottom, even with an
        // empty table.
        const int top = std::max(request.tables.ManagerProgress.ManagerLevelParmCount(), 1);
        request.info.set_manager_level(std::clamp(asked.manager_lvl(), 1, top));
        request.info.set_manager_xp(0);
    }
    if (asked.vip_level() >= 0) {
        int64_t points = 0;
        request.info.set_vip_level(0);
        // The last row that is not above the level asked for wins, so the rows have to rise.
        // Without such a row, level and points are 0.
        for (const tables::VipRank& rank : request.tables.VipRankParams.VipRanks)
            if (rank.Lvl <= asked.vip_level()) points = rank.Threshold, request.info.set_vip_level(rank.Lvl);
        // The difference brings the points exactly to the threshold: from 500 to a threshold of
        // 200 it is -300.
        AddResource(request, vamra::VIP_POINTS, points - request.info.vip_points(), changes);
    }
    if (asked.actual_elo() > 0) {
        vamra::ProfilePvPLeague& league = *request.details.mutable_pvp_league();
        AddResource(request, vamra::ELO, std::min(asked.actual_elo(), 99'999) - league.elo(), changes);
        // The highest rating and the league are worked out from the rating after the change, so
        // both lines must follow it. The highest one never falls here.
        league.set_max_elo(std::max(league.max_elo(), league.elo()));
        league.set_league_level(request.tables.LeaguesParameters.GetLeagueNumberByPoints(league.elo()));
        request.club.mutable_bot_matches()->clear_offers();
    }
}

void ChangeQuests(Request& request, const vamra::DebugResources& asked) {
    QuestLog& log = *request.club.mutable_quests();
    // A positive number of minutes goes before the flag for an immediate reset if both are sent.
    if (asked.reset_daily_quests_minutes() > 0)
        log.set_early_end(request.now + asked.reset_daily_quests_minutes() * DEBUG_MINUTE_MS);
    else if (asked.reset_daily_quests() || asked.reset_daily_quests_minutes() < 0)
        log.set_early_end(request.now - GRACE_MS);  // At once.
    for (const tables::QuestParam& row : request.tables.QuestsParams.Quests) {
        if (asked.complete_achievements() && row.QuestType == tables::QuestPanelType::Achievement)
            Reach(request, row.Action, row.Count);
        // Daily quests get their full count directly, while achievements go through Reach.
        for (QuestLog::Daily& daily : *log.mutable_dailies())
            if (asked.complete_daily_ui_quests() && daily.id() == row.Id) daily.set_progress(row.Count);
    }
}

void ChangeBase(Request& request, const vamra::DebugResources& asked) {
    // Asked by presence, because 0 percent is a real wish: it empties the stores.
    if (asked.has_set_building_resource_percent())
        FillStores(request,
                   static_cast<float>(std::clamp(asked.set_building_resource_percent().value(), 0, 100)) / 100);
    if (asked.refresh_medkit_minutes() != 0) {
        vamra::MedkitRefill news;
        // A negative number of minutes makes the refill due now.
        news.set_next_update_time(request.now + std::max(asked.refresh_medkit_minutes(), 0) * DEBUG_MINUTE_MS);
        *news.mutable_resource_update() = Change(request, vamra::MEDKIT, 0);
        request.info.mutable_medkit()->set_next_update_time(news.next_update_time());
        request.Push("medkit_refill_event", news);
    }
    if (asked.building_id() == 0) return;
    const tables::BuildingParams* row = request.tables.BuildingsParameters.GetById(asked.building_id());
    if (!row || !row->GetLevel(asked.building_level())) RefuseTester("no such building or level");
    // A level set during construction would clash with the one that the building is about to
    // reach.
    for (const vamra::Building& building : request.details.buildings())
        if (building.id() == row->Id && building.build_finish_time() != 0) RefuseTester("it is under construction");
    SetBuildingLevel(request, row->Id, asked.building_level());
    vamra::BuildingLevelChange news;
    news.set_id(row->Id);
    news.set_level(asked.building_level());
    // Read after the level is set, so the client hears the slots as they are now.
    news.set_free_building_slots(request.details.free_building_slots());
    request.Push("building_level_change_event", news);
}

void ChangeCompetitions(Request& request, const vamra::DebugResources& asked) {
    if (asked.finish_world_tour()) WinCountry(request);
    if (asked.reset_won_tournaments()) {
        request.details.mutable_pvp_tournaments()->clear_won_tournaments();
        request.details.mutable_pvp_tournaments()->clear_event_tiers();
    }
    if (!asked.cooldown_championship()) return;
    DivisionSeason& season = *request.club.mutable_competitions()->mutable_championship();
    if (season.state() != vamra::DIVISION_REGISTERED) RefuseTester("the club waits for no championship");
    // Each request brings the start one day nearer, so two of them move it by two days.
    season.set_start(season.start() - DAY_MS);
}

void ChangeOffers(Request& request, const vamra::DebugResources& asked, vamra::DebugResourcesResponse& answer) {
    if (asked.update_transfer()) request.details.mutable_transfer()->set_update_time(0);
    // The league is checked before the first pack is changed, and then applies to all packs of the
    // club.
    if (asked.has_sponsor_pack_league()) {
        const int league = asked.sponsor_pack_league().value();
        if (!request.tables.LeaguesParameters.GetLeagueParam(league)) RefuseTester("no such league");
        for (vamra::SponsorPack& pack : *request.details.mutable_sponsor_packs()) pack.set_league_id(league);
        *answer.mutable_sponsor_packs_update() = SponsorPacksOf(request);
    }
    if (asked.special_offer_pack_id() == 0) return;
    if (!std::ranges::count(request.tables.PromoParams.Promo.StarterPack.Items, asked.special_offer_pack_id(),
                            &tables::StarterPackItemParam::PromoPackID))
        RefuseTester("no such offer");
    // Held in 64 bits, so that the product with 1000 does not overflow. 90 seconds give 90,000 ms;
    // zero or less gives a whole day.
    const int64_t seconds = asked.special_offer_pack_seconds();
    request.club.set_special_offer(asked.special_offer_pack_id());
    request.club.set_special_offer_end(request.now + (seconds > 0 ? seconds * 1000 : DAY_MS));
}

// What this server cannot do is refused first. A reset or deletion then stands alone, and the
// other fields of the message are not looked at. Ranks come after resources, so that a rating or
// VIP level asked for by value is not shifted by an amount added in the same request.
vamra::DebugResourcesResponse DebugResources(Request& request, const vamra::DebugResources& asked) {
    vamra::DebugResourcesResponse answer;
    if (asked.has_speed()) RefuseTester("this server's time has one speed");
    if (asked.reset_pvp_mulct()) RefuseTester("this server fines nobody");
    if (asked.reset() || asked.delete_()) return StartAnew(request, asked), answer;
    ChangeResources(request, asked, *answer.mutable_resource_updates());
    ChangeRanks(request, asked, *answer.mutable_resource_updates());
    ChangeQuests(request, asked);
    ChangeBase(request, asked);
    ChangeCompetitions(request, asked);
    ChangeOffers(request, asked, answer);
    return answer;
}

void ChangeLevel(Request& request, vamra::Kicker& kicker, int level) {
    const auto& limits = request.tables.PlayersProgress.Progress.MaxLevelForTalent;
    // The first row that has at least the footballer's talent and allows the level. If talent 1
    // ends at level 10 and talent 2 at 20, a footballer of talent 1 who is to reach level 15 gets
    // talent 2. Talent is never lowered.
    const auto limit = std::ranges::find_if(
        limits, [&](const auto& row) { return row.Talent >= kicker.talent() && row.MaxLevel >= level; });
    if (level < 1 || limit == limits.end()) RefuseTester("no such level");
    // The model only lends its talent and skills; the footballer keeps his id and everything else.
    const vamra::Kicker model =
        MakeFootballer(request.tables, request.dice, {kicker.position(), level, limit->Talent, kicker.rarity()});
    kicker.set_level(level);
    kicker.set_talent(model.talent());
    *kicker.mutable_skill() = model.skill();
    *kicker.mutable_base_skill() = model.base_skill();
}

void DebugKicker(Request& request, vamra::Kicker& kicker, const vamra::DebugKickers& asked) {
    using namespace vamra;
    switch (asked.type()) {
        case HEAL:
            Injure(request, kicker, NONE);
            return;
        case PUT_LIGHT_INJURY:
        case PUT_HEAVY_INJURY: {
            const int64_t length = asked.injury_minutes() * DEBUG_MINUTE_MS;
            // A long injury is heavy even if a light one was asked for. With LightSeconds at 3600,
            // 60 minutes are already heavy and 59 are not.
            const bool isLong = length >= 1000 * request.tables.ServerRules.Injuries.LightSeconds;
            Injure(request, kicker, isLong || asked.type() == PUT_HEAVY_INJURY ? HEAVY : LIGHT);
            // After Injure, so that the length asked for has the last word. Without a length the
            // time stays as Injure left it.
            if (length > 0) kicker.set_injury_update_time(request.now + length);
            return;
        }
        case RESET_DISQUAL:
            return kicker.clear_disqual();
        case DISQUAL:
            // Adds one competition to the bits and keeps the others, whereas RESET_DISQUAL clears
            // them all.
            return kicker.set_disqual(kicker.disqual() | PVP_LEAGUE);
        case CHANGE_LEVEL:
            return ChangeLevel(request, kicker, asked.kickers_level());
        default:
            RefuseTester("no such change");
    }
}

vamra::UpdatedKickers DebugKickers(Request& request, const vamra::DebugKickers& asked) {
    RequireNoMatch(request);
    // Called only for its refusal: otherwise an unknown id would match nobody and bring an empty
    // answer. Id 0 means the whole squad.
    if (asked.kicker_id() != 0) request.Footballer(asked.kicker_id());
    vamra::UpdatedKickers answer;
    for (vamra::Kicker& kicker : *request.details.mutable_kickers()) {
        if (asked.kicker_id() != 0 && asked.kicker_id() != kicker.id()) continue;
        DebugKicker(request, kicker, asked);
        *answer.add_updated_kickers() = kicker;
    }
    return answer;
}

void DebugAge(Request& request, const Empty&) {
    RequireNoMatch(request);
    request.Push("kickers_aged", AgeSquad(request));
}

vamra::MarathonsInfo DebugMarathon(Request& request, const vamra::DebugMarathons& asked) {
    auto& runs = *request.details.mutable_marathons_info()->mutable_marathons();
    const auto run = std::ranges::find(runs, asked.event_id(), &vamra::MarathonData::event_id);
    if (run == runs.end() || asked.score() < 0) RefuseTester("no such marathon or score");
    run->set_score(asked.score());
    // A reward claimed at 500 is forgotten when the score falls to 300, so that the claimed score
    // is never above the real one.
    if (run->last_claimed_reward_score() > asked.score()) run->clear_last_claimed_reward_score();
    return request.details.marathons_info();
}

void DebugOpponents(Request& request, const vamra::DebugPvpRequest& asked) {
    if (asked.reset_suggested_opponents_timeout().value()) request.club.mutable_bot_matches()->clear_offers();
}

// Registered all the same, so that the tester reads why nothing happens.
void DebugDailyWins(Request&, const vamra::DebugDailyWinsRequest&) {
    RefuseTester("injuries on this server don't depend on the day's wins");
}

// For every event of that tournament, and in the hall of fame.
vamra::PvPTournaments DebugTier(Request& request, const vamra::TournamentTierDebugUpdate& asked) {
    const int id = asked.tournament_id(), tier = asked.current_tournament_tier();
    // Checked before anything is written, so the hall of fame gets no tier that the tables don't
    // have.
    if (!request.tables.PvPTournamentParameters.GetTournamentParameters(id, tier)) RefuseTester("no such tier");
    vamra::PvPTournaments& won = *request.details.mutable_pvp_tournaments();
    protocol::Set(*won.mutable_won_tournaments(), id, tier);
    for (const auto& event : request.tables.TouramentEventsParam.PvpTournamentsEvents)
        if (event.TournamentId == id) protocol::Set(*won.mutable_event_tiers(), event.EventId, tier);
    return won;
}

void FillWithBots(Request& request, const Empty&) {
    TournamentState& cup = *request.club.mutable_competitions()->mutable_tournament();
    // Needs a tournament that the club has entered and whose draw has not been made; after the
    // draw a new start would come too late.
    if (request.details.pvp_tournaments().tournament_id() <= 0 || cup.has_draw()) RefuseTester("no tournament waits");
    cup.set_start(request.now);
}

void AssignRole(Request&, const vamra::AssignRoleRequest&) { RefuseTester("nobody assigns roles on this server"); }
}  // namespace

// All but the last go through ForTesters. That one refuses testers and others alike, so it needs
// no check of the permission.
void AddDebug(Commands& commands) {
    commands.On("debug", ForTesters<DebugResources, vamra::DebugResources>);
    commands.On("debug_kickers", ForTesters<DebugKickers, vamra::DebugKickers>);
    commands.On("debug_age_kickers", ForTesters<DebugAge, Empty>);
    commands.On("debug_marathons", ForTesters<DebugMarathon, vamra::DebugMarathons>);
    commands.On("debug_pvp", ForTesters<DebugOpponents, vamra::DebugPvpRequest>);
    commands.On("debug_daily_wins", ForTesters<DebugDailyWins, vamra::DebugDailyWinsRequest>);
    commands.On("pvp_tournaments_debug_tier_update", ForTesters<DebugTier, vamra::TournamentTierDebugUpdate>);
    commands.On("pvp_tournament_fill_bots", ForTesters<FillWithBots, Empty>);
    commands.On("world_tour_change_event", ForTesters<TourSchedule, Empty>);
    commands.On("assign_user_role", AssignRole);
}

}  // namespace server
