#pragma once

#include "platform/time/Tween.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Graphic.h"

namespace tables {
struct TournamentEventParam;
}

namespace client {

class Cup3DRender;
class TovikUIText;
class UIColorStyle;

// A competition in the match centre's row: its picture and trophy, two lines about where the user stands, and a pill
// that says what comes next. The centre has it shown anew every second.
class CompetitionCard : public Component {
public:
    void Describe(Description& d) override;
    virtual void UpdateUI() = 0;

protected:
    enum class BadgeColor { RedBadge, GreenBadge, GrayBadge, OrangeStyle, GoldBadge };

    virtual void OnClick() = 0;
    void SetLocked(bool locked);
    void ShowRequirement(int managerLevel);
    TovikUIText& UpdateStateLabel(const char* alias, BadgeColor color);

    Weak<TovikUIText> _nameLbl, _subtitleLbl, _detailLbl;
    Weak<Cup3DRender> _cupRender;
    Weak<Object> _cupGlow;

private:
    Weak<TovikUIText> _stateLbl;
    Weak<UIColorStyle> _badgeStyle, _stateLblStyle;
    Weak<Graphic> _art;
    Weak<Object> _lock;
};

// One event of a PvP tournament, announced or running.
class PvPTourCard : public CompetitionCard {
public:
    void Describe(Description& d) override;

    void Init(const tables::TournamentEventParam& event) { _eventParam = &event; }
    void UpdateUI() override;
    void Open();   // It grows into the row,
    void Close();  // or shrinks out of it and is destroyed.

private:
    void OnClick() override;
    void ShowUnfolded(float part);
    float Opacity() const;  // An event that is only announced is pale.

    Weak<Object> _happyBadge;
    Weak<UIColorStyle> _cupGlowStyle;
    Weak<CanvasGroup> _bgCanvasGroup;
    float _width = 0, _bgCanvasGroupAlphaInPreview = .5f;
    const tables::TournamentEventParam* _eventParam = nullptr;
    TweenId _unfolding;
};

}  // namespace client
