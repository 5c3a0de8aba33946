#include "screens/shop/ShopPackHolder.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/TutorialController.h"
#include "model/quests/QuestsManager.h"
#include "platform/assets/Assets.h"
#include "platform/time/Changes.h"
#include "screens/shop/PackContents.h"
#include "screens/shop/ShopWindow.h"
#include "tables/Parameters.h"
#include "ui/rewards/PackItem.h"
#include "ui/rewards/RewardLight.h"
#include "ui/rewards/RewardQueue.h"
#include "ui/styles/StateStyles.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/widgets/TweenAnimators.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

namespace client {
namespace {
const Registered<ShopPackHolder> registeredPackHolder("ShopPackHolder");

constexpr int FREE_PACK_OF_TUTORIAL = 1;
}  // namespace

void ShopPackHolder::Describe(Description& d) {
    d.FIELDS(_width, _packPlace, _closeObject, _infoPanel, _rewardsScroll, _headerText, _subHeaderText, _counterText,
             _buttonText, _button, _buttonStyleControl, _buttonGlow, _tinted, _startSizeX, _endSizeX,
             &ShopPackHolder::OnCardClick, &ShopPackHolder::OnButtonClick, &ShopPackHolder::OnCloseClick);
}

// What was paid for is still shown when the answer finds the shop closed.
void ShopPackHolder::OnDisable() {
    Game::ServerEventSystem().Remove(ServerCmd::QuestChangeEvent, this, &ShopPackHolder::UpdateManagerPackButton);
    if (_motion) _motion->Stop();
    _isOpen = false;
    if (_infoPanel) ShowAt(0);
}

void ShopPackHolder::ManagerPackInit(ShopWindow& shopWindow) {
    if (!_packItem) _packItem = ContentTemplates().Make("ManagerPack", *_packPlace).Get<BasePackItem>();
    _packItem->Get<ManagerPackItem>()->Init();
    PackInit(Game::Parameters().PacksParameters.ManagerPack, shopWindow);
    _counterText->SetAlias("manager_pack_count_info");
    Game::ServerEventSystem().Add(ServerCmd::QuestChangeEvent, this, &ShopPackHolder::UpdateManagerPackButton);
    UpdateManagerPackButton();
}

void ShopPackHolder::Awake() { Game::ServerEventSystem().OnTooLate.Add(this, &ShopPackHolder::StopWaiting); }

void ShopPackHolder::ShopPackInit(const tables::ShopPack& pack, ShopWindow& shopWindow) {
    if (!_shopPackItem) _shopPackItem = ContentTemplates().Make("ShopPackItem", *_packPlace).Get<ShopPackItem>();
    _packItem = _shopPackItem.Get();
    _shopPackItem->Init(pack);
    PackInit(pack, shopWindow);
    _counterText->SetAlias("shop_pack_count_info");
    const bool isLesson = pack.Id == FREE_PACK_OF_TUTORIAL && !IsTutorialComplete();
    GetObject().tag = isLesson ? TutorialController::TUTORIAL_RARE_PACK : "";
    _button->GetObject().tag = isLesson ? "TutorialRarePackBtn" : "";
    if (isLesson) return _buttonText->SetAlias("free");
    _buttonText->SetTextForFormat("{image0:80}{1}");
    _buttonText->Format(GetResourceIconNormal(vamra::BOOSTERS), ToStringNumber(pack.BoosterPrice));
}

void ShopPackHolder::OfferInit(const PromoManager::Promo& offer, ShopWindow& shopWindow) {
    ShopPackInit(offer->Pack(), shopWindow);
    _shopPackItem->Init(offer);
}

void ShopPackHolder::PackInit(const tables::ShopPack& pack, ShopWindow& shopWindow) {
    _pack = &pack;
    _shopWindow = &shopWindow;
    const Color color = PackColor(pack.UIStyle);
    for (const auto& graphic : _tinted) graphic->SetColor(color.WithAlpha(graphic->GetColor().a));
    _headerText->SetAlias(pack.AliasHeader);
    _subHeaderText->GetObject().SetActive(!pack.AliasDescription.empty());
    if (!pack.AliasDescription.empty()) _subHeaderText->SetAlias(pack.AliasDescription);
    _button->SetButtonEnabled(true);
}

int ShopPackHolder::PromoPackID() const {
    return _shopPackItem && _shopPackItem->PackPromo() ? _shopPackItem->PackPromo()->PromoPackID() : 0;
}

void ShopPackHolder::UpdateManagerPackButton() {
    const QuestsManager& quests = Game::State().Quests();
    const bool inProgress = quests.DailyQuestsRewardedCount() < quests.DailyQuestsTotalCount();
    const bool ready = !inProgress && !quests.DailyPackWithdraw();
    _buttonText->SetAlias(inProgress ? "to_tasks" : "free_btn_daily_pack");
    _button->SetButtonEnabled(true);
    _buttonStyleControl->UpdateStyle(Styles::All().Button(inProgress ? "Secondary" : "Primary"));
    if (!inProgress && !ready) _button->SetDisabledInteractable();
    ready ? _buttonGlow->Play(true) : _buttonGlow->Stop();
}

void ShopPackHolder::OnCardClick() {
    if (!_isOpen) return Unfold();
    if (IsTutorialComplete()) OnCloseClick();
}

void ShopPackHolder::Unfold() {
    if (std::exchange(_isOpen, true)) return;
    _unfoldedAt = GetWorld().clock.RealNow();
    _shopWindow->OnHolderOpens(*this);
    ShowPackContents(*_pack, _rewardsScroll->Content()->GetObject());
    _closeObject->SetActive(IsTutorialComplete());
    Animate(1);
    _motion->AddComplete([] { Tutor().OnPackInfoOpenComplete(); });
    ScrollThroughContents();
}

// A list that is longer than the card begins at its end and runs up, so that nothing in it is overlooked.
void ShopPackHolder::ScrollThroughContents() {
    constexpr double PAUSE = .6, SECONDS = 1;
    RectTransform& list = *_rewardsScroll->Content();
    _infoPanel->GetObject().SetActive(true);
    RebuildLayout(list.GetObject());
    const float hidden = std::max(list.Size().y - _rewardsScroll->Viewport()->Size().y, 0.f);
    list.SetAnchoredPosition({0, hidden});
    StopTweens(*_rewardsScroll);
    if (hidden > 0) StartTween(*_rewardsScroll, MoveYTo(list, 0, SECONDS).By(Ease::IN_OUT_CUBIC).Delay(PAUSE));
}

void ShopPackHolder::OnCloseClick() {
    if (!std::exchange(_isOpen, false)) return;
    _shopWindow->OnHolderCloses(*this);
    Animate(0);
}

void ShopPackHolder::Animate(float unfolded) {
    if (_motion) _motion->Stop();
    _motion =
        StartTween(*this, Change(_unfolded, unfolded, .35, [this](float part) { ShowAt(part); }).By(Ease::OUT_CUBIC));
}

void ShopPackHolder::ShowAt(float unfolded) {
    _unfolded = unfolded;
    _width->SetMinimum({_startSizeX + UnfoldedBy(), -1});
    _width->SetPreferred({_startSizeX + UnfoldedBy(), -1});
    _infoPanel->GetObject().SetActive(unfolded > 0);
    _infoPanel->SetAlpha(unfolded * unfolded);
    if (Graphic* icon = _packItem ? _packItem->InfoIcon() : nullptr) icon->SetTint(Color().WithAlpha(1 - unfolded));
}

void ShopPackHolder::OnButtonClick() {
    constexpr double SLOW_DOUBLE_CLICK = .6;
    if (_motion) return;
    if (!_isOpen) return Unfold();
    if (!_shopPackItem) return CollectManagerPack();
    if (GetWorld().clock.RealNow() > _unfoldedAt + SLOW_DOUBLE_CLICK) Buy();
}

void ShopPackHolder::Buy() {
    if (!TryBuyShopPack(*_pack)) return;
    Game::ServerEventSystem().Add(ServerCmd::PurchaseShopPack, this, &ShopPackHolder::OnPurchaseShopPack);
    _button->SetButtonEnabled(false);
}

void ShopPackHolder::CollectManagerPack() {
    QuestsManager& quests = Game::State().Quests();
    if (quests.DailyQuestsRewardedCount() < quests.DailyQuestsTotalCount()) {
        _shopWindow->GoTo("TASKS_DAILY");
    } else if (!quests.DailyPackWithdraw() && quests.CollectManagerQuestReward()) {
        Game::ServerEventSystem().Add(ServerCmd::CollectManagerPack, this, &ShopPackHolder::OnCollectManagerPack);
        UpdateManagerPackButton();
    }
}

// Answered or refused. Else what another card buys next would be shown by this one as well.
void ShopPackHolder::StopWaiting() {
    Game::ServerEventSystem().Remove(ServerCmd::PurchaseShopPack, this, &ShopPackHolder::OnPurchaseShopPack);
    Game::ServerEventSystem().Remove(ServerCmd::CollectManagerPack, this, &ShopPackHolder::OnCollectManagerPack);
    if (_shopPackItem) _button->SetButtonEnabled(true);
}

void ShopPackHolder::OnPurchaseShopPack(const vamra::ShopPack& pack) {
    StopWaiting();
    ShowShopPackRewardsQueue(pack, false);
}

void ShopPackHolder::OnCollectManagerPack(const vamra::ResourceUpdateList& resources) {
    StopWaiting();
    Game::WindowsQueue().AddWindow(PrefabNames::PackOpenAnimationWindow, true);
    ShowResourceRewardsQueue(resources);
    _shopWindow->UpdateManagerPackNotification();
}

}  // namespace client
