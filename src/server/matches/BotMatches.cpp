#include "server/Features.h"
#include "server/competitions/League.h"
#include "server/economy/Resources.h"
#include "server/economy/Rewards.h"
#include "server/matches/Bots.h"
#include "server/matches/Matches.h"

#include <cmath>

// The PvP league's matches: a choice of bots around the club's rating, and what a match against one of them pays.
namespace server {

namespace {
constexpr int WEAKEST_ELEVEN = 11;
constexpr int ELO_FOR_A_POINT = 4;  // Of the best eleven; only for show.

const auto& Offers(Request& request) {
    auto& offers = *request.club.mutable_bot_matches()->mutable_offers();
    if (!offers.empty()) return offers;
    const int level = BotBest11(request.tables, request.details.pvp_league().elo());
    for (const tables::OpponentChoice& choice : request.tables.ServerRules.Match.Choice) {
        BotMatches::Offer offer;
        offer.set_bot(
            BotId(static_cast<uint32_t>(request.dice.Next()), std::max(level + choice.Best11, WEAKEST_ELEVEN)));
        offer.set_choice(offers.size());
        *offers.Add() = offer;
    }
    return offers;
}

tables::OpponentChoice ChoiceOf(const Request& request, int64_t bot) {
    const std::vector<tables::OpponentChoice>& choices = request.tables.ServerRules.Match.Choice;
    for (const BotMatches::Offer& offer : request.club.bot_matches().offers())
        if (offer.bot() == bot && offer.choice() < std::ssize(choices)) return choices[offer.choice()];
    return {};
}

vamra::PvpBotsResponse FindBots(Request& request, const Empty&) {
    vamra::PvpBotsResponse answer;
    for (const BotMatches::Offer& offer : Offers(request)) {
        vamra::OpponentShortInfo& bot = *answer.add_bots() = BotInfo(request.tables, BotOf(offer.bot()).value());
        const int lead = ELO_FOR_A_POINT * ChoiceOf(request, offer.bot()).Best11;
        bot.set_elo(std::max(request.details.pvp_league().elo() + lead, 0));
    }
    return answer;
}

Fixture Offer(Request& request, int64_t bot) {
    const auto& offers = request.club.bot_matches().offers();
    if (!std::ranges::count(offers, bot, &BotMatches::Offer::bot)) throw Refusal(vamra::BOT_NOT_FOUND, "not on offer");
    return {.opponent = BotTeam(request.tables, BotOf(bot).value())};
}

vamra::PvPTimeOrder StartTutorialMatch(Request& request, const Empty&) {
    if (Offers(request).empty()) throw Refusal(vamra::BOT_NOT_FOUND, "nobody is on offer");
    constexpr int ATTACKING = 75;  // The lesson answers it with defence.
    Fixture fixture = Offer(request, Offers(request)[0].bot());
    fixture.opponent.mutable_formation()->mutable_strategy()->set_general_tactic(ATTACKING);
    return OrderMatch(request, vamra::PVP_LEAGUE, fixture);
}

// After the kick-off there is no way out but through the match. A match of the world tour is left in the same way.
void Leave(Request& request, const Empty&) {
    for (const vamra::MatchType type : {vamra::PVP_LEAGUE, vamra::WORLD_TOUR}) DropOrder(request, type);
}

// False once the day's matches at full pay are used up.
bool CountToday(Request& request) {
    BotMatches& matches = *request.club.mutable_bot_matches();
    const int64_t today = request.now / DAY_MS;
    matches.set_played_today(today > matches.day() ? 1 : matches.played_today() + 1);
    matches.set_day(std::max(today, matches.day()));
    return matches.played_today() <= request.tables.ServerRules.Match.FullPayMatches;
}

void Pay(Request& request, const Outcome& outcome, vamra::MatchFinish& finish) {
    const tables::MatchRules& rules = request.tables.ServerRules.Match;
    const tables::League* league = request.tables.LeaguesParameters.GetLeagueParam(request.League());
    if (!league || outcome.end == Outcome::End::TechLoss) return;
    double share = outcome.Won() ? 1 : outcome.Lost() ? rules.LoseCoef : rules.DrawCoef;
    if (!CountToday(request)) {
        share *= rules.LimitedCoef;
        finish.mutable_resource_limited()->set_value(true);
    }
    for (const tables::ResourcesParameter& reward : league->Rewards)
        Change(request, reward.ResourceType(), std::llround(share * static_cast<double>(reward.Amount)),
               *finish.mutable_resource_updates());
    if (outcome.Won() && GrantSponsorPack(request)) *finish.mutable_sponsor_packs() = SponsorPacksOf(request);
}

int RatingChange(const Request& request, const Outcome& outcome) {
    const tables::LeagueMatchRules* rules = request.tables.ServerRules.Match.GetLeague(request.League());
    if (!rules) return 0;
    const tables::OpponentChoice choice = ChoiceOf(request, outcome.opponentId);
    if (outcome.Won()) return static_cast<int>(std::lround(static_cast<float>(rules->WinElo) * choice.WinCoef));
    if (outcome.Lost()) return static_cast<int>(std::lround(static_cast<float>(rules->LoseElo) * choice.LoseCoef));
    return rules->DrawElo;
}

// The league in which the match was played pays for it.
void Finish(Request& request, const Outcome& outcome, vamra::MatchFinish& finish) {
    Pay(request, outcome, finish);
    RateLeagueMatch(request, RatingChange(request, outcome), outcome.Won(), finish);
    request.club.mutable_bot_matches()->clear_offers();
}
}  // namespace

void AddBotMatches(Commands& commands) {
    commands.On("pvp_league_find_bot", FindBots);
    commands.On("pvp_league_start_tutorial_match", StartTutorialMatch);
    commands.On("pvp_league_leave_bot_match", Leave);
    commands.AddCompetition({vamra::PVP_LEAGUE, Offer, Finish});
}

}  // namespace server
