#pragma once

#include "model/competitions/ChampionshipDivision.h"
#include "platform/scene/Object.h"
#include "tables/Rewards.h"
#include "ui/widgets/DynamicScrollView.h"

// What the three tabs of the championship are made of.
namespace client {

class BaseShirtItem;
class FlagItem;
class RewardBox;
class TovikUIText;
class UIColorStyle;

bool HasLowerDivision(const tables::DivisionsParams& params);

// Flag, kit and name of a club.
class ClubLabel : public Component {
public:
    void Describe(Description& d) override;
    void Show(const ChampionshipParticipant* club);

private:
    Weak<FlagItem> _flagItem;
    Weak<BaseShirtItem> _shirtItem;
    Weak<TovikUIText> _teamNameTxt;
    Weak<UIColorStyle> _nameColorStyle;
};

class ChampionshipTableRow : public Component {
public:
    void Describe(Description& d) override;
    void Init(const ChampionshipParticipant& participant, const ChampionshipDivision& division);

private:
    void OnClickRow();

    Weak<UIColorStyle> _bgStyle, _placeStyle;
    Weak<ClubLabel> _club;
    Weak<TovikUIText> _placeTxt, _topTxt, _matchesTxt, _winTxt, _drawTxt, _loseTxt, _goalsTxt, _pointsTxt;
    int64_t _profileID = 0;
};

class ChampionshipRewardsRow : public Component {
public:
    void Describe(Description& d) override;
    void Init(int place, const std::vector<tables::ResourcesParameter>& rewards, const ChampionshipDivision& division);

private:
    Weak<TovikUIText> _placeTxt, _fateTxt;
    Weak<UIColorStyle> _placeStyle, _placeTxtStyle;
    Weak<Object> _winnerIcon;
    Weak<RewardBox> _rewardBox;
};

// All matchdays, each with its title and its matches.
class ChampionshipMatchesTable : public Component, public IDynamicScrollViewDataSource {
public:
    void Describe(Description& d) override { d.FIELDS(_scroll); }

    void UpdateData(const ChampionshipDivision& division);
    void ScrollToCurrentTour();

    int ItemCount() const override { return static_cast<int>(_lines.size()); }
    Component& GetItem() override;
    void ReturnItem(Component& view) override { view.GetObject().Destroy(); }
    void UpdateItem(int index, Component& view) override;

private:
    struct Line {
        int tour, match;  // -1: its title.
    };
    Weak<DynamicScrollView> _scroll;
    std::vector<ChampionshipDailyGame> _tours;  // A copy: the division's are cleared with the reward.
    std::vector<Line> _lines;
    int _currentTour = -1;
    bool _inited = false;
};

}  // namespace client
