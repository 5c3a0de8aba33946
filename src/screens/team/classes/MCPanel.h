#pragma once

#include "app/assets/ResourceNames.h"
#include "model/squad/Player.h"
#include "platform/ui/Image.h"
#include "tables/MasterClass.h"

namespace client {

class TovikUIText;
class WindowButton;

// One kind of master class for one footballer: its price, its countdown, its result, or why it is not for him.
class MCPanel : public Component {
public:
    void Describe(Description& d) override;
    virtual vamra::MasterClassType McType() const = 0;

    void SetPlayer(PlayerPtr player);
    void DisablePanel();
    void UpdateState(bool forceUpdate);

    virtual void CompleteMc();  // Asks for the result, or lets the player choose it.
    virtual void OnMcResult() {}
    virtual void OnMcComplete() {}  // Of its own kind.

protected:
    virtual void UpdateUI() = 0;
    virtual vamra::ResourceType PriceResource() const { return vamra::PRO_POINTS; }

    PlayerPtr _player;
    tables::McAvailabilityStatus _availabilityStatus{};
    Weak<WindowButton> _startButton;
    Weak<TovikUIText> _blockLabel;

private:
    enum class MCPanelState { Undefined, Opened, InProgress, TrainComplete, Blocked, BlockedByBuilding };

    MCPanelState CheckAvailability();
    void SetState(MCPanelState state);
    void UpdateTrainPrice();
    bool IsLocked() const;  // By a master class of another kind.
    void OnTimerTick();
    void OnStartClick();
    void OnSkipClick();
    void OnCompleteClick();
    void OnLockedButtonClick();

    Weak<WindowButton> _skipButton, _completeButton, _lockedButton;
    Weak<TovikUIText> _timer, _duration;
    Weak<Image> _progress;
    Weak<Object> _skipPanel, _masteredLayout, _blockedLayout, _readyLayout;
    ResourceNames _startSound = ResourceNames::Click2Sound, _skipSound = ResourceNames::Click2Sound;
    ResourceNames _completeSound = ResourceNames::Click2Sound;
    MCPanelState _currentState = MCPanelState::Undefined;
};

// The building that gives a bonus, and its next level that gives more of it than `value`, or than now.
struct BuildingStep {
    int id = 0, level = 0;  // Level 0: there is none.
    std::string name;       // In the player's language.
};
BuildingStep NextStepOf(vamra::BuildingBonusType bonus, std::optional<int> value = {});

}  // namespace client
