#pragma once

#include "protocol/Fwd.h"
#include "tables/TutorData.h"

#include <string_view>

namespace client {

// From the login on: every chain of the main tutorial is done, and no help runs.
bool IsTutorialComplete();
bool IsInTutorial();  // It is not, and somebody plays it.

enum class TutorialStepState { Unknown, InProgress, Complete };

// A step of the table, and how far it has come.
struct TutorStateInfo : tables::TutorStateInfo {
    bool Complete = false;  // The chain is past it, even if it was skipped and never shown.
    TutorialStepState State = TutorialStepState::Unknown;
};

// A lesson. The server keeps only that it is complete: one that is left half way begins anew at the next login.
class TutorChain {
public:
    explicit TutorChain(const tables::TutorChain& row);

    std::string Name, OnChainRestorMethod;
    bool Complete = false;

    // Each gives nullptr when there is no such state.
    TutorStateInfo* CurrentStateInfo();
    TutorStateInfo* FirstIncompleteState();
    TutorStateInfo* CompleteCurrentAndGiveNextState();
    TutorStateInfo* GetNext(const TutorStateInfo* st);

private:
    std::vector<TutorStateInfo> _states;
    int _currentStateInfo = -1;
};

// The tutorial's table with the player's progress. Chains and states last until the next login.
class TutorData {
public:
    void UpdateDataFromProfile(const vamra::DetailedProfile& detailed);

    bool IsLoaded() const { return _loaded; }
    bool TutorComplete() const;                              // Help chains don't count.
    bool IsChainComplete(std::string_view chainName) const;  // Nor here.
    bool IsPushNotificationComplete() const { return IsChainComplete(PUSH_NOTIFICATION_CHAIN_NAME_KEY); }
    bool IsHelpStateNow = false;  // Set by whoever plays a help chain.

    // Each gives nullptr when there is no such chain.
    TutorChain* GetNextTutorChain();
    TutorChain* GetChain(std::string_view chainName);
    TutorChain* GetHelpChain(std::string_view helpChainName);

private:
    static constexpr const char* PUSH_NOTIFICATION_CHAIN_NAME_KEY = "InitPush";

    void UpdateChainFromProfile(const vamra::DetailedProfile& detailed);

    std::vector<TutorChain> _tutorialChains, _helpsChains;
    bool _loaded = false;
};

}  // namespace client
