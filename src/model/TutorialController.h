#pragma once

#include "base/Event.h"
#include "model/Tutorial.h"
#include "platform/scene/Component.h"

#include <memory>

namespace client {

class Player;

// What the screens tell the tutorial and ask of it: Tutor().TeamBuilderOpened(). As it stands here it does nothing;
// the overlay that plays the lessons derives from it and puts itself into Game::TutorController.
class TutorialController : public Component {
public:
    // Tags by which a lesson finds what it points at.
    static constexpr const char *BUILDER_PLAYER_AVATAR_CELL_TAG = "TutorialInjuryAvatarCell",
                                *BUILDER_PLAYER_CELL_TAG = "TutorialInjuryPlayerCell",
                                *TRAINING_PLAYER_CELL = "TutorialTrainingPlayerCell",
                                *MC_TRAINING_PLAYER_CELL = "TutorialMCPlayerCell",
                                *MONEY_BUBBLE_TAG = "TutorialMoneyBubble", *XP_BUBBLE_TAG = "TutorialXpBubble",
                                *PRO_BUBBLE_TAG = "TutorialProBubble",
                                *SPONSOR_PACK_SKIP_BTN_TAG = "TutorialSponsorPackSkipBtn",
                                *PLAYER_PROFILE_SKILL_TAG = "TutorialProfileSkill",
                                *GOALKEEPER_TECHNIQUE_TAG = "TutorialGoalKeeperTechnique",
                                *TACTICS_BOX_TAG = "TutorialTacticsBox",
                                *OPPONENT_TACTIC_TAG = "TutorialOpponentTactic", *HAND_START_TAG = "TutorialHandStart",
                                *HAND_END_TAG = "TutorialHandEnd", *QUEST_COLLECT_BTN_TAG = "TutorialQuestCollectBtn",
                                *HOSPITAL_TAG = "TutorialHospital", *OFFICE_TAG = "TutorialOffice",
                                *PVP_TOUR_CELL_TAG = "HelpPVPTCell", *TUTORIAL_RARE_PACK = "TutorialRarePack";
    static constexpr const char *MC_CHAIN_HELP_NAME = "MC Help", *MED_KIT_HELP_NAME = "MedKit Help",
                                *PVP_TOUR_HELP_NAME = "PVP Tour Help", *WORLD_TOUR_HELP_NAME = "World Tour Help";
    static constexpr const char *TUTORIAL_UI_LAYER = "TutorialRaycastUI", *UI_LAYER = "UI";
    static constexpr float SUBSTITUTION_PLAYER_STAMINA = .14f;  // Shown for SubsStatePlayer.
    static constexpr int TASK_ROW_ID = 27;                      // The quest that a lesson has collected.

    Event<> OnTutorialComplete;  // Also after each help chain.

    // Footballers whose cards carry a tag; mostly nobody.
    const std::shared_ptr<Player>& TargetPlayer() const { return _targetPlayer; }
    const std::shared_ptr<Player>& SubsStatePlayer() const { return _subsStatePlayer; }
    bool IsHelpStateNow() const;
    bool SubstitutionState() const;  // The lesson about substitutions runs.
    bool NeedStopMatch() const { return false; }

    // Each may end the step that waits for it.
    virtual void OnMatchEnd() {}
    virtual void OnRewardWindowAnimationEnd() {}
    virtual void OnSwapAvatarsOnField() {}
    virtual void EndPlayerSkillsState() {}
    virtual void OnManagerLvlUp() {}
    virtual void OnFootballerPackOpen() {}
    virtual void TeamBuilderOpened() {}
    virtual void OnGeneralTacticChange(int /*value*/) {}
    virtual void MatchStatisticWindowAnimationEnd() {}
    virtual void OnPackInfoOpenComplete() {}
    virtual void OnShowMatchUI() {}
    virtual void WorldTournamentScheduleWindowOpen() {}

    // To what the lesson has asked for. Elsewhere he could go on meanwhile, but a lesson lets him press nothing else.
    virtual bool AwaitsAnswer() const { return false; }

    virtual void ShowHelpIfNeed(const std::string& /*helpChainName*/) {}

    virtual void Init() {}    // Before the main scene is loaded: bars the input, if there is a lesson to come.
    virtual void Reinit() {}  // Before the player's state goes.

protected:
    std::shared_ptr<Player> _targetPlayer, _subsStatePlayer;
    bool _substitutionState = false;
};

TutorialController& Tutor();  // Always somebody: without an overlay one who ignores everything.

}  // namespace client
