#include "screens/team/profile/PlayerSkillItem.h"

#include "app/Game.h"
#include "app/text/Localization.h"
#include "platform/time/Changes.h"
#include "tables/Parameters.h"
#include "ui/hints/TextHint.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"

namespace client {

static const Registered<PlayerSkillItem> registeredSkillItem("PlayerSkillItem");

void PlayerSkillItem::Describe(Description& d) {
    d.FIELDS(_nameText, _skillValueText, _skillValueTextStyle, _icon, _penaltyBar, _skillBar, _pointsBar, _bonusBar,
             _buttonAdd, _hintCreator, _upScaleFactor, _textChangeDuration, &PlayerSkillItem::OnPlusClick);
}

void PlayerSkillItem::Init(engine::Skill skill, PlayerPtr player) {
    _skillType = skill;
    _player = std::move(player);
    _nameText->SetAlias(base::ToText(skill));
    _icon->SetSprite(Sprite::Find("skills/" + base::ToText(skill)));
    SetAddSkillEnabled(false);
    ResetPoints();
}

void PlayerSkillItem::SetAddSkillEnabled(bool enabled) {
    _buttonAdd->GetObject().SetActive(enabled);
    SetButtonEnabled(enabled);
}

void PlayerSkillItem::SetButtonEnabled(bool enabled) { _buttonAdd->SetButtonEnabled(enabled); }

bool PlayerSkillItem::IsFull() const { return _baseSkill - _extraSkill >= Game::Parameters().PlayersProgress.MaxSkill; }

float PlayerSkillItem::Part(int value) const {
    const int most = _extraSkill + Game::Parameters().PlayersProgress.MaxSkill;
    return std::clamp(static_cast<float>(value) / static_cast<float>(std::max(most, 1)), 0.f, 1.f);
}

void PlayerSkillItem::ResetPoints() {
    _placedPoints = 0;
    Refresh();
    SetButtonEnabled(true);
}

void PlayerSkillItem::Refresh() {
    if (_sequence) _sequence->Complete();
    _currentSkill = _player->GetSkill(_skillType);
    _baseSkill = _player->GetBaseSkill(_skillType);
    _extraSkill = _player->GetExtraSkill(_skillType);
    _penaltyBar->SetFillAmount(Part(_baseSkill - _currentSkill));
    _skillBar->SetFillAmount(Part(_baseSkill - _extraSkill));
    _hintCreator->Data.Text = GetHintText();
    _currentSkill += _placedPoints;
    _baseSkill += _placedPoints;
    _pointsBar->SetFillAmount(_placedPoints > 0 ? Part(_baseSkill - _extraSkill) : 0);
    ShowValue(_placedPoints > 0);
}

void PlayerSkillItem::ShowValue(bool isPending) {
    _bonusBar->SetFillAmount(_extraSkill > 0 ? Part(_baseSkill) : 0);
    _skillValueText->SetText(ToText(_currentSkill));
    _skillValueTextStyle->SetCurStyleName(isPending ? "Good" : "Usual");
}

void PlayerSkillItem::OnPlusClick() {
    ++_placedPoints;
    Refresh();
    Bounce(_upScaleFactor);
    OnPointPlaced.Raise();
}

void PlayerSkillItem::ApplyPoints() {
    _player->SetSkill(_skillType, _currentSkill);
    SetButtonEnabled(false);
}

void PlayerSkillItem::UpdateNewSkill() {
    SetAddSkillEnabled(false);
    UpdateSkillAnimation();
}

void PlayerSkillItem::UpdateSkillAnimation() {
    const float before = _skillBar->FillAmount();
    ResetPoints();
    const float after = _skillBar->FillAmount();
    if (after == before) return;
    _pointsBar->SetFillAmount(after);
    _skillBar->SetFillAmount(before);
    _skillValueTextStyle->SetCurStyleName("Good");
    Bounce(_upScaleFactor);
    _sequence = StartTween(*this, Change(before, after, _textChangeDuration, [this](float part) {
                                      _skillBar->SetFillAmount(part);
                                  }).OnComplete([this] {
        _pointsBar->SetFillAmount(0);
        ShowValue(false);
    }));
}

void PlayerSkillItem::Bounce(float scale) {
    if (_bounce) _bounce->Stop();
    _skillValueText->Transform().SetLocalScale(vec3(scale));
    _bounce = StartTween(*this, ScaleTo(_skillValueText->Transform(), vec3(1), .3));
}

std::string PlayerSkillItem::GetHintText() const {
    return Localization::Get("hint_" + base::ToText(_skillType)).String +
           Format(Localization::Get("hint_skill_format").String, _baseSkill - _extraSkill, _baseSkill - _currentSkill,
                  _extraSkill, _currentSkill);
}

}  // namespace client
