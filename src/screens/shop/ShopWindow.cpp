#include "screens/shop/ShopWindow.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "app/services/OutsideServices.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/Tutorial.h"
#include "model/quests/QuestsManager.h"
#include "model/shop/PromoManager.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Search.h"
#include "platform/time/Changes.h"
#include "platform/ui/Layout.h"
#include "screens/shop/ResourcePackItem.h"
#include "screens/shop/ShopPackHolder.h"
#include "tables/Parameters.h"
#include "ui/hints/Tooltips.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsUtils.h"

namespace client {
namespace {
const Registered<ShopWindow> registeredShop("ShopWindow");

constexpr float STRIP_MARGIN = 64;  // Left of the section that a tab leads to.

bool HasOffers() { return IsTutorialComplete() && Game::State().PromoManager().PromoCount() > 0; }

ShopPackHolder& AddHolder(Object& row, int packId) {
    ShopPackHolder& holder = *Weak(Game::AssetsManager().AddObject<ShopPackHolder>(PrefabNames::ShopPackHolder, row));
    holder.GetObject().name = "pack" + ToText(packId);
    return holder;
}
}  // namespace

void ShopWindow::Describe(Description& d) {
    Window::Describe(d);
    d.FIELDS(_menu, _scrollRect, _offersRow, _packsRow, _resourceGroups, _offerwall, _back, &ShopWindow::GoTo);
}

void ShopWindow::Awake() {
    _menu->OnSelectContentTab.Add(this, &ShopWindow::OnTabSelect);
    _menu->OnTabMoveComplete.Add(this, &ShopWindow::OnTabCompleteMove);
    _scrollRect->OnValueChanged.Add(this, &ShopWindow::OnScrollChange);
}

void ShopWindow::Open() {
    Window::Open();
    BaseInit();
    Select(HasOffers() ? ShopTabType::Offers : ShopTabType::Packs, Motion::Jump);
}

void ShopWindow::Open(const WindowArgs& args) {
    Window::Open(args);
    const auto* tab = args.Find<ShopTabType>(0);
    const auto* resource = args.Find<vamra::ResourceType>(0);
    if (!tab && !resource) {
        Log(LogLevel::Error, "ShopWindow wrong argument type");
        return Close(true);
    }
    BaseInit();
    Select(tab ? *tab : ShopTabType::Resources, Motion::Jump);
    if (resource) PointAt(*resource);
    if (const auto offer = args.Find<int>(1); offer && tab) ShowOffer(*offer);
}

void ShopWindow::ReOpen(const WindowArgs& args) {
    Window::ReOpen(args);
    BaseInit();
}

void ShopWindow::Close(bool removeFromStack) {
    if (const auto hud = Game::WindowsManager().HUD) hud->ShopClose();
    Game::ServerEventSystem().Remove(this);
    EventManager::RemoveEventListeners(this);
    if (_centering) _centering->Stop();
    _lastOpenedPackHolder = nullptr;
    Window::Close(removeFromStack);
}

void ShopWindow::BaseInit() {
    if (const auto hud = Game::WindowsManager().HUD) hud->ShopOpen();
    _scrollRect->SetScrolls(Axis::HORIZONTAL, true);
    _back->SetActive(!Game::WindowsManager().HUD);  // Its button leads back, where there is one.
    _offerwall->SetActive(TapjoyHandler::IsConnected());
    OffersInit();
    PacksInit();
    ResourcesInit();
    RebuildLayout(_scrollRect->Content()->GetObject());
    UpdateManagerPackNotification();
    Game::ServerEventSystem().Add(ServerCmd::PromoChangeEvent, this, &ShopWindow::OnOffersChange);
    EventManager::AddEventListener(InGameEvent::PromoFinished, this, &ShopWindow::OnOffersChange);
    EventManager::AddEventListener(InGameEvent::QuestsUpdate, this, &ShopWindow::UpdateManagerPackNotification);
}

void ShopWindow::OffersInit() {
    const auto& offers = Game::State().PromoManager().StarterPackPromos();
    const size_t count = HasOffers() ? offers.size() : 0;
    _menu->Contents[0]->GetObject().SetActive(count > 0);
    _menu->Buttons[0]->Toggle().SetToggleEnabled(count > 0);
    while (_starterPacks.size() < count) _starterPacks.emplace_back(&AddHolder(*_offersRow, 0));
    for (size_t i = 0; i < _starterPacks.size(); ++i) {
        _starterPacks[i]->GetObject().SetActive(i < count);
        if (i >= count) continue;
        _starterPacks[i]->GetObject().name = "offer" + ToText(offers[i]->PromoPackID());
        _starterPacks[i]->OfferInit(offers[i], *this);
    }
}

// Every pack with a price is on sale, but for those that only an offer sells.
void ShopWindow::PacksInit() {
    const tables::Parameters& all = Game::Parameters();
    if (!_managerPackHolder) _managerPackHolder = &AddHolder(*_packsRow, all.PacksParameters.ManagerPack.Id);
    _managerPackHolder->ManagerPackInit(*this);
    const auto& offers = all.PromoParams.Promo.StarterPack.Items;
    size_t next = 0;
    for (const tables::ShopPack& pack : all.PacksParameters.ShopPacks) {
        if (pack.BoosterPrice <= 0 || std::ranges::count(offers, pack.Id, &tables::StarterPackItemParam::PackId))
            continue;
        if (next == _shopPacksHolder.size()) _shopPacksHolder.emplace_back(&AddHolder(*_packsRow, pack.Id));
        _shopPacksHolder[next++]->ShopPackInit(pack, *this);
    }
}

void ShopWindow::ResourcesInit() {
    size_t next = 0;
    for (const tables::ResourcePackParam& row : Game::Parameters().ResourcePacksParameters.ResourcePacks) {
        const auto group = std::ranges::find(_resourceGroups, row.Type, [](const auto& one) { return one->name; });
        if (group == _resourceGroups.end()) continue;
        if (next == _resourcePacks.size()) {
            Object& card = ContentTemplates().Make("ResourcePackItem", **group);
            card.name = row.Image;
            _resourcePacks.emplace_back(card.Get<ResourcePackItem>());
        }
        _resourcePacks[next++]->Init(row);
    }
}

void ShopWindow::OnOffersChange() {
    for (const auto& holder : _starterPacks) holder->GetObject().SetActive(false);  // Folds them at once.
    if (_lastOpenedPackHolder && !_lastOpenedPackHolder->IsOpenedNow()) OnHolderCloses(*_lastOpenedPackHolder);
    OffersInit();
    RebuildLayout(_scrollRect->Content()->GetObject());
    Select(static_cast<ShopTabType>(_menu->CurrentIndex()), Motion::Jump);
}

void ShopWindow::Select(ShopTabType tab, Motion motion) {
    if (tab == ShopTabType::Offers && !HasOffers()) tab = ShopTabType::Packs;
    _menu->SelectMenu(static_cast<int>(tab), motion == Motion::Jump, true);
}

void ShopWindow::SelectResourceGroup(vamra::ResourceType type) {
    Select(ShopTabType::Resources, Motion::Slide);
    PointAt(type);
}

// All three groups are in view: the one that was asked for bobs.
void ShopWindow::PointAt(vamra::ResourceType type) {
    if (_pointing) _pointing->Complete();
    for (const auto& group : _resourceGroups) {
        if (group->name != tables::NameOf(type)) continue;
        _pointing = StartTween(*this, Tween().Delay(.25).Loop(2));
        _pointing->Append(ScaleTo(group->transform, vec3(1.035f), .18)).Append(ScaleTo(group->transform, vec3(1), .22));
    }
}

void ShopWindow::ShowOffer(int promoPackId) {
    for (const auto& holder : _starterPacks)
        if (holder->GetObject().IsActive() && holder->PromoPackID() == promoPackId) holder->Unfold();
}

void ShopWindow::MarkOffersShown() {
    bool isNew = false;
    for (const auto& offer : Game::State().PromoManager().StarterPackPromos())
        isNew |= Game::Settings().ShownPromoPacks().insert(offer->PromoPackID()).second;
    if (!isNew) return;
    Game::Settings().SaveShownPromoPacks();
    if (const auto hud = Game::WindowsManager().HUD) hud->UpdateShopButtonNotification();
}

void ShopWindow::UpdateManagerPackNotification() {
    NotificationIcon& badge = _menu->Buttons[static_cast<size_t>(ShopTabType::Packs)]->NotificationIcon();
    Game::State().Quests().DailyPackReady() ? badge.SetRedText(NotificationIcon::EXCLAMATION_MARK)
                                            : badge.ResetValues();
}

float ShopWindow::LeftOf(const RectTransform& part) const {
    float left = part.LocalRect().min.x;
    for (const RectTransform* step = &part; step != _scrollRect->Content(); step = step->Parent())
        left += step->LocalPosition().x;
    return left - _scrollRect->Content()->LocalRect().min.x;
}

// By so much `part` will move to the left while the holders before it fold.
float ShopWindow::WidthToFoldBefore(const RectTransform& part) const {
    float width = 0;
    for (const ShopPackHolder* holder : GetAllInChildren<ShopPackHolder>(GetObject()))
        if (LeftOf(holder->Transform()) < LeftOf(part) - 1) width += holder->UnfoldedBy();
    return width;
}

void ShopWindow::OnTabSelect(int index) {
    _movingToSelected = true;
    if (_centering) _centering->Stop();
    _scrollRect->StopMovement();
    const RectTransform& section = *_menu->Contents[static_cast<size_t>(index)];
    const float left = LeftOf(section) - WidthToFoldBefore(section) - STRIP_MARGIN;
    _menu->SetScrollContentPositionOffset(left - section.AnchoredPosition().x);
    CloseLastPackHolder();
}

void ShopWindow::OnTabCompleteMove() {
    _movingToSelected = false;
    if (_menu->CurrentIndex() == static_cast<int>(ShopTabType::Offers)) MarkOffersShown();
}

// A tab is the current one until half of its section, or of the view, is all that is left before the next.
void ShopWindow::OnScrollChange() {
    if (_movingToSelected || _lastOpenedPackHolder || !IsActive()) return;
    const float left = -_scrollRect->Content()->AnchoredPosition().x, view = _scrollRect->Viewport()->Size().x;
    size_t index = HasOffers() ? 0 : 1;
    for (; index + 1 < _menu->Contents.size(); ++index)
        if (left < LeftOf(*_menu->Contents[index + 1]) - std::min(view, _menu->Contents[index]->Size().x) / 2) break;
    if (_menu->MoveToMenu(static_cast<int>(index))) OnTabCompleteMove();
}

void ShopWindow::CloseLastPackHolder() {
    if (_lastOpenedPackHolder) _lastOpenedPackHolder->OnCloseClick();
}

void ShopWindow::OnHolderOpens(ShopPackHolder& holder) {
    const float room = _scrollRect->Viewport()->Size().x - holder.OpenWidth();
    const float left = LeftOf(holder.Transform()) - WidthToFoldBefore(holder.Transform()) - room / 2;
    CloseLastPackHolder();
    _lastOpenedPackHolder = &holder;
    _scrollRect->StopMovement();
    _scrollRect->SetScrolls(Axis::HORIZONTAL, false);
    if (_menu->MoveToMenu(static_cast<int>(holder.PromoPackID() ? ShopTabType::Offers : ShopTabType::Packs)))
        OnTabCompleteMove();
    ScrollTo(std::max(left, 0.f), .6);
}

void ShopWindow::OnHolderCloses(ShopPackHolder& holder) {
    if (_lastOpenedPackHolder != &holder) return;
    _lastOpenedPackHolder = nullptr;
    _scrollRect->SetScrolls(Axis::HORIZONTAL, true);
}

void ShopWindow::ScrollTo(float left, double seconds) {
    if (_centering) _centering->Stop();
    _centering = StartTween(*this, MoveXTo(*_scrollRect->Content(), -left, seconds).By(Ease::OUT_QUART));
}

// A key of WindowsUtils, or one of the places that only the shop leads to. A match cannot be left this way.
void ShopWindow::GoTo(const std::string& place) {
    WindowsManager& windows = Game::WindowsManager();
    if (!windows.HUD)
        ShowTooltip("shop_after_the_match");
    else if (place == "ACHIEVEMENTS" || place == "DAILY_REWARDS")
        windows.OpenWindow(PrefabNames::QuestsWindow, place == "ACHIEVEMENTS" ? 1 : 2);
    else if (place == "OFFERWALL")
        TapjoyHandler::ShowOfferwall();
    else
        WindowsUtils::GoToTarget(place);
}

}  // namespace client
