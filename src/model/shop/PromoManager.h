#pragma once

#include "base/Date.h"
#include "base/Weak.h"
#include "protocol/Fwd.h"
#include "tables/Promo.h"

#include <memory>

namespace client {

// An offer for some days: the server's record and its rows of the table.
class StarterPackPromo {
public:
    StarterPackPromo(const vamra::StarterPack& data, const tables::StarterPackItemParam& packParam,
                     const tables::EventSettingsParams& eventSettings);

    const tables::StarterPackItemParam& PackParam;
    const tables::EventSettingsParams& EventSettings;

    int PromoPackID() const { return PackParam.PromoPackID; }
    int EventId() const { return EventSettings.ID; }
    const tables::ShopPack& Pack() const { return *PackParam.Pack; }
    const std::string& Label() const { return PackParam.Label; }

    Moment ServerEndTime() const { return _endTime; }
    int64_t TimeLeft() const;  // Seconds.

    // A special one has a banner of its own; the others share that of their event.
    bool IsSpecial() const { return _special; }
    const std::string& Banner() const { return _special ? PackParam.Banner : EventSettings.Banner; }
    const std::string& AliasBanner() const { return _special ? PackParam.AliasBanner : EventSettings.AliasBanner; }

private:
    Moment _endTime;
    bool _special;
};

// The offers that are on, in the server's order. Those whose time is up are dropped, which raises PromoFinished.
class PromoManager : public Target {
public:
    using Promo = std::shared_ptr<const StarterPackPromo>;

    void InitFromProfile(const vamra::PromoNotification& promo);

    const std::vector<Promo>& StarterPackPromos() const { return _starterPackPromos; }
    const std::vector<Promo>& StarterPackBanners() const { return _starterPackBanners; }
    int PromoCount() const { return static_cast<int>(_starterPackPromos.size()); }
    Promo GetShortestPromo() const;  // The first to end; nullptr when there is none.

private:
    void Init(const vamra::PromoNotification& promo);
    void AddBannerInfo(const Promo& promo);
    void RemoveBannerInfo();
    void OnTimer();

    std::vector<Promo> _starterPackPromos, _starterPackBanners;
};

}  // namespace client
