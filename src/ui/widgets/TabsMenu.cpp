#include "ui/widgets/TabsMenu.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/Styles.h"
#include "platform/scene/Search.h"
#include "platform/time/Changes.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/NotificationIcon.h"

namespace client {

namespace {
const Components<MenuTabButton, TabsMenu> registeredTabsMenu;

constexpr vec2 BADGE_POSITION{11, 9};
constexpr float NO_DIFFERENCE = .01f;
}  // namespace

void MenuTabButton::Describe(Description& d) {
    ToggleGroupItem::Describe(d);
    d("bgRect", bgRect)("label", label).Optional("_windowBg", _windowBg)("_selectedBgStyle", _selectedBgStyle);
    d.FIELDS(_onTabSelected, _manualNotificationUpdate);
}

void MenuTabButton::Awake() {
    ToggleGroupItem::Awake();
    NotificationIcon();
}

NotificationIcon& MenuTabButton::NotificationIcon() {
    if (!_icon) {
        _icon = Game::AssetsManager().AddObject<client::NotificationIcon>(PrefabNames::NotificationIcon,
                                                                          label->GetObject());
        _icon->Transform().SetAnchoredPosition(BADGE_POSITION);
        _icon->ManualUpdate = _manualNotificationUpdate;
    }
    return *_icon;
}

void MenuTabButton::OnToggleChange(bool selected) {
    if (selected) _onTabSelected.Raise(_index);
}

void TabsMenu::Describe(Description& d) {
    d.FIELDS(_scrollTransitionController, _movingSelectedBg, _movingSelectedBgStyle, _tweenDuration);
    d("Buttons", Buttons)("Contents", Contents).Optional("_viewPort", _viewPort);
    d.FIELDS(OnSelectContentTab);
}

// A window may choose its tab before it is first shown, and waking must not undo that.
void TabsMenu::Wire() {
    if (std::exchange(_isWired, true)) return;
    Object& bar = *_movingSelectedBg->GetObject().Parent();
    if (Buttons.empty())
        for (MenuTabButton* button : GetAllInChildren<MenuTabButton>(bar, Inactive::INCLUDED))
            Buttons.emplace_back(button);
    if (Contents.empty())
        for (const auto& page : _scrollTransitionController->Panel().Children())
            Contents.emplace_back(&page->transform);
    if (Buttons.empty()) return;

    for (int index = 0; index < std::ssize(Buttons); ++index) {
        MenuTabButton& button = Tab(index);
        button._index = index;
        if (!button.Toggle().Group()) button.Toggle().SetGroup(bar.Get<ToggleGroup>());
        button.Toggle().SetIsOn(index == 0);
        button._onTabSelected.Add(this, &TabsMenu::OnSelectTab);
    }
    _currentBgSiblingIndex = std::max<size_t>(GetObject().SiblingIndex(), 1) - 1;
    if (!Contents.empty()) _currentContent = Contents[0];
    const auto onComplete = [this] {
        OnTabMoveComplete.Raise(_currentContent ? &_currentContent->GetObject() : nullptr);
    };
    _scrollTransitionController->SetContentObjects(Contents, onComplete, _tweenDuration);
    if (_viewPort) ResizeItems(_viewPort->Size().x);
    MoveHighlight(true);
}

// Tabs and pages get other sizes with the screen and with the language.
void TabsMenu::LateUpdate() {
    if (Buttons.empty()) return;
    if (_viewPort) ResizeItems(_viewPort->Size().x);
    if (!_slide) PlaceHighlight(HighlightPlace());
}

void TabsMenu::SelectMenu(int index, bool instant, bool forced) {
    Wire();
    TovikUIToggle& toggle = Tab(index).Toggle();
    if (toggle.IsOn() && !forced) return;
    _instantMove = instant;
    toggle.IsOn() ? OnSelectTab(index) : toggle.SetIsOn(true);
}

bool TabsMenu::MoveToMenu(int index) {
    Wire();
    TovikUIToggle& toggle = Tab(index).Toggle();
    if (toggle.IsOn()) return false;
    _movingToMenu = true;
    toggle.SetIsOn(true);
    return true;
}

void TabsMenu::OnSelectTab(int index) {
    const bool instant = std::exchange(_instantMove, false), onlyHighlight = std::exchange(_movingToMenu, false);
    _currentIndex = index;
    for (const auto& button : Buttons)  // Their group does this only while they are shown.
        if (button->_index != index) button->Toggle().SetIsOn(false);
    MoveHighlight(instant);
    _currentContent = index < std::ssize(Contents) ? Contents[static_cast<size_t>(index)] : nullptr;
    if (onlyHighlight) return;
    if (_currentContent) OnContentSelected.Raise(_currentContent->GetObject());
    OnSelectContentTab.Raise(index);
    // A listener may have chosen another tab.
    if (_currentIndex == index) _scrollTransitionController->MoveToObject(_currentContent.Get(), instant);
}

// In the space of the highlight's parent, which stays true while the window is scaled.
Rect TabsMenu::HighlightPlace() const {
    const RectTransform &tab = *Tab(_currentIndex).bgRect, &space = *_movingSelectedBg->Transform().Parent();
    mat4 toSpace(1);
    const RectTransform* above = &tab;
    for (; above && above != &space; above = above->Parent()) toSpace = above->ToParent() * toSpace;
    if (!above) toSpace = glm::inverse(space.ToWorld()) * toSpace;
    const Rect own = tab.LocalRect();
    return {vec2(toSpace * glm::vec4(own.min, 0, 1)), vec2(toSpace * glm::vec4(own.max, 0, 1))};
}

void TabsMenu::PlaceHighlight(const Rect& place) {
    RectTransform& highlight = _movingSelectedBg->Transform();
    highlight.SetSize(place.Size());
    const vec3 position(place.min + place.Size() * highlight.Pivot(), 0);
    // Rounding alone must not have the screen drawn anew in every frame.
    if (glm::distance(position, highlight.LocalPosition()) > NO_DIFFERENCE) highlight.SetLocalPosition(position);
}

void TabsMenu::MoveHighlight(bool instant) {
    if (_slide) _slide->Stop();
    const int style = static_cast<int>(Tab(_currentIndex).SelectedBgStyle());
    const Color color =
        _movingSelectedBgStyle ? _movingSelectedBgStyle->GetColorByIndex(style) : _movingSelectedBg->GetColor();
    if (Tab(_currentIndex).WindowBg()) instant ? SettleBackgrounds() : FadeBackgrounds();
    if (instant) {
        PlaceHighlight(HighlightPlace());
        return _movingSelectedBg->SetColor(color);
    }
    const RectTransform& highlight = _movingSelectedBg->Transform();
    const vec2 at = vec2(highlight.LocalPosition());
    const Rect from{at + highlight.LocalRect().min, at + highlight.LocalRect().max};
    const auto slide = [this, from](float part) {
        const Rect to = HighlightPlace();
        PlaceHighlight({glm::mix(from.min, to.min, part), glm::mix(from.max, to.max, part)});
    };
    _slide = StartTween(*this, Tween().InRealTime());
    _slide->Append(Change(0.f, 1.f, _tweenDuration, slide).By(Ease::OUT_QUART));
    _slide->Join(ColorTo(*_movingSelectedBg, color, _tweenDuration));
}

// An opaque one stays beneath the new one until that is opaque too.
void TabsMenu::FadeBackgrounds() {
    CanvasGroup& chosen = *Tab(_currentIndex).WindowBg();
    chosen.GetObject().SetSiblingIndex(_currentBgSiblingIndex);
    if (_fade) _fade->Stop();
    _fade = StartTween(*this, Tween().InRealTime().OnComplete([this] { SettleBackgrounds(); }));
    _fade->Append(FadeTo(chosen, 1, _tweenDuration));
    for (const auto& button : Buttons)
        if (CanvasGroup* other = button->WindowBg(); other && other != &chosen && other->Alpha() != 1)
            _fade->Join(FadeTo(*other, 0, _tweenDuration));
}

void TabsMenu::SettleBackgrounds() {
    if (_fade) _fade->Stop();
    const CanvasGroup* chosen = Tab(_currentIndex).WindowBg();
    for (const auto& button : Buttons)
        if (CanvasGroup* background = button->WindowBg()) background->SetAlpha(background == chosen ? 1 : 0);
}

void TabsMenu::ResizeItems(float sizeX) {
    Wire();
    if (Contents.empty() || std::abs(Contents[0]->SizeDelta().x - sizeX) <= NO_DIFFERENCE) return;
    MoveHighlight(true);
    for (size_t i = 0; i < Contents.size(); ++i) {
        RectTransform& page = *Contents[i];
        page.SetSizeDelta({sizeX, page.SizeDelta().y});
        page.SetAnchoredPosition({sizeX * (page.Pivot().x + static_cast<float>(i)), page.AnchoredPosition().y});
        page.GetObject().SetSiblingIndex(i);
    }
    _scrollTransitionController->OnResizeItems();
}

}  // namespace client
