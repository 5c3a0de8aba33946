/*
 * Joins the tutorial table with the names of finished chains in the player's profile, and answers
 * how far he has come. UpdateDataFromProfile builds fresh chains, then marks the finished ones;
 * until it has run, IsTutorialComplete is false. Steps inside a chain are tracked by an index that
 * CurrentStateInfo sets when first asked and CompleteCurrentAndGiveNextState moves on.
 */
#include "model/Tutorial.h"

#include "app/Game.h"
#include "model/GameState.h"
#include "model/TutorialController.h"
#include "tables/Parameters.h"

#include <algorithm>

namespace client {

namespace {
// The result points into the list itself, so a change through it stays; it dies when
// UpdateDataFromProfile replaces the vectors.
template <class List, class Field, class Value>
auto* First(List& list, Field field, const Value& value) {
    const auto found = std::ranges::find(list, value, field);
    return found == list.end() ? nullptr : &*found;
}
}  // namespace

// Inited is checked before IsTutorialComplete, which reads Game::State().
bool IsInTutorial() { return Game::TutorController && Game::Inited() && !IsTutorialComplete(); }

bool IsTutorialComplete() {
    const TutorData& data = Game::State().TutorData();
    return data.IsLoaded() && data.TutorComplete() && !data.IsHelpStateNow;
}

TutorialController& Tutor() {
    static TutorialController nobody;
    return Game::TutorController ? *Game::TutorController : nobody;
}

bool TutorialController::IsHelpStateNow() const { return Game::State().TutorData().IsHelpStateNow; }
bool TutorialController::SubstitutionState() const {
    return _substitutionState && !Game::State().TutorData().TutorComplete();
}

TutorChain::TutorChain(const tables::TutorChain& row) : Name(row.Name), OnChainRestorMethod(row.OnChainRestorMethod) {
    for (const tables::TutorStateInfo& state : row._states) _states.push_back({state});
}

TutorStateInfo* TutorChain::CurrentStateInfo() {
    if (_currentStateInfo >= 0) return &_states[static_cast<size_t>(_currentStateInfo)];
    TutorStateInfo* state = FirstIncompleteState();
    if (state) _currentStateInfo = static_cast<int>(state - _states.data());
    return state;
}

TutorStateInfo* TutorChain::FirstIncompleteState() { return First(_states, &TutorStateInfo::Complete, false); }

TutorStateInfo* TutorChain::CompleteCurrentAndGiveNextState() {
    // Without a current state nothing is marked. With steps 0 to 2 and step 0 current, this
    // completes 0, forgets the index and picks 1.
    if (_currentStateInfo >= 0) CurrentStateInfo()->Complete = true;
    _currentStateInfo = -1;
    return CurrentStateInfo();
}

TutorStateInfo* TutorChain::GetNext(const TutorStateInfo* st) {
    // Starting at 1 leaves the last state without a successor, so it gives nullptr, as does a
    // state of another chain.
    for (size_t i = 1; i < _states.size(); ++i)
        if (&_states[i - 1] == st) return &_states[i];
    return nullptr;
}

void TutorData::UpdateDataFromProfile(const vamra::DetailedProfile& detailed) {
    const tables::TutorData& table = Game::Parameters().TutorData;
    _tutorialChains = std::vector<TutorChain>(table._tutorialChains.begin(), table._tutorialChains.end());
    _helpsChains = std::vector<TutorChain>(table._helpsChains.begin(), table._helpsChains.end());
    _loaded = true;
    IsHelpStateNow = false;
    UpdateChainFromProfile(detailed);
}

void TutorData::UpdateChainFromProfile(const vamra::DetailedProfile& detailed) {
    // A chain without a name is left incomplete here, and in the main list it keeps TutorComplete
    // false.
    for (auto* chains : {&_tutorialChains, &_helpsChains})
        for (TutorChain& chain : *chains)
            chain.Complete = !chain.Name.empty() && std::ranges::count(detailed.tutorials(), chain.Name) > 0;
}

// True for an empty list too, hence the IsLoaded check in IsTutorialComplete.
bool TutorData::TutorComplete() const { return std::ranges::all_of(_tutorialChains, &TutorChain::Complete); }

bool TutorData::IsChainComplete(std::string_view chainName) const {
    const TutorChain* chain = First(_tutorialChains, &TutorChain::Name, chainName);
    return chain && chain->Complete;
}

TutorChain* TutorData::GetNextTutorChain() { return First(_tutorialChains, &TutorChain::Complete, false); }

TutorChain* TutorData::GetChain(std::string_view chainName) {
    return First(_tutorialChains, &TutorChain::Name, chainName);
}

TutorChain* TutorData::GetHelpChain(std::string_view helpChainName) {
    return First(_helpsChains, &TutorChain::Name, helpChainName);
}

}  // namespace client
