#pragma once

#include "screens/team/builder/TeamBuilder.h"

namespace client {

class BaseShirtItem;
class BaseTeam;
class NumberTabButton;

// One side in the strip above the field. Its name tells its tactic when it is clicked.
class TeamInfoSide : public Component {
public:
    void Describe(Description& d) override;
    void Show(const BaseTeam& team, const Formation* formation);
    void ShowHint(const char* alias, const Formation& formation) const;

private:
    Weak<TovikUIText> _teamName, _best11, _scheme;
    Weak<BaseShirtItem> _shirt;
};

// Who plays: the own team, and in a match its opponent.
class TeamInfo : public Component {
public:
    void Describe(Description& d) override;
    void OnEnable() override;
    void OnDisable() override;

    void Init(TeamBuilder& builder);
    void UpdateState();

private:
    void ShowPlayerHint();
    void ShowOpponentHint();

    Weak<TeamInfoSide> _player, _enemy;
    Weak<Object> _versus;
    Weak<TeamBuilder> _teamBuilder;
};

// The builder's three tabs.
class TeamBuilderToggles : public Component {
public:
    void Describe(Description& d) override;

    BuilderTabType TabState() const { return _tabState; }
    void SetTabState(BuilderTabType state);  // Heard also when it is the same.

    Event<BuilderTabType> onTabSwitch;

private:
    void OnToggleClick(int tab);

    std::vector<Weak<NumberTabButton>> _builderTabButtons;
    BuilderTabType _tabState = BuilderTabType::Formation;
};

}  // namespace client
