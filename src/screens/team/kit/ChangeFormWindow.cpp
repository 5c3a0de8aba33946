#include "app/EventManager.h"
#include "app/Game.h"
#include "model/GameState.h"
#include "model/KitManager.h"
#include "model/Tutorial.h"
#include "model/squad/PlayerTeam.h"
#include "platform/ui/Toggle.h"
#include "screens/team/kit/ChangeFormItems.h"
#include "tables/Parameters.h"
#include "ui/figures/PlayerRenderer.h"
#include "ui/hints/Tooltips.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/Controls.h"
#include "ui/widgets/DynamicScrollView.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// Asks whether to keep a kit that was not saved. Argument: the vamra::Tshirt.
class ChangeFormConfirmWindow : public PopupDialogWindow {
public:
    void Describe(Description& d) override {
        PopupDialogWindow::Describe(d);
        d.FIELDS(_shirt);
    }

    using PopupDialogWindow::Open;
    void Open(const WindowArgs& args) override {
        PopupDialogWindow::Open(args);
        _choice = args.Get<vamra::Tshirt>(0);
        _shirt->UpdateShirt(_choice);
    }

    void RightButtonClick() override {
        Game::State().Team().UpdateTshirt(_choice);
        PopupDialogWindow::RightButtonClick();
    }

private:
    Weak<BaseShirtItem> _shirt;
    vamra::Tshirt _choice;
};

// The kit editor: a style and its colours, worn by a footballer while they are chosen.
class ChangeFormWindow : public Window, public IDynamicScrollViewDataSource {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_menuItems, _menuColors, _menuShirt, _panelTitle, _stylesPanel, _colorsPanel, _dynamicScroll, _swatch,
                 _swatchCount, _button, _closeButton, _playerHolder, _pickFormSound, &ChangeFormWindow::OnButtonClick);
    }

    void Awake() override {
        for (int index = 0; index < _swatchCount; ++index) {
            Object& swatch = _swatch->GetObject().CloneInto(*_swatch->GetObject().Parent());
            swatch.SetActive(true);
            _colorItems.emplace_back(swatch.Get<ColorItem>())->SetColorIndex(index);
        }
        for (int index = 0; const auto& item : _menuItems)
            item->OnValueChanged.Do(this, [this, type = static_cast<ChangeFormMenuType>(index++)](bool isOn) {
                if (isOn) OnSelectMenu(type);
            });
    }

    void Open(const WindowArgs&) override { Open(); }

    void Open() override {
        _tshirt = _choice = Game::State().Team().GetTshirt();
        Window::Open();
        if (!_renderer) _renderer = &PlayerRenderer::CreateIn(*_playerHolder);
        _kits = Game::State().KitManager().VisibleKits();
        EventManager::AddEventListener(InGameEvent::FormStyleSelected, this, &ChangeFormWindow::OnStyleSelect);
        EventManager::AddEventListener(InGameEvent::ColorSelected, this, &ChangeFormWindow::OnColorSelect);
        _stylesPanel->SetActive(true);
        _dynamicScroll->Init(*this, false);
        _menuItems.at(0)->SetIsOn(true);
        OnSelectMenu(ChangeFormMenuType::FormStyle);
        _dynamicScroll->ScrollTo(0);
    }

    void ReOpen(const WindowArgs&) override { Open(); }

    void Close(bool removeFromStack) override {
        EventManager::RemoveEventListeners(this);
        Window::Close(removeFromStack);
    }

    void OnDisable() override {
        if (_dynamicScroll) _dynamicScroll->Clear();
    }

    void OnBackReaction() override {
        OnBack.Raise();
        OnCloseClick();
    }

    int ItemCount() const override { return static_cast<int>(_kits.size()); }

    Component& GetItem() override {
        return *Weak(Game::GOPool->PopOrCreate<ShirtItemToggle>(PrefabNames::TshirtBox, _dynamicScroll->Content()));
    }

    void ReturnItem(Component& view) override {
        if (Game::GOPool) Game::GOPool->Push(static_cast<ShirtItemToggle&>(view));
    }

    void UpdateItem(int index, Component& view) override {
        static_cast<ShirtItemToggle&>(view).Show(*_kits[static_cast<size_t>(index)], _choice);
    }

private:
    std::array<int, 3> Colors() const {
        return {_choice.primary_color(), _choice.secondary_color(), _choice.ternary_color()};
    }

    bool FormChanged() const { return !protocol::Equal(_choice, _tshirt); }

    void OnSelectMenu(ChangeFormMenuType type) {
        _selectedMenu = type;
        const bool isStyle = type == ChangeFormMenuType::FormStyle;
        _stylesPanel->SetActive(isStyle);
        _colorsPanel->SetActive(!isStyle);
        _panelTitle->SetAlias(isStyle ? "select_style" : "select_colors");
        ShowChoice();
    }

    void OnStyleSelect(const CallEventArgs& args) {
        _choice.set_type(args.Get<int>());
        PlaySound(_pickFormSound, &GetObject());
        ShowChoice();
    }

    void OnColorSelect(const CallEventArgs& args) {
        using enum ChangeFormMenuType;
        const int index = args.Get<int>();
        if (_selectedMenu == PrimaryColor) _choice.set_primary_color(index);
        if (_selectedMenu == SecondaryColor) _choice.set_secondary_color(index);
        if (_selectedMenu == TernaryColor) _choice.set_ternary_color(index);
        PlaySound(_pickFormSound, &GetObject());
        ShowChoice();
    }

    void ShowChoice() {
        _renderer->UpdateTshirt(_choice);
        _menuShirt->UpdateShirt(_choice);
        for (size_t layer = 0; layer < _menuColors.size(); ++layer) _menuColors[layer]->UpdateStyle(Colors().at(layer));
        _menuItems.back()->GetObject().SetActive(KitManager::HasTernaryColor(_choice.type()));
        if (_selectedMenu == ChangeFormMenuType::FormStyle)
            _dynamicScroll->UpdateData();
        else
            for (const auto& swatch : _colorItems)
                swatch->SetSelected(swatch->ColorIndex() == Colors().at(static_cast<size_t>(_selectedMenu) - 1));
        ShowButton();
    }

    void ShowButton() {
        const bool isLesson = IsInTutorial();
        const bool isLocked = !isLesson && Game::Parameters().PlayerKitsParams.IsExtraKit(_choice.type()) &&
                              !std::ranges::count(Game::DetailedProfile()->extra_tshirts(), _choice.type());
        _closeButton->SetActive(!isLesson);
        _button->Label()->SetAlias(isLesson ? "save_and_continue" : isLocked ? "unlock" : "save");
        _button->SetButtonType(isLocked ? WindowButtonType::Yellow : WindowButtonType::Green);
        _button->SetButtonEnabled(isLesson || FormChanged());
    }

    void OnButtonClick() {
        Game::State().Team().UpdateTshirt(_choice);
        _tshirt = Game::State().Team().GetTshirt();
        _button->SetButtonEnabled(false);
        PlaySound(ResourceNames::CompleteSound, &GetObject());
        if (!IsInTutorial()) ShowTooltip("kit_saved");
    }

    void OnCloseClick() {
        if (!FormChanged()) return Close(true);
        const auto question =
            Game::WindowsManager().OpenWindow<PopupDialogWindow>(PrefabNames::ChangeFormConfirmWindow, _choice);
        if (!question) return;
        question->OnLeftClick.Do(this, [this](PopupDialogWindow&) { Close(true); });
        question->OnRightClick.Do(this, [this](PopupInfoWindow&) { Close(true); });
    }

    std::vector<Weak<Toggle>> _menuItems;  // By ChangeFormMenuType.
    std::vector<Weak<UIColorStyle>> _menuColors;
    Weak<BaseShirtItem> _menuShirt;
    Weak<TovikUIText> _panelTitle;
    Weak<Object> _stylesPanel, _colorsPanel, _closeButton, _playerHolder;
    Weak<DynamicScrollView> _dynamicScroll;
    Weak<ColorItem> _swatch;  // Switched off, to be cloned.
    int _swatchCount = 0;     // The last colours of the list are the goalkeepers'.
    Weak<WindowButton> _button;
    ResourceNames _pickFormSound = ResourceNames::Click2Sound;

    std::vector<Weak<ColorItem>> _colorItems;
    Weak<PlayerRenderer> _renderer;
    ChangeFormMenuType _selectedMenu = ChangeFormMenuType::FormStyle;
    vamra::Tshirt _tshirt, _choice;  // The first is the saved one.
    std::vector<const tables::Kit*> _kits;
};

const Components<ChangeFormWindow, ChangeFormConfirmWindow> registeredChangeFormConfirm;

}  // namespace
}  // namespace client
