#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/CurrentRows.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/TutorialController.h"
#include "model/quests/QuestsManager.h"
#include "model/shop/PromoManager.h"
#include "model/squad/PlayerTeam.h"
#include "platform/input/Input.h"
#include "platform/scene/Search.h"
#include "platform/time/Changes.h"
#include "platform/ui/Slider.h"
#include "screens/main/MainMenu.h"
#include "ui/SharedFlows.h"
#include "ui/cards/ShirtItem.h"
#include "ui/styles/StateStyles.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

namespace client {
namespace {

// What the club has of one resource. It counts to a new amount, and swells meanwhile.
class MainHUDResource : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_resource, _text, _icon, _duration, _easeType); }

    void UpdateValue(bool instantly) {
        const int64_t target = Game::State().GetResourceCount(_resource);
        instantly = instantly || !IsEnabled();
        if (!instantly && target == _target) return;
        _target = target;
        if (_tweenProgres) _tweenProgres->Stop();
        if (instantly) {
            _icon->SetLocalScale(vec3(1));
            _text->Transform().SetLocalScale(vec3(1));
            return Show(static_cast<double>(target));
        }
        const auto show = [this](double value) { Show(value); };
        _tweenProgres = StartTween(*this, Tween());
        _tweenProgres->Append(Change(_currentValue, static_cast<double>(target), _duration, show).By(_easeType));
        for (RectTransform* part : {_icon.Get(), &_text->Transform()})
            _tweenProgres->Insert(0, ScaleTo(*part, vec3(part == _icon.Get() ? 1.3f : 1.12f), .25).By(Ease::OUT_BACK))
                .Insert(_duration, ScaleTo(*part, vec3(1), .2));
    }

private:
    void Show(double value) {
        _currentValue = value;
        _text->SetText(ToStringNumber(static_cast<int64_t>(value)));
    }

    vamra::ResourceType _resource = vamra::MONEY;
    Weak<TovikUIText> _text;
    Weak<RectTransform> _icon;
    float _duration = 1.5f;
    Ease _easeType = Ease::LINEAR;
    double _currentValue = 0;
    int64_t _target = 0;
    TweenId _tweenProgres;
};

// The bar over the main screen and its banners. Level and counters stand still while rewards or a popup are shown, so
// that the player sees them count afterwards.
class MainHUD : public Component, public IMainHud {
public:
    void Describe(Description& d) override {
        d.FIELDS(_mainMenu, _menuIcon, _backIcon, _shirt, _teamNameText, _managerLevelText, _managerExpBar, _best11Text,
                 _moneyRes, _expRes, _proPointsRes, _boostersRes, _medKitRes, _objectsUnderMenu, _shopBtnStyle,
                 _shopStyles, _shopNotification, _menuNotification, &MainHUD::OnMainMenuClick, &MainHUD::CloseMainMenu,
                 &MainHUD::OnTeamInfoClick, &MainHUD::OnResourceClick, &MainHUD::OnShopClick);
    }

    void Awake() override {
        Tutor().OnTutorialComplete.Add(this, &MainHUD::OnTutorialComplete);
        _mainMenu->OnChoice.Add(this, &MainHUD::OnMainMenuClick);
        if (!Game::Inited()) return;
        _shopNotification->SetUpdateNotificationAction(SetShopButtonNotification);
        _menuNotification->SetUpdateNotificationAction(
            [this](int& red, int& green, std::string& text) { SetMenuNotification(red, green, text); });
    }

    void OnEnable() override {
        if (!Game::Inited()) return;
        UpdateTop();
        UpdateResources(true);
        UpdateLevel(true);
        using enum InGameEvent;
        _shopNotification->SetEvents({QuestsUpdate, PromoFinished, NewOrCompletedQuestsCountUpdate});
        _shopNotification->SetServerEvents(
            {ServerCmd::PromoChangeEvent, ServerCmd::CollectManagerPack, ServerCmd::RewardQuest});
        UpdateShopButtonNotification();
        Game::WindowsManager().HasOpenedWindow(false) ? UpdateMenuButton(_leadsBack) : FadeInItems();

        EventManager::AddEventListener({XpCountChange, MoneyCountChange, BoostCountChange, ManagerXpCountChange,
                                        UnionPointsCountChange, MedKitChange},
                                       this, &MainHUD::UpdateDataNextFrame);
        EventManager::AddEventListener({TopProChange, MainScreenShown, VisibleKitsChanged}, this, &MainHUD::UpdateTop);
        Game::ServerEventSystem().Add(
            {ServerCmd::GenerateTeam, ServerCmd::PurchaseNickname, ServerCmd::UpdateCommonInfo, ServerCmd::KickersAged},
            this, &MainHUD::UpdateTop);
    }

    void OnDisable() override {
        EventManager::RemoveEventListeners(this);
        Game::ServerEventSystem().Remove(this);
        _waitingForPopupClose = false;
        for (const auto& badge : {_shopNotification, _menuNotification})
            if (badge) badge->ClearListeners();
    }

    void Update() override {
        if (_mainMenu->Opened() && GetWorld().Shared<Input>().WentDown(Key::ESCAPE)) CloseMainMenu();
    }

    void FadeInItems() override {
        if (_mainMenu->Opened() || !Game::Inited()) return;
        ShowObjectsUnderMenu(true);
        for (IMainBanner* banner : Banners()) banner->UpdateBanner();
        UpdateMenuButton(false);
    }
    void FadeOutItems() override {
        HideBanners(false);
        _mainMenu->SetOpened(false);
    }
    void HideItemsNow() override {
        HideBanners(true);
        _mainMenu->HideInstantly();
    }
    void CloseMainMenu() override {
        if (_mainMenu->Opened()) SetMainMenuOpened(false);
    }

    void EnableMedkits(bool enable) override {
        _medKitRes->GetObject().SetActive(enable);
        if (enable) _medKitRes->UpdateValue(true);
    }
    void ShopOpen() override { _shopBtnStyle->UpdateStyle(_shopStyles.at(1)); }
    void ShopClose() override { _shopBtnStyle->UpdateStyle(_shopStyles.at(0)); }
    void UpdateShopButtonNotification() override { _shopNotification->UpdateValues(); }

private:
    static void SetShopButtonNotification(int& red, int& green, std::string& text) {
        if (Game::State().Quests().DailyPackReady()) {
            red = 1;
            text = NotificationIcon::EXCLAMATION_MARK;
            return;
        }
        std::set<int> offers;
        for (const auto& promo : Game::State().PromoManager().StarterPackPromos()) offers.insert(promo->PromoPackID());
        Game::Settings().ClearFinishedPromos(offers);
        for (const int offer : offers) green += !Game::Settings().ShownPromoPacks().contains(offer);
    }

    void SetMenuNotification(int& red, int& green, std::string& text) const {
        if (!_leadsBack) MainMenu::SetReferralsNotification(red, green, text);
    }

    void UpdateTop() {
        const PlayerTeam& team = Game::State().Team();
        const bool isFounded = team.PlayersCount() > 0;  // Until then its name is the server's invention.
        _teamNameText->SetText(isFounded ? Literal(Game::DetailedProfile()->display_name()) : "");
        _best11Text->SetText(isFounded ? ToText(team.Skill()) : "-");
        _shirt->UpdateShirt(team.GetTshirt());
    }

    void UpdateDataNextFrame() {
        if (!std::exchange(_waitingForPopupClose, true)) StartTask(UpdateData());
    }

    Task UpdateData() {
        co_await NextFrame();
        co_await Until([] { return !Game::WindowsQueue().CurrentWindow && !Game::WindowsManager().GetCurrentPopup(); });
        _waitingForPopupClose = false;
        UpdateLevel(false);
        UpdateResources(false);
    }

    void UpdateLevel(bool instantly) {
        const vamra::ClubInfo& club = Game::ClubInfo();
        const tables::ManagerProgressLevel* row = GetCurrentManagerLevelParm();
        const bool rises = row && row->Experience > 0 && row->Experience != tables::ManagerProgress::NEVER;
        const float part = rises ? static_cast<float>(club.manager_xp()) / static_cast<float>(row->Experience) : 0;
        const float from = instantly ? part : part < _managerExpBar->Value() ? 0 : _managerExpBar->Value();
        _managerLevelText->SetText(ToText(club.manager_level()));
        _managerExpBar->SetValue(from);
        if (_filling) _filling->Stop();
        if (from != part)
            _filling = StartTween(*this, Change(from, part, 1, [this](float now) { _managerExpBar->SetValue(now); }));
    }

    void UpdateResources(bool instantly) {
        for (const auto& counter : {_moneyRes, _expRes, _proPointsRes, _boostersRes, _medKitRes})
            counter->UpdateValue(instantly);
    }

    std::vector<IMainBanner*> Banners() const { return GetAllInChildren<IMainBanner>(GetObject(), Inactive::INCLUDED); }

    void HideBanners(bool instantly) {
        for (IMainBanner* banner : Banners()) banner->Hide(instantly, true);
        ShowObjectsUnderMenu(false);
        UpdateMenuButton(true);
    }

    void ShowObjectsUnderMenu(bool shown) {
        for (const auto& object : _objectsUnderMenu) object->SetActive(shown);
    }

    void UpdateMenuButton(bool back) {
        _leadsBack = back;
        _menuIcon->SetActive(!back);
        _backIcon->SetActive(back);
        MainMenu::FollowReferrals(*_menuNotification, !back && IsEnabled());
        if (back) _menuNotification->ResetValues();
    }

    void SetMainMenuOpened(bool open) {
        _mainMenu->SetOpened(open);
        open ? HideBanners(true) : FadeInItems();
        if (const auto bar = Game::WindowsManager().BottomMenu)
            open ? bar->HideWithAnimation() : bar->ShowWithAnimation();
    }

    void OnMainMenuClick() {
        WindowsManager& windows = Game::WindowsManager();
        windows.HasOpenedWindow(false) ? windows.Back() : SetMainMenuOpened(!_mainMenu->Opened());
    }

    void OnTutorialComplete() {
        if (!Game::WindowsManager().HasOpenedWindow(false)) FadeInItems();
    }

    void OnTeamInfoClick() {
        CloseMainMenu();
        ShowManagerProfile(false);
    }

    void OnResourceClick(vamra::ResourceType type) {
        CloseMainMenu();
        type == vamra::BOOSTERS ? ShowShopWindow(ShopTabType::Boosters) : ShowShopWindow(type);
    }

    void OnShopClick() {
        CloseMainMenu();
        if (!Game::WindowsManager().GetActiveWindow(PrefabNames::Shop))
            Game::WindowsManager().OpenWindow(PrefabNames::Shop);
    }

    Weak<MainMenu> _mainMenu;
    Weak<Object> _menuIcon, _backIcon;
    Weak<ShirtItem> _shirt;
    Weak<TovikUIText> _teamNameText, _managerLevelText, _best11Text;
    Weak<Slider> _managerExpBar;
    Weak<MainHUDResource> _moneyRes, _expRes, _proPointsRes, _boostersRes, _medKitRes;
    std::vector<Weak<Object>> _objectsUnderMenu;
    Weak<UIButtonStyle> _shopBtnStyle;
    std::vector<const ButtonStyle*> _shopStyles;  // While the shop is closed, and open.
    Weak<NotificationIcon> _shopNotification, _menuNotification;
    bool _waitingForPopupClose = false, _leadsBack = false;
    TweenId _filling;
};
const Components<MainHUDResource, MainHUD> registeredHud;

}  // namespace
}  // namespace client
