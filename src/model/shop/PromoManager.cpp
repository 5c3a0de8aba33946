/*
 * Joins the server's starter packs with their table rows and lets each offer go when its time is
 * up. A profile load and every later PromoChangeEvent go through the same rebuild in Init, which
 * fills one list with all offers and a second with those that show a banner. While offers remain,
 * a timer tick watches the one that ends first; when it runs out, both lists are pruned and
 * PromoFinished is raised.
 */
#include "model/shop/PromoManager.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "tables/Parameters.h"

namespace client {

StarterPackPromo::StarterPackPromo(const vamra::StarterPack& data, const tables::StarterPackItemParam& packParam,
                                   const tables::EventSettingsParams& eventSettings)
    : PackParam(packParam), EventSettings(eventSettings), _endTime(data.end_time()), _special(data.is_special()) {}

int64_t StarterPackPromo::TimeLeft() const { return GetTimeToServerEndTime(_endTime); }

void PromoManager::InitFromProfile(const vamra::PromoNotification& promo) {
    Init(promo);
    Game::ServerEventSystem().Remove(this);
    Game::ServerEventSystem().Add(ServerCmd::PromoChangeEvent, this, &PromoManager::Init, ServerEventPriority::High);
}

void PromoManager::Init(const vamra::PromoNotification& promo) {
    _starterPackPromos.clear();
    _starterPackBanners.clear();
    const tables::PromoParameters& table = Game::Parameters().PromoParams;
    for (const vamra::StarterPack& data : promo.starter_packs()) {
        const auto eventId = ReadInteger(data.event_id());
        // An event id that doesn't read as a number ends in the error branch just like one the
        // table doesn't know; only that offer is skipped.
        const auto* event = eventId ? table.GetEventSettings(static_cast<int>(*eventId)) : nullptr;
        const auto* row = table.GetStarterPackItemParam(data.promo_pack_id());
        // Pack() dereferences the pointer without a check, so a row without a pack must not get
        // in.
        if (event && row && row->Pack)
            AddBannerInfo(std::make_shared<StarterPackPromo>(data, *row, *event));
        else
            Log(LogLevel::Error, Format("Unknown promotion {0} of event {1}", data.promo_pack_id(), data.event_id()));
    }
    // Removed first so that a rebuild doesn't leave two ticks. With no offers there is no tick,
    // which OnTimer relies on when it dereferences the shortest promo.
    Game::Routiner().RemoveOnTimerTick(this);
    if (PromoCount() > 0) Game::Routiner().AddOnTimerTick(this, &PromoManager::OnTimer);
}

void PromoManager::AddBannerInfo(const Promo& promo) {
    _starterPackPromos.push_back(promo);
    // For example, an ordinary, a second ordinary and then a special offer of event 7 give two
    // banners: that of the first and that of the special one.
    if (promo->IsSpecial() || !std::ranges::count(_starterPackBanners, promo->EventId(), &StarterPackPromo::EventId))
        _starterPackBanners.push_back(promo);
}

PromoManager::Promo PromoManager::GetShortestPromo() const {
    if (_starterPackPromos.empty()) return nullptr;
    return *std::ranges::min_element(_starterPackPromos, {}, &StarterPackPromo::ServerEndTime);
}

void PromoManager::OnTimer() {
    if (GetShortestPromo()->TimeLeft() > 0) return;
    RemoveBannerInfo();
    if (PromoCount() == 0) Game::Routiner().RemoveOnTimerTick(this);
    EventManager::CallEvent(InGameEvent::PromoFinished);
}

// An event's banner passes on to the next offer of that event.
void PromoManager::RemoveBannerInfo() {
    const auto finished = [](const Promo& promo) { return promo->TimeLeft() <= 0; };
    std::erase_if(_starterPackPromos, finished);
    // The finished offers are already gone here, so an heir is one that still runs. A banner
    // without an heir stays finished and is erased below.
    for (Promo& banner : _starterPackBanners) {
        if (!finished(banner) || banner->IsSpecial()) continue;
        const auto heir = std::ranges::find(_starterPackPromos, banner->EventId(), &StarterPackPromo::EventId);
        if (heir != _starterPackPromos.end()) banner = *heir;
    }
    std::erase_if(_starterPackBanners, finished);
}

}  // namespace client
