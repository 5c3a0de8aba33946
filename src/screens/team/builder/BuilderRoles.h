#pragma once

#include "model/squad/Formation.h"
#include "screens/team/builder/DropCells.h"

namespace client {

class TeamPanel;

engine::Perk PerkOf(FootballerRole role);  // The one that helps its taker.

// The roles tab: the takers of free kicks, corners and penalties, one kind at a time. Each change goes into the lineup.
class BuilderRoles : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;

    void Init(FormationPtr formation, TeamPanel& teamPanel);
    void ClearAllCells();
    FootballerRole CurrentRoleType() const { return _currentRoleType; }
    void UpdateByRoleType();
    void RandomizeCurTab();

    Event<> OnRolesChanged;

private:
    struct List {
        AvatarDropCellRoles& cell;
        FootballerRole role;
        google::protobuf::RepeatedField<int>* (vamra::TeamRoles::*takers)();
    };
    std::array<List, 5> Lists() const;
    google::protobuf::RepeatedField<int>& Takers(const List& list) const;

    void SetRoleType(int role);
    void AddAvatarsOnRole(const List& list);
    void SaveRoleArray(const List& list);
    std::vector<PlayerPtr> Candidates() const;

    Weak<AvatarDropCellRoles> _cornerLeftCell, _cornerRightCell, _freeKickLeftCell, _freeKickRightCell;
    Weak<AvatarDropCellRoles> _penaltyShootersCell;
    Weak<FieldIndicatorObject> _indicator;
    Weak<Object> _freekickBox, _cornerBox, _penaltyBox;
    Weak<TeamPanel> _teamPanel;
    FormationPtr _formation;
    FootballerRole _currentRoleType = FootballerRole::FreeKick;
};

}  // namespace client
