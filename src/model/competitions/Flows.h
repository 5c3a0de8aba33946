#pragma once

#include "base/Weak.h"
#include "model/MatchType.h"
#include "model/TeamBuilderLink.h"

#include <cstdint>
#include <functional>
#include <memory>

// What the competitions ask of the rest of the game: of the squad, the match flow and the windows.
namespace client {

struct SFSProtocolResponse;

int64_t UserProfileId();  // 0 before the login.

void OpenTeamBuilder(BuilderType type);

// "Come back later" while the server has switched matches off; for all else the game starts anew.
void ShowRefusal(const SFSProtocolResponse& response);

// Asks for a match, and goes on once it has an opponent. While the last request of any competition is unanswered it
// does nothing, so that one answer never opens two lineups.
class MatchRequest : public Target {
public:
    bool Send(int64_t opponentId, MatchType type, std::function<void()> then);  // False: nothing was sent.

private:
    void OnOrder();
    void OnRefusal(const SFSProtocolResponse& response);

    MatchType _type = MatchType::None;
    std::function<void()> _then;
};

// Of the three competitions that have a bracket.
enum class TournamentPlayerStatus;
TournamentPlayerStatus GetTournamentPlayerStatus(MatchType type);
bool GetTournamentStageRewarded(int stage, MatchType type);

}  // namespace client
