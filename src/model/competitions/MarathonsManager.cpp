#include "model/competitions/MarathonsManager.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/squad/PlayerTeam.h"
#include "protocol/Values.h"
#include "tables/Parameters.h"

#include <vamra.pb.h>
#include <algorithm>

namespace client {

void MarathonsManager::InitFromProfile(const std::shared_ptr<vamra::MarathonsInfo>& info) {
    ServerEventSystem& server = Game::ServerEventSystem();
    server.Remove(this);
    EventManager::RemoveEventListeners(this);
    Game::Routiner().RemoveOnTimerTick(this);
    _marathons.clear();
    _currentMarathon = _nextMarathon = _collectRewardMarathon = nullptr;

    for (auto& data : protocol::Parts(info, info->mutable_marathons())) {
        const auto* params = Game::Parameters().MarathonParams.GetParamById(data->marathon_id());
        if (params && !params->Thresholds.empty())
            _marathons.push_back(std::make_shared<Marathon>(std::move(data), *params));
        else
            Log(LogLevel::Error, "No marathon " + std::to_string(data->marathon_id()) + " in the tables");
    }
    ForgetSeenMarks();

    // High: the badges listen to the same commands and must find the new score.
    const auto high = ServerEventPriority::High;
    server.Add(ServerCmd::MarathonsProgressUpdateEvent, this, &MarathonsManager::OnProgressUpdate, high);
    server.Add(ServerCmd::MarathonReward, this, &MarathonsManager::OnCollectReward, high);
    EventManager::AddEventListener(InGameEvent::ManagerLevelChange, this, &MarathonsManager::OnManagerLevelChange);
    OnManagerLevelChange();
}

void MarathonsManager::OnManagerLevelChange() {
    if (!IsMarathonUnlock()) return;
    EventManager::RemoveEventListener(InGameEvent::ManagerLevelChange, this, &MarathonsManager::OnManagerLevelChange);
    UpdateCurrentMarathon();
    if (_currentMarathon || _nextMarathon) Game::Routiner().AddOnTimerTick(this, &MarathonsManager::OnTimer);
}

void MarathonsManager::UpdateCurrentMarathon() {
    const Moment now = GetTovikTimeMs();
    const auto previous = std::exchange(_currentMarathon, nullptr);
    _nextMarathon = nullptr;
    for (const auto& marathon : _marathons) {
        if (marathon->ServerStartTime() < now) {
            if (!_currentMarathon || marathon->ServerFinishTime() < _currentMarathon->ServerFinishTime())
                _currentMarathon = marathon;
        } else if (!_nextMarathon || marathon->ServerStartTime() < _nextMarathon->ServerStartTime()) {
            _nextMarathon = marathon;
        }
    }
    if (!_currentMarathon && !_nextMarathon) Game::Routiner().RemoveOnTimerTick(this);
    if (_currentMarathon != previous) EventManager::CallEvent(InGameEvent::CurrentMarathonChange);
}

void MarathonsManager::OnTimer() {
    if (_currentMarathon && _currentMarathon->FinishTimeLeft() <= 0) {
        std::erase_if(_marathons, [](const auto& marathon) { return marathon->FinishTimeLeft() <= 0; });
        ForgetSeenMarks();
        UpdateCurrentMarathon();
    } else if (_nextMarathon && _nextMarathon->StartTimeLeft() <= 0) {
        UpdateCurrentMarathon();
        EventManager::CallEvent(InGameEvent::ActiveMarathonsChange);
    }
}

// Those of marathons that are gone.
void MarathonsManager::ForgetSeenMarks() {
    Settings& settings = Game::Settings();
    if (std::erase_if(settings.ShownMarathons(), [this](int eventId) { return !Find(eventId); }))
        settings.SaveShownMarathons();
}

MarathonsManager::List MarathonsManager::CurrentActiveMarathons() const {
    List active = _marathons;
    std::erase_if(
        active, [](const auto& marathon) { return marathon->StartTimeLeft() > 0 || marathon->FinishTimeLeft() <= 0; });
    return active;
}

std::shared_ptr<Marathon> MarathonsManager::Find(int eventId) const {
    const auto found = std::ranges::find(_marathons, eventId, &Marathon::EventID);
    return found == _marathons.end() ? nullptr : *found;
}

void MarathonsManager::OnProgressUpdate(const vamra::MarathonUpdatesList& updates) {
    for (const vamra::MarathonUpdate& update : updates.updates())
        if (const auto marathon = Find(update.event_id())) marathon->SetScore(update.score());
}

void MarathonsManager::CollectReward(const std::shared_ptr<Marathon>& marathon) {
    // The answer doesn't name its marathon: a claim that isn't sent must not take the place of the one on its way.
    const auto asked = std::exchange(_collectRewardMarathon, marathon);
    if (!Game::ServerEventSystem().Request(ServerCmd::MarathonReward, protocol::Int32(marathon->EventID())))
        _collectRewardMarathon = asked;
}

void MarathonsManager::OnCollectReward(const vamra::ScoreStepRewards& rewards) {
    if (_collectRewardMarathon) _collectRewardMarathon->SetClaimedRewardScore(rewards.last_claimed_reward_score());
    for (const vamra::ShopPack& pack : rewards.packs()) Game::State().Team().AddFootballersOf(pack);
    UpdateCurrentMarathon();
}

}  // namespace client
