#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "screens/shop/quests/QuestsWindowPanelBase.h"
#include "ui/rewards/RewardQueue.h"
#include "ui/widgets/TabsMenu.h"
#include "ui/windows/Window.h"

namespace client {
namespace {

// Daily quests, achievements and the calendar of daily rewards. Argument: the index of the tab.
class QuestsWindow : public Window {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d("_menu", _menu)("_panels", _panels)("nextDay", _nextDay);
    }

    // What was earned is shown also when the answer finds the window closed.
    void Awake() override {
        _menu->OnSelectContentTab.Add(this, &QuestsWindow::OnTabSelected);
        Game::ServerEventSystem().Add(ServerCmd::GetFreeShopPack, this, &QuestsWindow::OnGetShopPack);
    }

    void Open() override { Open(WindowArgs::Of(0)); }
    void Open(const WindowArgs& args) override {
        Window::Open(args);
        OpenQuestsWindow(args.Get<int>(0), true);
    }
    void ReOpen(const WindowArgs& args) override {
        Window::ReOpen(args);
        OpenQuestsWindow(args.Get<int>(0), false);
    }
    std::optional<WindowArgs> GetOpenParams() override { return WindowArgs::Of(_menu->CurrentIndex()); }

private:
    void OpenQuestsWindow(int menuIndex, bool resetScroll) {
        _currentPanel = nullptr;
        for (const auto& panel : _panels) panel->Init(resetScroll);
        _menu->SelectMenu(menuIndex, true, true);
    }

    void OnTabSelected(int index) {
        if (_currentPanel) _currentPanel->OnClosePanel();
        _currentPanel = _panels.at(static_cast<size_t>(index));
        _nextDay->SetActive(index == 0);  // Only the daily quests are replaced.
        if (Game::Inited()) _currentPanel->OnOpenPanel();
    }

    void OnGetShopPack(const vamra::ShopPack& pack) { ShowShopPackRewardsQueue(pack, false); }

    Weak<TabsMenu> _menu;
    Weak<Object> _nextDay;
    std::vector<Weak<QuestsWindowPanelBase>> _panels;
    Weak<QuestsWindowPanelBase> _currentPanel;
};
const Registered<QuestsWindow> registeredQuestsWindow("QuestsWindow");

}  // namespace

void QuestsWindowPanelBase::Describe(Description& d) { d.FIELDS(_menuButton); }

void QuestsWindowPanelBase::OnDisable() {
    _isOpened = false;
    Game::ServerEventSystem().Remove(this);
    Game::Routiner().RemoveOnTimerTick(this);
    EventManager::RemoveEventListeners(this);
}

}  // namespace client
