#pragma once

#include "base/Namespaces.h"
#include "platform/scene/Component.h"

#include <vector>

namespace client {

class MatchMessage;

// The speech bubbles of one side: at most one emote and one text, the later below the earlier.
class MatchMessagesController : public Component {
public:
    static constexpr int TEXT_MESSAGE_ID_THRESHOLD = 100;  // Emotes lie below.

    void Describe(Description& d) override;
    void Awake() override;
    void OnDisable() override;

    void ShowMessage(int messageId);  // Dropped when it is unknown, or one of its kind is being shown.

private:
    void OnAnimationEnd(MatchMessage& message);

    Weak<MatchMessage> _textMessage, _smileMessage;
    std::vector<Weak<MatchMessage>> _showing;  // From the top.
    float _messageActiveTime = 2.5f, _messageTransitionTime = .5f;
};

}  // namespace client
