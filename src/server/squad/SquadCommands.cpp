/*
 * Answers the client's commands about the squad and does what time brings to it. RenewMarket fills
 * the market with priced offers, Buy turns one into a member of the squad, and Sell takes a member
 * out of the squad and of the lineups that name him. Handlers check their refusals first, then
 * move resources, then change the squad, and count the deed for the quests at the end. Injuries
 * end either by Heal, which is paid for, or by EndInjuries. Both go through Injure with NONE.
 */
#include "server/Features.h"
#include "server/Tutorial.h"
#include "server/economy/Buildings.h"
#include "server/economy/Quests.h"
#include "server/economy/Resources.h"
#include "server/matches/Matches.h"
#include "server/squad/Footballers.h"
#include "server/squad/Lineups.h"
#include "server/squad/Squad.h"
#include "tables/Rounding.h"
#include "tables/Rows.h"

// Who belongs to the squad and who plays: the transfer market, sales, injuries, shirt numbers and lineups.
namespace server {

using namespace vamra;

namespace {
constexpr int HIGHEST_NUMBER = 99;
// A gain of 5 makes the price 1.4 times as high. The factor is held between .7 and 1.5, so a gain
// of 10 gives 1.5 instead of 1.8, and a loss of 5 gives .7 instead of .6.
constexpr float PRICE_PER_POINT = .08f;  // That an offer is above or below the weakest of the best eleven.

// Reads the footballer out of the offer, so he must be in it already.
void SetPrice(const Request& request, const tables::TransferOffer& kind, TransferKicker& offer) {
    const int leastTalent =
        tables::Entry(request.tables.PlayersGenerationParams.Options.LeagueMinTalents, request.League());
    // The coefficient is looked up by how far his talent lies above the least of the league:
    // talent 5 where 3 is the least takes entry 2.
    const float factor =
        tables::Entry(request.tables.ServerRules.Transfers.TalentCoef, offer.kicker().talent() - leastTalent) *
        std::clamp(1 + PRICE_PER_POINT * static_cast<float>(GainFor(request, offer.kicker())), .7f, 1.5f);
    tables::ResourcesParameter money(MONEY, 0);
    money.Wins = kind.Wins;
    // A kind with a price in boosters is sold for boosters. Any other costs money, by the kind's
    // wins and the club's league.
    const int64_t usual =
        kind.Boosters > 0 ? kind.Boosters : request.tables.LeaguesParameters.GetAmount(money, request.League());
    offer.set_price_type(kind.Boosters > 0 ? BOOSTERS : MONEY);
    offer.set_price(tables::RoundDownToFirstDigits(static_cast<float>(usual) * factor, 2));
}

void RenewMarket(Request& request) {
    Transfer& market = *request.details.mutable_transfer();
    // The old offers stay a little beyond their time, by the grace period, before they are
    // replaced.
    if (market.update_time() + GRACE_MS > request.now) return;
    const tables::TransferRules& rules = request.tables.ServerRules.Transfers;
    market.clear_kickers();
    // At least one second, so that a zero in the rules cannot make the market due again at the
    // very moment it was renewed.
    market.set_update_time(request.now + 1000 * std::max<int64_t>(rules.RenewSeconds, 1));
    // Counts down so that the last offer is the pick: with four, three are drawn by weight and the
    // fourth is the reinforcement. A kind without a template is skipped, which leaves the market
    // shorter.
    for (int left = BuildingBonus(request, COUNT_ON_TRANSFER); left > 0; --left) {
        // Every market has a man worth buying, of the first kind of offers.
        const bool isPick = left == 1 && !rules.Offers.empty();
        const tables::TransferOffer* kind = isPick ? &rules.Offers.front() : ByWeight(request.dice, rules.Offers);
        // A throw here would stop all that time brings, for good.
        if (!kind || !request.tables.PlayersGenerationParams.GetTemplate(kind->Template)) continue;
        TransferKicker& offer = *market.add_kickers();
        // This id names the offer. The footballer gets one of his own in AddToSquad when he is
        // bought.
        offer.set_id(NewId(request));
        *offer.mutable_kicker() = MakeFootballer(request, kind->Template, UNDEFINED_POSITION, -1,
                                                 isPick ? Worth::Reinforcement : Worth::Usual);
        SetPrice(request, *kind, offer);
    }
    request.Push("transfer_change_event", market);
}

// The flag is true when the market was renewed since the last login. The time seen now is kept for
// the next comparison, so a second login without a renewal clears the flag.
void TellOfNewOffers(Request& request) {
    const int64_t market = request.details.transfer().update_time();
    request.club.mutable_profile()->mutable_login_notifications()->set_transfers_updated(
        market != request.club.squad().market_at_login());
    request.club.mutable_squad()->set_market_at_login(market);
}

PurchaseKicker Buy(Request& request, const Int32Value& id) {
    auto& offers = *request.details.mutable_transfer()->mutable_kickers();
    const auto offer = std::ranges::find(offers, id.value(), &TransferKicker::id);
    if (offer == offers.end()) throw Refusal(UNKNOWN_KICKER, "he is not on offer");
    RequireNoMatch(request);
    RequireRoomInSquad(request);
    PurchaseKicker answer;
    // The iterator is read until the footballer is in the squad, so the offer may be erased only
    // after that.
    answer.set_id(offer->id());
    *answer.mutable_resource_update() = Change(request, offer->price_type(), -offer->price());
    *answer.mutable_kicker() = AddToSquad(request, offer->kicker());
    offers.erase(offer);
    Count(request, tables::Action::FootballerBought);
    return answer;
}

// The two competition seasons keep lineups of their own beside the saved ones, and a man who is
// gone must not stay in either.
void RemoveFromAllLineups(Request& request, int id) {
    for (Formation& lineup : *request.info.mutable_formations()) protocol::RemoveFromLineup(lineup, id);
    Competitions& competitions = *request.club.mutable_competitions();
    // Asking first matters: mutable_lineup would create an empty lineup for a season that has
    // none.
    for (DivisionSeason* season : {competitions.mutable_championship(), competitions.mutable_champions_league()})
        if (season->has_lineup()) protocol::RemoveFromLineup(*season->mutable_lineup(), id);
}

// He brings what the tables say, whatever the client expects.
SellKickerResponse Sell(Request& request, const SellKickerRequest& sale) {
    RequireNoMatch(request);
    const Kicker& kicker = request.Footballer(sale.kicker_id());
    auto& squad = *request.details.mutable_kickers();
    // With a minimum of 16, a squad of 17 may sell one man and a squad of 16 none.
    if (squad.size() <= request.tables.GlobalParams.MinCountKickers)
        throw Refusal(BAD_REQUEST, "too few would be left");
    if (kicker.position() == GK && std::ranges::count(squad, GK, &Kicker::position) < 2)
        throw Refusal(BAD_REQUEST, "he is the last goalkeeper");

    SellKickerResponse answer;
    answer.set_kicker_id(kicker.id());
    const tables::PlayersProgress& progress = request.tables.PlayersProgress;
    // A rarity with contracts in the tables brings those contracts; otherwise he brings pro points
    // by his own price.
    const tables::Contracts* contracts = progress.GetPlayerRarityForTransferById(kicker.rarity());
    if (contracts && contracts->Amount > 0)
        Change(request, contracts->RarityToResRarity, contracts->Amount, *answer.mutable_resource_updates());
    else
        Change(request, PRO_POINTS, progress.SellPrice.ProPoints.GetPrice(kicker), *answer.mutable_resource_updates());

    // From here on `kicker` no longer refers to him, which is why the rest uses the id from the
    // request.
    squad.erase(std::ranges::find(squad, sale.kicker_id(), &Kicker::id));
    RemoveFromAllLineups(request, sale.kicker_id());
    Count(request, tables::Action::FootballerSold);
    return answer;
}

// With medical kits, and with boosters for those that are missing. One who has just recovered costs nothing.
HealInjuryResponse Heal(Request& request, const Int32Value& id) {
    Kicker& kicker = request.Footballer(id.value());
    HealInjuryResponse answer;
    answer.set_kicker_id(kicker.id());
    if (kicker.injury() == NONE) return answer;
    RequireNoMatch(request);

    // Whole seconds, rounded down: 1999 milliseconds count as 1.
    const int64_t seconds = (kicker.injury_update_time() - request.now) / 1000;
    const int64_t usual = request.tables.MedKitParams.GetMedkitsForHeal(
        request.tables.PlayersProgress.GetStrength(kicker), static_cast<float>(seconds));
    // The free skip is taken after the refusals, and it brings the need down to nothing, so
    // neither kits nor boosters are charged.
    const int64_t needed = TakeFreeSkip(request) ? 0 : usual;
    // If 5 are needed and the club has 3, it pays 3 kits and the booster price of the other 2.
    const int64_t kits = std::min(needed, Amount(request, MEDKIT));
    ResourceUpdateList& paid = *answer.mutable_resource_updates();
    if (kits > 0) Change(request, MEDKIT, -kits, paid);
    if (kits < needed)
        Change(request, BOOSTERS,
               -request.tables.ResourcePrices.GetCountBooster(MEDKIT, needed - kits, request.League()), paid);
    Injure(request, kicker, NONE);
    Count(request, tables::Action::FootballerHealed);
    return answer;
}

// An injury whose time is over during a match stays until the match has ended, so the squad does
// not change under it. A later call then clears it.
void EndInjuries(Request& request) {
    for (Kicker& kicker : *request.details.mutable_kickers())
        if (kicker.injury() != NONE && kicker.injury_update_time() <= request.now && !MatchUnderWay(request))
            request.Push("injury_update_event", Injure(request, kicker, NONE));
}

// Who wore the number gets the other's.
ChangeKickerNumberResponse ChangeNumber(Request& request, const ChangeKickerNumber& wish) {
    // The former number is read before the loop, which may overwrite it before it reaches the
    // other man.
    const int wanted = wish.new_kicker_number(), former = request.Footballer(wish.kicker_id()).number();
    if (wanted < 1 || wanted > HIGHEST_NUMBER) throw Refusal(BAD_REQUEST, "no such shirt number");
    ChangeKickerNumberResponse answer;
    for (Kicker& kicker : *request.details.mutable_kickers()) {
        // Two men at most matter when numbers are unique: if 7 wants 10, he gets 10 and the wearer
        // of 10 gets 7. The answer names those who were touched.
        if (kicker.id() != wish.kicker_id() && kicker.number() != wanted) continue;
        kicker.set_number(kicker.id() == wish.kicker_id() ? wanted : former);
        protocol::Set(*answer.mutable_updated_kicker_numbers(), kicker.id(), kicker.number());
    }
    return answer;
}

void SaveLineups(Request& request, const UpdateFormationRequest& saved) {
    for (const Formation& lineup : saved.formations()) {
        const FormationSource source = lineup.key().source();
        // Just these two sources may be written by the client through this command.
        if (source != TEAM_BUILDER && source != COMMON_MATCH_BUILDER)
            throw Refusal(BAD_REQUEST, "not the club's lineup");
        CheckLineup(lineup, request.details.kickers());
        // The whole lineup is replaced, key included. The source is the same, so SavedLineup still
        // finds it.
        SavedLineup(request, source) = lineup;
    }
}
}  // namespace

// Ties the handlers to their command names, to passing time and to the login.
void AddSquad(Commands& commands) {
    commands.On("purchase_transfer", Buy);
    commands.On("sell_kicker", Sell);
    commands.On("heal_kicker_injury", Heal);
    commands.On("change_kicker_number", ChangeNumber);
    commands.On("update_team_formation", SaveLineups);
    commands.AsTimePasses(RenewMarket);
    commands.AsTimePasses(EndInjuries);
    commands.AtLogin(TellOfNewOffers);
}

}  // namespace server
