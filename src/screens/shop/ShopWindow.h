#pragma once

#include "platform/ui/ScrollRect.h"
#include "ui/SharedFlows.h"
#include "ui/widgets/TabsMenu.h"
#include "ui/windows/Window.h"

namespace client {

class ResourcePackItem;
class ShopPackHolder;

// All that boosters buy on one strip, with a section for each tab. A tab scrolls the strip, and scrolling changes the
// tab. Arguments: none; a ShopTabType and perhaps the id of an offer; or a vamra::ResourceType.
class ShopWindow : public Window, public IShopWindow {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void Open() override;
    void Open(const WindowArgs& args) override;
    void ReOpen(const WindowArgs& args) override;
    void Close(bool removeFromStack) override;

    void SelectTab(ShopTabType tab) override { Select(tab, Motion::Slide); }
    void SelectResourceGroup(vamra::ResourceType type) override;

    // One holder is open at a time, and the strip stands still meanwhile.
    void OnHolderOpens(ShopPackHolder& holder);
    void OnHolderCloses(ShopPackHolder& holder);
    void UpdateManagerPackNotification();
    void GoTo(const std::string& place);

private:
    enum class Motion { Slide, Jump };

    void BaseInit();
    void OffersInit();
    void PacksInit();
    void ResourcesInit();
    void OnOffersChange();
    void Select(ShopTabType tab, Motion motion);
    void PointAt(vamra::ResourceType type);
    void ShowOffer(int promoPackId);
    void MarkOffersShown();

    void OnTabSelect(int index);
    void OnTabCompleteMove();
    void OnScrollChange();
    void CloseLastPackHolder();
    void ScrollTo(float left, double seconds);
    float LeftOf(const RectTransform& part) const;  // From the strip's left end.
    float WidthToFoldBefore(const RectTransform& part) const;

    Weak<TabsMenu> _menu;
    Weak<ScrollRect> _scrollRect;
    Weak<Object> _offersRow, _packsRow, _offerwall, _back;
    Weak<ShopPackHolder> _managerPackHolder, _lastOpenedPackHolder;
    std::vector<Weak<ShopPackHolder>> _shopPacksHolder, _starterPacks;
    std::vector<Weak<Object>> _resourceGroups;  // Each is named like its resource.
    std::vector<Weak<ResourcePackItem>> _resourcePacks;
    bool _movingToSelected = true;
    TweenId _centering, _pointing;
};

}  // namespace client
