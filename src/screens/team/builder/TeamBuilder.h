#pragma once

#include "engine/core/Statistics.h"
#include "model/TeamBuilderLink.h"
#include "model/squad/Formation.h"
#include "ui/windows/Window.h"

namespace client {

class AvatarDropCellField;
class BaseBtnController;
class BuilderFieldFormation;
class BuilderRoles;
class BuilderTactics;
struct CallEventArgs;
class DivisionManager;
class IDragAndDropCell;
class PlayersCellsFilter;
class TeamBuilderAvatarPlayerCell;
class TeamBuilderToggles;
class TeamInfo;
class TeamPanel;
class TovikUIButton;
class TovikUIText;
class WindowButton;

enum class BuilderTabType { Formation, Tactics, Roles };

// The window in which one lineup is edited: who plays where, tactics and set pieces. It works on a copy of the lineup
// that it was opened for, and every time of a match starts from it. Arguments: the BuilderType, and `true` for a match
// that was restored, which can be left only before the kick-off, and where no other manager waits.
class TeamBuilder : public Window, public ITeamBuilder {
public:
    using Avatar = TeamBuilderAvatarPlayerCell;
    static constexpr int MaxSubstitutionsCount = engine::MaxSubstitutionsInMatch;
    static TeamBuilder* Opened();  // nullptr while none is open.

    TeamBuilder();
    ~TeamBuilder() override;
    void Describe(Description& d) override;
    void Awake() override;
    void Open(const WindowArgs& args) override;
    void ReOpen(const WindowArgs& args) override;
    void OnBackReaction() override;
    void Close(bool removeFromStack) override;
    void OnCloseAnimationEnd() override;
    void OnWindowStackClear() override { LeavePreSeason(); }
    void OnCloseButtonClick();

    client::BuilderType BuilderType() const override { return _builderType; }
    bool IsShowCards() const override;
    bool IsBeforeMatch() const;
    bool IsHalfTime() const { return _builderType == client::BuilderType::HalfTime; }
    bool IsPreSeason() const;
    bool ShowsStamina() const { return IsBeforeMatch() || IsHalfTime(); }
    BuilderTabType CurrentTabType() const { return _currentTabType; }
    FootballerRole CurrentRoleType() const;
    Formation& CurrentFormation() const { return *_currentFormation; }
    const Formation& OriginFormation() const;  // Looked up anew each time: don't keep it.
    DivisionManager* Competition() const;      // Whose own lineup this is; mostly nobody's.

    // For each tab: the automatic choice, and the way back to the origin formation.
    void RandomizePlayerOnField();
    void RandomizeTactic();
    void RandomizeRoles();
    void ResetFormation();
    void ResetTactics();
    void ResetRoles();

    Avatar& CreateAvatar(const PlayerPtr& player, Object* parent = nullptr);
    Avatar* DraggedAvatar() const;

    // Who may go where: TeamBuilderPlacement.cpp
    bool TryAddAvatarToField(const PlayerPtr& player);
    void RemoveAvatar(int playerId);
    PlayerCellSubstitute GetInOutStatus(int playerId) const override;

    // TeamBuilderStart.cpp. False: no eleven can be fielded, and nothing has started.
    bool StartTime();

private:
    void OpenBuilder(const WindowArgs& args, bool reopen);
    void TakeFormation();
    void LeavePreSeason();
    void OnFocus(bool focused);
    void EndEditing();
    void KeepLineup();
    void KeepBreakLineup();
    void TakeBreakLineup();  // As he left it in this very break, for the statistics or by closing the game.
    std::string BreakName() const;
    void CompleteEleven();
    void CancelDrag();
    void OnSelectTab(BuilderTabType type);
    void UpdateStatuses();
    void UpdateButtons();
    void UpdateAdvice();
    void OnFormationChanged();
    void OnRolesChanged();

    bool CheckCellOnDrop(Avatar& dragged, const Avatar* target) const;
    bool PlayerStatusCheck(const Player& player) const;
    bool FieldStatusCheck(const Player& player) const;
    bool SubstitutionCountCheck(int playerId) const;
    bool GetPlayerInLastSubstitutions(int playerId) const;
    int GetPlayerSubstitutionsInCount() const;
    std::vector<vamra::Substitution> GetTempSubstituteCount() const;
    bool CheckAndShowAddPlayerProblem(const Player& player, engine::Positions position);
    void ConnectField();
    void AddAvatarsToField();
    void TakePlayersOf(const AvatarDropCellField& cell);
    void OnAddAvatarOnField(Avatar& avatar, AvatarDropCellField& cell);
    void OnRemoveAvatarOnField(Avatar& avatar, AvatarDropCellField& cell);
    void OnSwapAvatarsOnField();
    void UpdateInOutState(Avatar& avatar) const;
    void OnAvatarStartDrag(const CallEventArgs& args);
    void OnAvatarEndDrag();

    bool StoreFirstLineup();
    void StoreSubstitutions();
    void StartTimedClose();
    void DisableCloseButton();
    Task DisableCloseButtonAfter(int64_t seconds);
    Task CloseNextFrame();
    void FirstStartPvpTimeCallback();
    void OnInvalidFormationTechLoss();
    void StartToSendPvpFormation();
    Task SendPvPFormationToOpponent();

    Weak<TeamBuilderToggles> _toggles;
    Weak<TeamInfo> _teamInfo;
    Weak<TeamPanel> _teamPanel;
    Weak<PlayersCellsFilter> _filter;
    Weak<BuilderFieldFormation> _fieldFormation;
    Weak<BuilderTactics> _tactics;
    Weak<BuilderRoles> _roles;
    Weak<WindowButton> _btnFirst, _btnSecond;
    Weak<TovikUIButton> _closeButton;
    Weak<TovikUIText> _advice;

    std::unique_ptr<BaseBtnController> _btnController;  // Kept until the next opening: it may be who closes the window.
    FormationPtr _currentFormation;
    client::BuilderType _builderType = client::BuilderType::Team;
    BuilderTabType _currentTabType = BuilderTabType::Formation;
    bool _rolesEdited = false;  // On their tab, and not reset since.
};

}  // namespace client
