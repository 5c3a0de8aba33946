/*
 * Keeps a club's packs in numbered slots within request.details and moves each through its states
 * by open_time: 0 is untouched, a time ahead is opening, a time reached is ready. The three
 * commands find their pack by slot and throw a Refusal when its state does not fit. Collecting
 * pays the prize and removes the pack, which frees the slot for the next grant.
 */
#include "server/Features.h"
#include "server/economy/Quests.h"
#include "server/economy/Resources.h"
#include "server/economy/Rewards.h"
#include "tables/Rows.h"

// The packs that league wins bring: one at a time is opened, which takes hours or boosters.
namespace server {

namespace {
// The iterator points into the club's own list, so changes through it are kept, and erasing the
// pack ends its use.
auto InSlot(Request& request, int slot) {
    auto& packs = *request.details.mutable_sponsor_packs();
    const auto pack = std::ranges::find(packs, slot, &vamra::SponsorPack::index_in_player_packs_list);
    if (pack == packs.end()) throw Refusal(common::INVALID_REQUEST, "no pack in this slot");
    return pack;
}

const tables::SponsorPack& RowOf(const Request& request, const vamra::SponsorPack& pack) {
    const tables::SponsorPack* row = request.tables.PacksParameters.GetSponsorPack(pack.pack_id());
    if (!row) throw Refusal(common::ERROR, "no such sponsor pack");
    return *row;
}

vamra::SponsorPacksUpdate Open(Request& request, const Int32Value& slot) {
    const auto pack = InSlot(request, slot.value());
    // Neither an untouched pack (0) nor a finished one that waits to be collected counts as
    // opening.
    const auto opening = [&](const vamra::SponsorPack& other) { return other.open_time() > request.now; };
    if (pack->open_time() != 0 || std::ranges::any_of(request.details.sponsor_packs(), opening))
        throw Refusal(common::INVALID_REQUEST, "one pack at a time, and each once");
    // Timer is brought to the unit of request.now: a Timer of 7200 ends 7,200,000 after now.
    pack->set_open_time(request.now + RowOf(request, *pack).Timer * 1000);
    return SponsorPacksOf(request);
}

vamra::SponsorPackCollectResult CollectPack(Request& request, const Int32Value& slot) {
    const auto pack = InSlot(request, slot.value());
    // A pack whose time is exactly now is ready; BoostPack relies on that.
    if (pack->open_time() == 0 || pack->open_time() > request.now)
        throw Refusal(common::INVALID_REQUEST, "the pack is not open yet");
    const tables::SponsorPack& row = RowOf(request, *pack);
    vamra::SponsorPackCollectResult answer;
    // By today's league, as its window shows: the league in which it was won is only its name.
    *answer.mutable_resource_updates() =
        OpenPrize(request, row.Prize, row.GetReward(request.League(), 0)).resource_updates();
    // The prize is worked out first, so a Refusal on the way leaves the pack in its slot. The list
    // is copied into the answer afterwards and no longer has it.
    request.details.mutable_sponsor_packs()->erase(pack);
    *answer.mutable_packs() = request.details.sponsor_packs();
    Count(request, tables::Action::SponsorPackOpened);
    return answer;
}

// Pays for the time that is left and collects at once.
vamra::SponsorPackCollectResult BoostPack(Request& request, const Int32Value& slot) {
    const auto pack = InSlot(request, slot.value());
    // With now at 5,000,000 and a Timer of 3600, an untouched pack would end at 8,600,000; one
    // that is opening keeps its own end. A finished one ends in the past and costs nothing.
    const int64_t end = pack->open_time() != 0 ? pack->open_time() : request.now + RowOf(request, *pack).Timer * 1000;
    vamra::SponsorPackCollectResult answer;
    if (end > request.now) *answer.mutable_resource_updates()->add_resource_updates() = PayToSkip(request, end);
    pack->set_open_time(request.now);
    // Merging appends to repeated fields, so the payment stays in front of the prize's updates.
    answer.MergeFrom(CollectPack(request, slot));
    return answer;
}
}  // namespace

const vamra::SponsorPack* GrantSponsorPack(Request& request) {
    const tables::MatchRules& rules = request.tables.ServerRules.Match;
    const auto& rows = request.tables.PacksParameters.SponsorPacks;
    auto& packs = *request.details.mutable_sponsor_packs();
    // The lowest free number is taken: with 0 and 2 in use the new pack goes to 1.
    int slot = 0;
    while (std::ranges::count(packs, slot, &vamra::SponsorPack::index_in_player_packs_list)) ++slot;
    const tables::LeagueMatchRules* league = rules.GetLeague(request.League());
    if (slot >= rules.SponsorPackSlots || !league) return nullptr;
    const int kind = request.dice.Pick(league->SponsorPacks);
    // The pick is an index into the pack table; one outside it grants nothing.
    if (kind < 0 || kind >= std::ssize(rows)) return nullptr;

    const tables::SponsorPack& row = rows[static_cast<size_t>(kind)];
    vamra::SponsorPack& pack = *packs.Add();
    pack.set_index_in_player_packs_list(slot);
    pack.set_pack_id(row.Id);
    pack.set_league_id(request.League());
    pack.set_type(request.dice.Between(0, static_cast<int>(row.Type.size()) - 1));
    // open_time was never set and so reads 0: the pack waits for Open or BoostPack.
    return &pack;
}

vamra::SponsorPacksUpdate SponsorPacksOf(Request& request) {
    vamra::SponsorPacksUpdate update;
    *update.mutable_packs() = request.details.sponsor_packs();
    return update;
}

void AddSponsorPacks(Commands& commands) {
    commands.On("s_pack_open", Open);
    commands.On("s_pack_boost", BoostPack);
    commands.On("s_pack_collect", CollectPack);
}

}  // namespace server
