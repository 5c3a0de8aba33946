#pragma once

#include "protocol/Fwd.h"
#include "protocol/socket/SocketObject.h"

// The requests that speak for the device. Those of a feature are built where they are sent.
namespace client::TovikSFSProtocol {

protocol::SocketObject PackToSFS(const protocol::Record& record);

common::LoginRequest GetLoginRequest(const std::string& sessionToken, const std::string& deviceId);
common::Timestamp GetTimestamp();  // What the device's clock shows: the server expects local time here.
vamra::AccountRequest GetAccountRequest(common::AuthType authType);

}  // namespace client::TovikSFSProtocol
