#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "app/services/OutsideServices.h"
#include "app/text/Localization.h"
#include "model/CurrentRows.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "protocol/Values.h"
#include "ui/SharedFlows.h"
#include "ui/cards/RewardBox.h"
#include "ui/rewards/AnimationWindow.h"
#include "ui/rewards/RewardLight.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/windows/WindowsManager.h"

#include <vamra.pb.h>

// The popups about what the club lacks, and about what it was given.
namespace client {
namespace {

struct ShortageTexts {
    vamra::ResourceType type;
    const char *title, *top, *bottom;
};
constexpr ShortageTexts SHORTAGES[] = {
    {vamra::MONEY, "not_enough_resources_money_title", "not_enough_resources_money_top_text",
     "not_enough_resources_money_bot_text"},
    {vamra::XP, "not_enough_resources_xp_text", "not_enough_resources_xp_top_text", "not_enough_resources_xp_bot_text"},
    {vamra::PRO_POINTS, "not_enough_resources_tournament11_text", "not_enough_resources_tournament11_top_text",
     "not_enough_resources_tournament11_bot_text"},
    {vamra::MEDKIT, "not_enough_resources_medkits_title", "not_enough_resources_medkits_descr",
     "not_enough_resources_medkit_bot_text"},
    {vamra::TICKET, "not_enough_resources_tickets_title", "not_enough_resources_tickets_descr",
     "not_enough_resources_tickets_bot_text"},
};

// Offers to buy what is missing for boosters, and then goes on with what the player wanted.
// Arguments: the vamra::ResourceType, the missing amount as int64_t, and that action as std::function<void()>.
class ExchangePopUpWindow : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_title, _message1, _message2, _leftBtnText, _countBoosters, _countCurrency, _currencyImg, _glow,
                 _exchangeBtn, &ExchangePopUpWindow::OnExchangeClick, &ExchangePopUpWindow::OnMarketClick);
    }

    using BasePopupWindow::Open;
    void Open(const WindowArgs& args) override {
        BasePopupWindow::Open(args);
        _exchangeBtn->SetButtonEnabled(args.Count() >= 3);
        if (args.Count() < 3)
            return Log(LogLevel::Error, "ExchangePopUpWindow need open with two args, currency and action!");
        _resType = args.Get<vamra::ResourceType>(0);
        _divCurrency = args.Get<int64_t>(1);
        const auto* action = args.Find<std::function<void()>>(2);
        _exchangeCallBack = action ? *action : nullptr;
        _boosterCount = GetCountBooster(_resType, _divCurrency);

        if (const auto* texts = std::ranges::find(SHORTAGES, _resType, &ShortageTexts::type);
            texts != std::end(SHORTAGES)) {
            _title->SetAlias(texts->title);
            _message1->SetAlias(texts->top);
            _message2->SetAlias(texts->bottom);
        }
        _leftBtnText->SetAlias(IsInShop() ? "exchange_to_shop" : "back");
        _currencyImg->SetSprite(ResourcePicture(_resType));
        _glow->SetColor(ResourceColor(_resType).WithAlpha(_glow->GetColor().a));
        _countCurrency->SetText(ToStringNumber(_divCurrency));
        _countBoosters->Format(GetResourceIconNormal(vamra::BOOSTERS), ToStringNumber(_boosterCount));
        Game::ServerEventSystem().Add(ServerCmd::TransferChangeEvent, this, &ExchangePopUpWindow::TransferChange);
    }

    void ReOpen(const WindowArgs& args) override { Open(args); }

    void Close(bool removeFromStack) override {
        Game::ServerEventSystem().Remove(this);
        BasePopupWindow::Close(removeFromStack);
    }

private:
    bool IsInShop() const { return _resType != vamra::MEDKIT && _resType != vamra::TICKET; }

    void OnExchangeClick() {
        if (_resType == vamra::MEDKIT) return ExchangeBoostersComplete();  // Healing takes its boosters itself.
        if (Game::State().GetResourceCount(vamra::BOOSTERS) < _boosterCount) return ExchangeBoostersFail();
        vamra::ExchangeBoosters exchange;
        exchange.set_currency(_divCurrency);
        exchange.set_type(_resType);
        if (!Game::ServerEventSystem().Request(ServerCmd::ExchangeBoosters, exchange)) return;
        _exchangeBtn->SetButtonEnabled(false);
        Game::ServerEventSystem().Add(ServerCmd::ExchangeBoosters, this, &ExchangePopUpWindow::ExchangeBoostersComplete,
                                      ServerEventPriority::Default, &ExchangePopUpWindow::ExchangeBoostersFail);
    }

    // It goes first, so that the popup beneath it is back when the action runs.
    void ExchangeBoostersComplete() {
        const auto action = _exchangeCallBack;
        Close(true);
        OnCloseAnimationEnd();
        if (action) action();
    }

    void ExchangeBoostersFail() { Game::WindowsManager().OpenWindow(PrefabNames::NotEnoughBoosters); }
    void OnMarketClick() { IsInShop() ? ShowShopWindow(_resType) : Back(); }
    void TransferChange() { Close(true); }

    Weak<TovikUIText> _title, _message1, _message2, _leftBtnText, _countBoosters, _countCurrency;
    Weak<Image> _currencyImg, _glow;
    Weak<TovikUIButton> _exchangeBtn;
    vamra::ResourceType _resType = vamra::MONEY;
    std::function<void()> _exchangeCallBack;
    int64_t _divCurrency = 0, _boosterCount = 0;
};

class NotEnoughBoosters : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d("freeBoosterBtn", _freeBoosterBtn)("_balance", _balance);
        d.FIELDS(&NotEnoughBoosters::OnFreeBoosterClick, &NotEnoughBoosters::OnBuyBtnClick);
    }

    void OnActivateWindow() override {
        _freeBoosterBtn->SetActive(TapjoyHandler::IsConnected());
        if (Game::Inited()) _balance->Format(ToStringNumber(Game::State().GetResourceCount(vamra::BOOSTERS)));
    }

private:
    void OnFreeBoosterClick() {
        Close(true);
        TapjoyHandler::ShowOfferwall();
    }

    void OnBuyBtnClick() {
        Close(true);
        ShowShopWindow(ShopTabType::Boosters);
    }

    Weak<Object> _freeBoosterBtn;
    Weak<TovikUIText> _balance;
};

// What the support has credited to the club. It counts as read once it closes.
// Argument: the vamra::FeedNotification.
class CompensationPopup : public PopupInfoWindow {
public:
    void Describe(Description& d) override {
        PopupInfoWindow::Describe(d);
        d.FIELDS(_rewardBox);
    }

    using PopupInfoWindow::Open;
    void Open(const WindowArgs& args) override {
        PopupInfoWindow::Open(args);
        const auto* notification = FindRecord<vamra::FeedNotification>(args, 0);
        if (!notification) return;
        _id = notification->id();
        _rewardBox->Init(notification->resource_update());
        const bool isKnown = Localization::Contains(notification->header_alias());
        PopupHeader->SetAlias(isKnown ? notification->header_alias() : "support_comp_title");
    }

    void Close(bool removeFromStack) override {
        if (const auto id = std::exchange(_id, {}))
            Game::ServerEventSystem().Request(ServerCmd::ReadNotification, protocol::Int64(*id));
        PopupInfoWindow::Close(removeFromStack);
    }

private:
    Weak<RewardBox> _rewardBox;
    std::optional<int> _id;
};

const Components<ExchangePopUpWindow, NotEnoughBoosters, CompensationPopup> registeredCompensation;

}  // namespace
}  // namespace client
