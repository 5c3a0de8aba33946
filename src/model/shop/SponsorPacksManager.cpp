/*
 * Mirrors the server's list of sponsor packs and tells listeners when it is replaced. The profile,
 * the answers to the commands, the debug answer and the match result all replace the whole list
 * through Keep; apart from the profile load, they then raise OnSponsorPacksUpdate. The requests
 * send a pack's slot and change nothing locally, so a new state shows only once the answer is in.
 */
#include "model/shop/SponsorPacksManager.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "protocol/Values.h"

namespace client {

namespace {
bool Request(ServerCmd command, const vamra::SponsorPack& pack) {
    return Game::ServerEventSystem().Request(command, protocol::Int32(pack.index_in_player_packs_list()));
}
}  // namespace

// Makes a new object of each record instead of changing the old one, so a window that still holds
// a pointer keeps a valid, if outdated, pack.
template <class Records>
void SponsorPacksManager::Keep(const Records& packs) {
    _sponsorPacks.clear();
    for (const vamra::SponsorPack& pack : packs) _sponsorPacks.push_back(std::make_shared<vamra::SponsorPack>(pack));
}

// A template because the answers are of different types that have packs() in common.
template <class Answer>
void SponsorPacksManager::UpdatePacksFromCollection(const Answer& answer) {
    Keep(answer.packs());
    OnSponsorPacksUpdate.Raise(_sponsorPacks);
}

void SponsorPacksManager::InitFrom(const vamra::Profile& profile) {
    Keep(profile.detailed_profile().sponsor_packs());

    using Self = SponsorPacksManager;
    constexpr auto HIGH = ServerEventPriority::High;
    ServerEventSystem& server = Game::ServerEventSystem();
    // The profile can be loaded more than once; each handler must stay registered once.
    server.Remove(this);
    server.Add(ServerCmd::SPackOpen, this, &Self::UpdatePacksFromCollection<vamra::SponsorPacksUpdate>, HIGH);
    server.Add({ServerCmd::SPackBoost, ServerCmd::SPackCollect}, this,
               &Self::UpdatePacksFromCollection<vamra::SponsorPackCollectResult>, HIGH);
    server.Add(ServerCmd::Debug, this, &Self::DebugMessage, HIGH);
}

void SponsorPacksManager::DebugMessage(const vamra::DebugResourcesResponse& answer) {
    // Without the check, an answer with no packs in it would read as an empty list and wipe the
    // kept one.
    if (answer.has_sponsor_packs_update()) UpdatePacksFromCollection(answer.sponsor_packs_update());
}

void SponsorPacksManager::OnMatchResult(const vamra::SponsorPacksUpdate* spUpdate) {
    if (spUpdate) Keep(spUpdate->packs());
    // Raised even when the match brought no list, with the packs as they were.
    OnSponsorPacksUpdate.Raise(_sponsorPacks);
}

// By slot, so that a window that holds an older record of the pack doesn't take it for another one.
bool SponsorPacksManager::IsAnotherPackOpening(const vamra::SponsorPack& pack) const {
    // With packs in slots 0 and 2, a question about slot 0 looks only at slot 2. With no other
    // pack the answer is false.
    return std::ranges::any_of(_sponsorPacks, [&](const auto& other) {
        return other->index_in_player_packs_list() != pack.index_in_player_packs_list() &&
               GetPackState(*other) == PackState::OpeningInProgress;
    });
}

bool SponsorPacksManager::IsAnyPackState(PackState state) const {
    return std::ranges::any_of(_sponsorPacks, [&](const auto& pack) { return GetPackState(*pack) == state; });
}

bool SponsorPacksManager::RequestPackOpen(const vamra::SponsorPack& pack) {
    return Request(ServerCmd::SPackOpen, pack);
}

bool SponsorPacksManager::RequestPackBoost(const vamra::SponsorPack& pack) {
    return Request(ServerCmd::SPackBoost, pack);
}

bool SponsorPacksManager::RequestPackCollect(const vamra::SponsorPack& pack) {
    return Request(ServerCmd::SPackCollect, pack);
}

}  // namespace client
