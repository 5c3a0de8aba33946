/*
 * Sells packs, resources and footballers for boosters or contracts, and keeps track of the offers
 * that are on. Offers are not stored but worked out by OffersAt from the tables and the time; the
 * club stores only how many it bought of each. UpdateOffers pushes the list when it differs from
 * the one last told, both as time passes and after a sale. Purchases pay through Change, which
 * notes spent boosters as deeds, and ThankForBoosters turns these into VIP points after each
 * request.
 */
#include "server/Features.h"
#include "server/Tutorial.h"
#include "server/economy/Quests.h"
#include "server/economy/Resources.h"
#include "server/economy/Rewards.h"
#include "server/squad/Footballers.h"
#include "server/squad/Squad.h"
#include "tables/Rows.h"

#include <google/protobuf/type.pb.h>
#include <cmath>

// What boosters and contracts buy, and the offers that are on.
namespace server {

namespace {
constexpr int TUTORIAL_PACK = 1;

// A lesson that is played again after a restart must go on, but brings no second pack.
vamra::ShopPack TutorialPack(Request& request) {
    vamra::ShopPack pack;
    pack.set_id(TUTORIAL_PACK);
    // The repeated lesson gets a pack with its id but no contents. The flag is set before the
    // first pack is opened, and neither way takes boosters.
    if (request.club.tutorial_pack_taken()) return pack;
    request.club.set_tutorial_pack_taken(true);
    Count(request, tables::Action::ShopPackOpened);
    return OpenPack(request, TUTORIAL_PACK);
}

// An offer that is on now, and until when.
struct Offer {
    // Refers to a row in the tables, so an offer must not outlive them.
    const tables::StarterPackItemParam& row;
    // Together with the promo pack's id this tells one run of a repeating offer from the next.
    int64_t end;
};

// 0 while the event is not on.
int64_t EndOf(const tables::EventSettingsParams& event, int64_t now) {
    int64_t since = now - event.Start.ms;
    if (since < 0) return 0;
    // Reduces the time to the place within the current round. With a start at day 0, two days on
    // and a repeat of seven, day 15.5 is 1.5 days into its round and the event ends at day 16; on
    // day 17 it is 3 days in, past the two, and the result is 0.
    if (event.RepeatDays > 0) since %= event.RepeatDays * DAY_MS;
    return since < event.Days * DAY_MS ? now - since + event.Days * DAY_MS : 0;
}

int CountSold(const Request& request, const Offer& offer) {
    // Matches the end as well as the id, so a new run of the same offer starts with nothing sold.
    for (const SoldOffer& sold : request.club.sold_offers())
        if (sold.promo_pack_id() == offer.row.PromoPackID && sold.end() == offer.end) return sold.count();
    return 0;
}

std::vector<Offer> OffersAt(const Request& request, int64_t now) {
    const tables::PromoParameters& table = request.tables.PromoParams;
    std::vector<Offer> offers;
    for (const tables::StarterPackItemParam& row : table.Promo.StarterPack.Items) {
        const tables::EventSettingsParams* event = table.GetEventSettings(row.Event);
        int64_t end = event && request.League() >= row.League ? EndOf(*event, now) : 0;
        // An offer made to this club alone brings its own end and needs neither a running event
        // nor the league.
        if (request.club.special_offer() == row.PromoPackID && request.club.special_offer_end() > now)
            end = request.club.special_offer_end();
        const Offer offer{row, end};
        // A SaleCount of 0 means no limit. Otherwise the offer vanishes once the club has bought
        // that many.
        if (end != 0 && (row.SaleCount == 0 || CountSold(request, offer) < row.SaleCount)) offers.push_back(offer);
    }
    return offers;
}

void UpdateOffers(Request& request) {
    vamra::PromoNotification offers;
    for (const auto& [row, end] : OffersAt(request, request.now)) {
        vamra::StarterPack& offer = *offers.add_starter_packs();
        offer.set_promo_pack_id(row.PromoPackID);
        offer.set_end_time(end);
        offer.set_event_id(std::to_string(row.Event));
        offer.set_is_special(!row.Banner.empty());
        offer.set_is_infinite(row.SaleCount == 0);
        if (row.SaleCount > 0) offer.set_sale_count(row.SaleCount - CountSold(request, {row, end}));
    }
    auto& told = *request.club.mutable_profile()->mutable_login_notifications()->mutable_promo_notification();
    // The list last told is kept among the login notifications. Comparing with it avoids a push
    // each time this runs without a change.
    if (offers.SerializeAsString() == told.SerializeAsString()) return;
    told = offers;
    request.Push("promo_change_event", offers);
}

// A pack that is in an offer is sold by offers only.
void TakeFromOffer(Request& request, int packId) {
    const auto& rows = request.tables.PromoParams.Promo.StarterPack.Items;
    // A pack that no offer row names passes freely; for one that is named, a running offer must be
    // found below.
    if (!std::ranges::count(rows, packId, &tables::StarterPackItemParam::PackId)) return;
    // Looks at the present first and then GRACE_MS back, so a purchase that arrives just after the
    // end still finds its offer.
    for (const int64_t moment : {request.now, request.now - GRACE_MS})
        for (const Offer& offer : OffersAt(request, moment)) {
            if (offer.row.PackId != packId) continue;
            auto& sold = *request.club.mutable_sold_offers();
            // Counted before the erase below, which removes this offer's own entry: after two
            // sales the entry with 2 goes and one with 3 takes its place. Entries of runs that
            // have ended go as well, which keeps the list short.
            const int count = CountSold(request, offer) + 1;
            const auto isOld = [&](const SoldOffer& old) {
                return old.end() < moment || old.promo_pack_id() == offer.row.PromoPackID;
            };
            sold.erase(std::remove_if(sold.begin(), sold.end(), isOld), sold.end());
            SoldOffer& entry = *sold.Add();
            entry.set_promo_pack_id(offer.row.PromoPackID);
            entry.set_end(offer.end);
            entry.set_count(count);
            // The number left has changed, or the offer is sold out, so the client is told at
            // once.
            return UpdateOffers(request);
        }
    throw Refusal(common::INVALID_REQUEST, "no offer sells this pack now");
}

vamra::ShopPack PurchasePack(Request& request, const Int32Value& id) {
    const tables::ShopPack* row = request.tables.PacksParameters.GetShopPack(id.value());
    // Packs without a price exist as rewards only and can't be bought by id.
    if (!row || row->BoosterPrice <= 0) throw Refusal(common::INVALID_REQUEST, "this pack is not for sale");
    // Must come before the offer and the payment, as the lesson's pack needs neither.
    if (row->Id == TUTORIAL_PACK && InTutorial(request)) return TutorialPack(request);
    // Only packs with footballers need room; OpenPack would add them to a full squad without
    // asking.
    if (!row->Prize.SetTemplates.empty()) RequireRoomInSquad(request);
    TakeFromOffer(request, row->Id);
    vamra::ShopPack answer;
    Change(request, vamra::BOOSTERS, -row->BoosterPrice, *answer.mutable_resource_updates());
    // MergeFrom appends to lists, so the price stays as the first update, followed by what the
    // pack gave.
    answer.MergeFrom(OpenPack(request, row->Id));
    Count(request, tables::Action::ShopPackOpened);
    return answer;
}

vamra::ResourceUpdateList Trade(Request& request, int64_t boosters, vamra::ResourceType type, int64_t amount) {
    vamra::ResourceUpdateList answer;
    // Payment goes first: when the boosters are too few, Change throws and nothing is given.
    Change(request, vamra::BOOSTERS, -boosters, answer);
    Change(request, type, amount, answer);
    return answer;
}

vamra::ResourceUpdateList BuyResourcePack(Request& request, const Int32Value& id) {
    const auto* row = tables::FindRow(request.tables.ResourcePacksParameters.ResourcePacks,
                                      &tables::ResourcePackParam::Id, id.value());
    if (!row) throw Refusal(common::INVALID_REQUEST, "no such resource pack");
    return Trade(request, row->Price, row->ResourceType(),
                 row->GetCurrentAmount(request.tables.ResourcePrices, request.League()));
}

vamra::ResourceUpdateList Exchange(Request& request, const vamra::ExchangeBoosters& asked) {
    constexpr vamra::ResourceType FOR_SALE[] = {vamra::MONEY, vamra::XP, vamra::PRO_POINTS, vamra::TICKET};
    // The client chooses both type and amount, so each is limited here: at least 1, since a
    // negative amount would turn the trade round, and no more than an int32 holds.
    if (!std::ranges::count(FOR_SALE, asked.type()) || asked.currency() < 1 || asked.currency() > INT32_MAX)
        throw Refusal(common::INVALID_REQUEST, "boosters don't buy that");
    const int64_t price =
        request.tables.ResourcePrices.GetCountBooster(asked.type(), asked.currency(), request.League());
    return Trade(request, price, asked.type(), asked.currency());
}

vamra::ContractedKicker SignFootballer(Request& request, const google::protobuf::EnumValue& contract) {
    const auto type = static_cast<vamra::ResourceType>(contract.number());
    // How many contracts of this type one footballer costs; types that are no contracts have no
    // positive cap. Each type with a cap needs a rarity in the tables, as its Id is read directly
    // below.
    const int price = request.tables.PacksParameters.GetContractCap(type);
    if (price <= 0) throw Refusal(common::INVALID_REQUEST, "that is no contract");
    const auto* kinds = tables::FindRow(request.tables.PlayersGenerationParams.ContractsTemplatesWeights,
                                        &tables::TemplateWeightList::Id,
                                        request.tables.PlayersProgress.GetPlayerRarityByContractType(type)->Id);
    const auto* kind = kinds ? ByWeight(request.dice, kinds->Weights) : nullptr;
    if (!kind) throw Refusal(common::INVALID_REQUEST, "nobody signs this contract");
    // Checked before the contracts are taken, because AddToSquad comes only after the payment.
    RequireRoomInSquad(request);
    vamra::ContractedKicker answer;
    *answer.mutable_resource_update() = Change(request, type, -price);
    *answer.mutable_kicker() = AddToSquad(request, MakeFootballer(request, kind->Template));
    Count(request, tables::Action::FootballerSigned);
    return answer;
}

// Boosters earn VIP points wherever they are spent.
void ThankForBoosters(Request& request) {
    // Sums the whole request before rounding, so several small payments don't each lose or gain a
    // fraction.
    int64_t spent = 0;
    for (const Deed& deed : request.deeds)
        if (deed.action == tables::Action::BoosterSpent) spent += deed.times;
    // Rounds to the nearest, halves up: at 0.25 points per booster, 30 boosters make 7.5 and earn
    // 8. One booster makes 0.25, earns 0 and sends nothing.
    const auto points = std::llround(static_cast<float>(spent) * request.tables.ServerRules.VipPointsForBooster);
    if (points <= 0) return;
    vamra::ResourceUpdateList changes;
    Change(request, vamra::VIP_POINTS, points, changes);
    // The last row whose threshold is reached decides, so the ranks must stand in rising order.
    for (const tables::VipRank& rank : request.tables.VipRankParams.VipRanks)
        if (rank.Threshold <= request.info.vip_points()) request.info.set_vip_level(rank.Lvl);
    request.Push("update_resource_event", changes);
}
}  // namespace

void AddShop(Commands& commands) {
    commands.On("purchase_shop_pack", PurchasePack);
    commands.On("buy_resource_pack", BuyResourcePack);
    commands.On("exchange_boosters", Exchange);
    commands.On("get_contracted_kicker", SignFootballer);
    commands.AsTimePasses(UpdateOffers);
    // Runs after every command, not just the shop's, and so also rewards boosters spent on
    // skipping a wait.
    commands.AfterEach(ThankForBoosters);
}

}  // namespace server
