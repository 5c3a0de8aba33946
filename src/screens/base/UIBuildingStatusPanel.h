#pragma once

#include "platform/time/Tween.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Slider.h"
#include "ui/text/TovikUIText.h"

namespace client {

class Building;

// The sign over a building: its name and level, and one of three things. An arrow while something can be built there
// and nothing is being built anywhere; time, bar and the price of finishing while that goes on; and then a check mark,
// until the player has looked.
class UIBuildingStatusPanel : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;

    void Setup(vec3 position, int buildingId);  // Again after every change to any building.
    void BuildingWindowOpen(int buildingId);
    void BuildingWindowClose();
    float Height() const { return _canvasGroup->Transform().Size().y * _canvasGroup->Alpha(); }  // Less as it fades.

private:
    Building* GetBuilding() const;
    void UpdateState();
    void SetupBuilding(Building& building);
    void ShowMark(Object& mark, bool shown);
    void Fade(float alpha);
    void OnClick();

    Weak<CanvasGroup> _canvasGroup;
    Weak<TovikUIText> _nameLabel, _levelLabel, _timeLabel, _priceLabel;
    Weak<Slider> _progressSlider;
    Weak<Object> _level, _construction, _checkMark;
    Weak<Graphic> _buildIcon;
    Color _affordableColor, _unaffordableColor;
    float _fadeTime = 1;

    int _buildingId = -1, _shownInWindow = -1;
    TweenId _fade;
};

}  // namespace client
