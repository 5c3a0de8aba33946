#pragma once

#include "model/squad/Player.h"
#include "platform/time/Tween.h"
#include "platform/ui/Image.h"

namespace client {

class TextHintCreator;
class TovikUIButton;
class TovikUIText;
class UIColorStyle;

// One skill as a bar. Points that are placed on it stay here, and reach the footballer only by ApplyPoints.
class PlayerSkillItem : public Component {
public:
    void Describe(Description& d) override;

    void Init(engine::Skill skill, PlayerPtr player);
    void SetAddSkillEnabled(bool enabled);  // Shows the plus.
    void SetButtonEnabled(bool enabled);
    void ResetPoints();
    void ApplyPoints();
    void UpdateNewSkill();  // As the server has saved it.
    void Refresh();         // He has changed; the placed points stay.
    bool IsFull() const;    // With the points placed on it.

    Event<> OnPointPlaced;

private:
    void OnPlusClick();
    void UpdateSkillAnimation();
    void ShowValue(bool isPending);
    void Bounce(float scale);
    float Part(int value) const;
    std::string GetHintText() const;

    Weak<TovikUIText> _nameText, _skillValueText;
    Weak<UIColorStyle> _skillValueTextStyle;
    Weak<Image> _icon, _penaltyBar, _skillBar, _pointsBar, _bonusBar;
    Weak<TovikUIButton> _buttonAdd;
    Weak<TextHintCreator> _hintCreator;
    float _upScaleFactor = 1.4f, _textChangeDuration = .7f;

    engine::Skill _skillType{};
    PlayerPtr _player;
    int _baseSkill = 0, _extraSkill = 0, _currentSkill = 0, _placedPoints = 0;
    TweenId _sequence, _bounce;
};

}  // namespace client
