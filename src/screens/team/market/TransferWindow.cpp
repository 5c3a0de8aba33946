#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/shop/ShopManager.h"
#include "model/squad/PlayerTeam.h"
#include "model/squad/TransferManager.h"
#include "tables/Parameters.h"
#include "ui/cards/PlayerCellVariants.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/cards/lists/TeamPanel.h"
#include "ui/text/Durations.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/widgets/TabsMenu.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// The market's offers, and how long they hold.
class TransferBuyPanel : public TeamPanel {
public:
    void Describe(Description& d) override {
        TeamPanel::Describe(d);
        d.FIELDS(_timerText, _scouts);
    }

    void OnEnable() override {
        TeamPanel::OnEnable();
        Game::Routiner().AddOnTimerTick(this, &TransferBuyPanel::OnTimerTick);
        Game::ServerEventSystem().Add({ServerCmd::SellKicker, ServerCmd::GetContractedKicker, ServerCmd::KickersAged,
                                       ServerCmd::KickerLvlChangeEvent},
                                      this, &TransferBuyPanel::UpdateBest11);
    }

    void OnDisable() override {
        Game::Routiner().RemoveOnTimerTick(this);
        TeamPanel::OnDisable();
    }

    // A short list leaves room to say where offers come from.
    void LateUpdate() override {
        TeamPanel::LateUpdate();
        const float free = List().Transform().Size().y - List().Content().transform.Size().y;
        _scouts->GetObject().SetActive(ItemCount() > 0 && free >= _scouts->OffsetMax().y);
    }

    void Init(const PlayerList& players) override {
        TeamPanel::Init(players);
        OnTimerTick();
    }

    void ReInit(const PlayerList& players) override {
        TeamPanel::ReInit(players);
        OnTimerTick();
    }

private:
    void OnTimerTick() { ShowTime(*_timerText, Game::State().Transfer().TimeLeft()); }

    void UpdateBest11() {
        for (PlayerCell* cell : VisibleCells()) dynamic_cast<BuyPlayerCell&>(*cell).UpdateTopLabel();
    }

    Weak<TovikUIText> _timerText;
    Weak<RectTransform> _scouts;
};

// Buying, signing by contracts and selling. Argument: the tab.
class TransferWindow : public Window {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_buyPanel, _sellPanel, _menu, _tools, _squadCount);
    }

    void Open() override { Open({}); }

    void Open(const WindowArgs& args) override {
        Window::Open(args);
        const auto tab = args.Find<int>(0);
        _menu->SelectMenu(tab ? std::clamp(*tab, 0, 2) : 0, true, true);
        _buyPanel->Init(Game::State().Transfer().ToPlayerList());
        _sellPanel->Init(Game::State().Team().SortedByPosition());
        SetupBadge();
    }

    void ReOpen(const WindowArgs& args) override {
        Window::ReOpen(args);
        OnTransferRefresh();
        _sellPanel->ReInit(Game::State().Team().SortedByPosition());
    }

    void OnActivateWindow() override {
        if (!Game::Inited()) return;
        _menu->OnSelectContentTab.Add(this, &TransferWindow::ShowTools);
        ServerEventSystem& server = Game::ServerEventSystem();
        server.Add(ServerCmd::TransferChangeEvent, this, &TransferWindow::OnTransferRefresh);
        server.Add(ServerCmd::PurchaseTransfer, this, &TransferWindow::OnPurchasePlayer);
        server.Add(ServerCmd::SellKicker, this, &TransferWindow::OnSellPlayer);
        server.Add(ServerCmd::GetContractedKicker, this, &TransferWindow::OnContractedPlayerReceived);
        ShowSquadCount();
    }

    void Close(bool removeFromStack) override {
        Game::ServerEventSystem().Remove(this);
        Window::Close(removeFromStack);
    }

private:
    static constexpr size_t CONTRACTS_TAB = 1;

    void SetupBadge() {
        NotificationIcon& badge = _menu->Buttons.at(CONTRACTS_TAB)->NotificationIcon();
        badge.SetUpdateNotificationAction([](int& red, int& green, std::string& text) {
            const BadgeCounts counts = Game::State().ShopManager().UpdateAvailableContractedPlayersCount();
            std::tie(red, green, text) = std::tie(counts.completedCount, counts.newCount, counts.str);
        });
        badge.SetEvents({InGameEvent::ContractsCountChange});
        badge.UpdateValues();
    }

    void ShowTools(int tab) {
        for (int index = 0; const auto& tools : _tools) tools->SetActive(index++ == tab);
    }

    void ShowSquadCount() {
        _squadCount->Format(Game::State().Team().PlayersCount(),
                            Game::Parameters().PlayersGenerationParams.Options.PlayersTransferLimit);
    }

    void OnTransferRefresh() { _buyPanel->ReInit(Game::State().Transfer().ToPlayerList()); }

    void OnPurchasePlayer(const vamra::PurchaseKicker& purchase) {
        _buyPanel->RemovePlayerCell(purchase.id());
        _sellPanel->AddPlayerCell(purchase.kicker().id());
        ShowSquadCount();
        PlayerUtils::ShowArrival(purchase.kicker().id());
    }

    void OnSellPlayer(const vamra::SellKickerResponse& sale) {
        _sellPanel->RemovePlayerCell(sale.kicker_id());
        ShowSquadCount();
    }

    void OnContractedPlayerReceived(const vamra::ContractedKicker& answer) {
        _sellPanel->AddPlayerCell(answer.kicker().id());
        ShowSquadCount();
        if (const PlayerPtr player = Game::State().Team().GetPlayer(answer.kicker().id()))
            Game::WindowsManager().OpenWindow(PrefabNames::FootballerAnimationWindow, player);
    }

    Weak<TeamPanel> _buyPanel, _sellPanel;
    Weak<TabsMenu> _menu;
    std::vector<Weak<Object>> _tools;  // Beside the tabs; one for each.
    Weak<TovikUIText> _squadCount;
};

const Components<TransferBuyPanel, TransferWindow> registeredTransferWindow;

}  // namespace
}  // namespace client
