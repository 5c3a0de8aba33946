#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "matchui/MatchSides.h"
#include "matchui/TimedPanel.h"
#include "matchui/messages/MatchMessagesController.h"

namespace client {
namespace {

// The panel from which the user sends an emote or a text, and the ear for those of his opponent.
class LoudspeakerController : public TimedPanel {
public:
    void Describe(Description& d) override {
        TimedPanel::Describe(d);
        d.FIELDS(_playerMessagesController, _opponentMessagesController, &LoudspeakerController::OnMessageClick);
    }

    void Start() override {
        TimedPanel::Start();
        Game::ServerEventSystem().Add(ServerCmd::PvpMessageEvent, this,
                                      &LoudspeakerController::OnPvpMessageEventReceived);
    }

private:
    void OnMessageClick(int messageId) {
        vamra::PvpMessage message;
        message.set_opponent_id(TeamOf(OpponentSide()).ProfileID);
        message.set_message_id(messageId);
        Game::ServerEventSystem().Request(ServerCmd::PvpMessage, message);
        ClosePanel();
        _playerMessagesController->ShowMessage(messageId);
    }

    void OnPvpMessageEventReceived(const google::protobuf::Int32Value& id) {
        _opponentMessagesController->ShowMessage(id.value());
    }

    Weak<MatchMessagesController> _playerMessagesController, _opponentMessagesController;
};
const Registered<LoudspeakerController> registeredLoudspeakerController("LoudspeakerController");

}  // namespace
}  // namespace client
