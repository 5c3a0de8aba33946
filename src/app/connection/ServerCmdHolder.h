#pragma once

#include "app/connection/ServerCmd.h"

#include <span>
#include <string>
#include <string_view>

namespace client {

// One command as it travels.
struct CMDHolder {
    ServerCmd CmdEnum;
    std::string Cmd;                    // Its name on the wire: "pvp_league_find_bot".
    std::string_view RequestDataType;   // Records by their full names: "vamra.Profile".
    std::string_view ResponseDataType;  // Empty: listeners get no record.

    // Until the answer comes, windows offer what may no longer be had.
    bool ChangesClub = false;
    // A further request waits for its turn, since its effect is already shown or promised. Others are not sent.
    bool Queues = false;
    // Nothing that takes a footballer away may overtake one that waits.
    bool KeepsOrder = false;
    // The clock may end what it asks for while it is on its way. The news comes before the refusal.
    bool Expires = false;
};

// The command table: a row for each ServerCmd.
class ServerCmdHolder {
public:
    static std::span<const CMDHolder> Commands();
    static const CMDHolder* GetCmdData(ServerCmd command);
    static const CMDHolder* GetCmdData(std::string_view wireName);
};

}  // namespace client
