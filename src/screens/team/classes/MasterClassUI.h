#pragma once

#include "model/squad/Player.h"
#include "platform/scene/Component.h"

namespace client {

class MCPanel;
class NotificationIcon;

// The four master classes of one footballer, and the badge of their tab. Its window tells it what the server says.
class MasterClassUI : public Component {
public:
    void Describe(Description& d) override;

    void SetPlayer(PlayerPtr player);
    void DisablePanel();
    void UpdateState();
    void OnMcResult();
    void OnMcComplete();
    void ForceFinishMc();  // Collects one that is finished.

private:
    MCPanel* PanelOf(vamra::MasterClassType type) const;
    void UpdateNotificationIcon();

    std::vector<Weak<MCPanel>> _panels;
    Weak<NotificationIcon> _notificationIcon;
    Weak<Object> _mcActiveIcon;
    PlayerPtr _player;
    vamra::MasterClassType _mcType{};  // Still known when the completion has taken it from his record.
};

}  // namespace client
