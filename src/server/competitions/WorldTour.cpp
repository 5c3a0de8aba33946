/*
 * Moves a club through the countries one at a time, with won_countries serving both as the score
 * and as the index of the next country. The bracket, the rounds already paid and the end of the
 * rest all live in WorldTourState. A join draws a bracket, OfferStage names the opponent, and
 * FinishStage enters the result, pays and pushes the new record. A defeat ends the attempt and
 * starts a rest, after which the same country is drawn again.
 */
#include "server/competitions/WorldTour.h"

#include "server/Features.h"
#include "server/competitions/Brackets.h"
#include "server/economy/Quests.h"
#include "server/economy/Resources.h"
#include "server/squad/Squad.h"

// The world tour: one knock-out in each country, with the country's own team waiting in the final. There is always a
// bracket. Each round of a country pays once, however many attempts it takes.
namespace server {

namespace {
constexpr double LEAST_COUNTRY_SHARE = 0.8;  // Of the strength that the country takes.
constexpr int64_t CLOCKS_DIFFER_MS = 2000;

WorldTourState& Tour(Request& request) { return *request.club.mutable_competitions()->mutable_world_tour(); }

// After the last country, or for one without rounds, the old bracket simply stays.
void DrawNext(Request& request) {
    WorldTourState& tour = Tour(request);
    const auto& countries = request.tables.WorldTourParameters.Countries();
    if (tour.won_countries() >= std::ssize(countries)) return;
    const tables::WorldTourCountryItemParameters& country = countries[tour.won_countries()];
    if (country.Rounds.empty()) return;
    // The old draw must be looked at before it is replaced. After a defeat rounds_paid is kept, so
    // that a new attempt at the same country doesn't pay its early rounds again.
    if (IsWon(request, tour.draw())) tour.set_rounds_paid(0);
    *tour.mutable_draw() = DrawBracket(request, request.dice.Next(), static_cast<int>(country.Rounds.size()),
                                       LEAST_COUNTRY_SHARE * country.Best11, country.Best11, country.Name);
    tour.mutable_draw()->set_country_id(country.CountryID);
    tour.set_available_since(0);
}

vamra::WorldTournament TourRecord(Request& request) {
    const WorldTourState& tour = Tour(request);
    vamra::WorldTournament record;
    record.set_country_id(tour.draw().country_id());
    if (tour.has_draw()) *record.mutable_schedule() = ScheduleOf(request, tour.draw(), Rounds(tour.draw()));
    record.set_available_since_time(tour.available_since());
    // Stages count down to the final: with 4 rounds and 1 paid this is 3, and after the final it
    // is 0. Nothing is set before the first paid round, so that it can't be taken for a stage.
    if (tour.rounds_paid() > 0) record.mutable_max_stage_reached()->set_value(Rounds(tour.draw()) - tour.rounds_paid());
    record.set_won_countries(tour.won_countries());
    record.set_countries_count(request.tables.WorldTourParameters.CountriesCount());
    return record;
}

void SkipCooldown(Request& request) {
    vamra::ResourceUpdateList price;
    Change(request, vamra::BOOSTERS, -request.tables.WorldTourParameters.Options().SkipCooldownCost, price);
    request.Push("update_resource_event", price);  // The answer has no place for it.
}

// A bracket that still runs stays as it is, and nobody pays who didn't say so.
vamra::WorldTournament JoinTour(Request& request, const BoolValue& skip) {
    if (NextOpponent(request, Tour(request).draw()) != 0) return TourRecord(request);
    // A join up to two seconds early still passes without paying.
    if (request.now + CLOCKS_DIFFER_MS < Tour(request).available_since()) {
        if (!skip.value()) throw Refusal(vamra::NEXT_MATCH_TIME, "the team still rests");
        SkipCooldown(request);
    }
    DrawNext(request);
    return TourRecord(request);
}

Fixture OfferStage(Request& request, int64_t opponentId) {
    if (request.info.manager_level() < request.tables.ManagerProgress.WTLevelUnlock)
        throw Refusal(vamra::NOT_ENOUGH_MANAGER_LEVEL, "the world tour is not open yet");
    const Draw& bracket = Tour(request).draw();
    // NextOpponent gives 0 when no round is left, so a 0 from the client would match it without
    // the first test.
    if (opponentId == 0 || opponentId != NextOpponent(request, bracket))
        throw Refusal(vamra::BOT_NOT_FOUND, "not the next opponent");
    return {.opponent = BotTeam(request.tables, BotIn(bracket, opponentId))};
}

void RewardWin(Request& request, vamra::MatchFinish& finish) {
    WorldTourState& tour = Tour(request);
    // Counted before the early return below: a win in a repeated round pays nothing but still
    // counts here.
    Count(request, tables::Action::WorldTourMatchWon);
    const int won = RoundsWon(request, tour.draw());
    // With 2 rounds paid in an earlier attempt, the first two wins stop here and the third pays.
    if (won <= tour.rounds_paid()) return;
    tour.set_rounds_paid(won);
    const auto* country = request.tables.WorldTourParameters.GetCountrisParams(tour.draw().country_id());
    // Rounds are looked up by their distance from the end: in a bracket of 4 the first win asks
    // for round 3, the final for round 0.
    if (const auto* round = country ? country->GetRound(Rounds(tour.draw()) - won) : nullptr)
        PayRound(request, round->Rewards, finish);
    if (!IsWon(request, tour.draw())) return;
    tour.set_won_countries(tour.won_countries() + 1);
    Reach(request, tables::Action::WorldTourCountries, tour.won_countries());
}

void FinishStage(Request& request, const Outcome& outcome, vamra::MatchFinish& finish) {
    WorldTourState& tour = Tour(request);
    // The result goes into the bracket first, because RewardWin reads the rounds won from there.
    PlayNextRound(request, *tour.mutable_draw(), {&outcome});
    if (outcome.Won()) {
        RewardWin(request, finish);
    } else {
        PlayOut(request, *tour.mutable_draw());
        // The cooldown is in seconds, the clock in milliseconds.
        tour.set_available_since(request.now + 1000 * request.tables.WorldTourParameters.Options().Cooldown);
    }
    request.Push("world_tour_change_event", TourRecord(request));
}
}  // namespace

vamra::WorldTournament TourSchedule(Request& request, const Empty&) { return TourRecord(request); }

void WinCountry(Request& request) {
    RequireNoMatch(request);
    WorldTourState& tour = Tour(request);
    // RewardWin has already counted a bracket that is won, so only an unfinished one adds a
    // country here.
    if (!IsWon(request, tour.draw())) tour.set_won_countries(tour.won_countries() + 1);
    if (tour.won_countries() >= request.tables.WorldTourParameters.CountriesCount())
        throw Refusal(vamra::WRONG_STAGE, "the last country must be won on the pitch");
    // DrawNext clears this only after a won bracket, and the skipped one may not be won. Left as
    // it was, it would hold back the next country's first prizes.
    tour.set_rounds_paid(0);
    Reach(request, tables::Action::WorldTourCountries, tour.won_countries());
    DrawNext(request);
    request.Push("world_tour_change_event", TourRecord(request));
}

void AddWorldTour(Commands& commands) {
    commands.On("world_tournament_schedule", TourSchedule);
    commands.On("world_tournament_join", JoinTour);
    commands.ForNewClub(DrawNext);
    commands.AddCompetition({vamra::WORLD_TOUR, OfferStage, FinishStage});
}

}  // namespace server
