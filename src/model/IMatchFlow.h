#pragma once

#include "model/MatchType.h"

#include <cstdint>
#include <memory>

namespace client {

// What the game's state knows of the match flow, which puts itself into GameState::MatchFlow.
class IMatchFlow {
public:
    virtual ~IMatchFlow() = default;

    virtual bool CreateMatch(int64_t opponentId, MatchType type) = 0;
    virtual bool HasOpponent() const = 0;
    virtual void SetCurrentMatchId(int64_t id) = 0;
    virtual void ClearAll() = 0;

    virtual void OpenLastMatchPack() = 0;  // The pack that the last match brought is shown once.
    // Of a tournament; it becomes the last match.
    virtual void ShowTechWin(std::shared_ptr<vamra::MatchFinish> finish) = 0;
};

}  // namespace client
