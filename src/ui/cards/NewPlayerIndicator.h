#pragma once

#include "model/squad/Player.h"
#include "platform/scene/Component.h"

namespace client {

// The badge on a newcomer's card. He is new no more once it has been within its list's view; the badge itself stays
// until it leaves that view.
class NewPlayerIndicator : public Component {
public:
    void SetPlayer(PlayerPtr player);  // Shows it if he is new.
    void KeepOnlyFor(const PlayerPtr& player);
    void Update() override;
    void OnDisable() override { _player = nullptr; }

private:
    PlayerPtr _player;
    bool _wasVisible = false;
};

}  // namespace client
