#pragma once

#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "ui/widgets/ContentTransitions.h"
#include "ui/widgets/TovikUIToggle.h"

namespace client {

struct ColorStyle;
class NotificationIcon;
class TovikUIText;

enum class SelectedBgStyle { Regular, Vip };

// A tab of a TabsMenu, with a badge on its label.
class MenuTabButton : public ToggleGroupItem {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void OnToggleChange(bool selected) override;

    client::NotificationIcon& NotificationIcon();  // Also before it wakes.
    CanvasGroup* WindowBg() const { return _windowBg.Get(); }
    client::SelectedBgStyle SelectedBgStyle() const { return _selectedBgStyle; }

    Weak<RectTransform> bgRect;  // What the highlight covers.
    Weak<TovikUIText> label;

private:
    friend class TabsMenu;
    int _index = 0;
    Weak<CanvasGroup> _windowBg;
    client::SelectedBgStyle _selectedBgStyle = client::SelectedBgStyle::Regular;
    Event<int> _onTabSelected;
    bool _manualNotificationUpdate = false;
    Weak<client::NotificationIcon> _icon;
};

// Tabs over pages: a highlight slides under the chosen tab while its page slides in. It begins on the first. Unless the
// template names them, the tabs are all those beside the highlight, and the pages the children of the moved panel.
class TabsMenu : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override { Wire(); }
    void LateUpdate() override;

    void SelectMenu(int index, bool instant = false, bool forced = false);  // Forced: also if it is chosen already.
    bool MoveToMenu(int index);  // Only the highlight, and nobody hears it. false: it is there already.
    void OnSelectTab(int index);
    int CurrentIndex() const { return _currentIndex; }

    void ResizeItems(float sizeX);  // By itself where the template names a `_viewPort`.
    void SetScrollContentPositionOffset(float offset) { _scrollTransitionController->PositionOffset = offset; }

    std::vector<Weak<MenuTabButton>> Buttons;
    std::vector<Weak<RectTransform>> Contents;
    Event<Object&> OnContentSelected;
    Event<int> OnSelectContentTab;
    Event<Object*> OnTabMoveComplete;

private:
    MenuTabButton& Tab(int index) const { return *Buttons.at(static_cast<size_t>(index)); }
    void Wire();
    Rect HighlightPlace() const;
    void PlaceHighlight(const Rect& place);
    void MoveHighlight(bool instant);
    void FadeBackgrounds();
    void SettleBackgrounds();

    Weak<ContentTransitionBase> _scrollTransitionController;
    Weak<Image> _movingSelectedBg;
    const ColorStyle* _movingSelectedBgStyle = nullptr;
    Weak<RectTransform> _viewPort, _currentContent;
    float _tweenDuration = 1;
    int _currentIndex = 0;
    size_t _currentBgSiblingIndex = 0;
    bool _isWired = false, _instantMove = false, _movingToMenu = false;
    TweenId _slide, _fade;
};

}  // namespace client
