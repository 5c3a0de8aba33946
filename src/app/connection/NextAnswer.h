#pragma once

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "platform/scene/Task.h"

namespace client {

// Listens for as long as it lives, for a task that goes on with what the server says next.
//
//   NextAnswer<vamra::MatchRestore> answer(ServerCmd::RestorePvpMatch);
//   co_await answer.Comes();
template <class Answer = protocol::Record>
class NextAnswer : public Target {
public:
    explicit NextAnswer(ServerCmd command) { Game::ServerEventSystem().Add(command, this, &NextAnswer::Take); }

    Wait Comes() const {
        return Until([this] { return hasCome; });
    }

    bool hasCome = false;
    std::shared_ptr<Answer> record;

private:
    void Take(const std::shared_ptr<Answer>& answer) {
        if (!std::exchange(hasCome, true)) record = answer;
    }
};

}  // namespace client
