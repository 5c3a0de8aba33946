/*
 * Works out the VIP level and the next threshold from the points and announces changes through
 * EventManager. InitFromProfile replaces the computed level with the server's, but keeps the
 * computed threshold.
 */
#include "model/VipRanks.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "tables/Parameters.h"

namespace client {

void VipRanks::InitFromProfile(const vamra::ClubInfo& club) {
    _points = club.vip_points();
    Update();
    _level = club.vip_level();  // The server knows better.
    EventManager::CallEvent(InGameEvent::VipRankChange);
}

void VipRanks::AddPoints(int64_t points) {
    const int before = _level;
    _points += points;
    Update();
    if (_level != before) EventManager::CallEvent(InGameEvent::VipLevelChange);
    EventManager::CallEvent(InGameEvent::VipRankChange);
}

float VipRanks::Progress() const {
    return _progressEnd > 0 ? static_cast<float>(_points) / static_cast<float>(_progressEnd) : 1;
}

// Expects rows by rising threshold. With 100 for level 1 and 300 for level 2, 150 points stop at
// the second row: level 1, Progress 150 / 300 = 0.5.
void VipRanks::Update() {
    for (const tables::VipRank& rank : Game::Parameters().VipRankParams.VipRanks) {
        _progressEnd = rank.Threshold;
        if (rank.Threshold > _points) {
            _level = rank.Lvl - 1;
            return;
        }
        _level = rank.Lvl;
    }
}

}  // namespace client
