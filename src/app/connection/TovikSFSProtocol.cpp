#include "app/connection/TovikSFSProtocol.h"

#include "app/Game.h"
#include "app/connection/AuthManager.h"
#include "base/Date.h"
#include "base/Hash.h"
#include "base/Json.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Device.h"

namespace client::TovikSFSProtocol {

namespace {
struct DeviceToken {
    std::string login, password;
    void Describe(Description& d) { d("login", login)("password", password); }
};
}  // namespace

protocol::SocketObject PackToSFS(const protocol::Record& record) {
    protocol::SocketObject parameters;
    parameters.Set("b", protocol::Bytes{record.SerializeAsString()});
    return parameters;
}

common::LoginRequest GetLoginRequest(const std::string& sessionToken) {
    const std::string device = AuthManager::GetDeviceID();
    common::LoginRequest request;
    request.mutable_primary_auth_token()->set_type(common::DEVICE);
    request.mutable_primary_auth_token()->set_data(ToJson(DeviceToken{device, Md5(sessionToken + device)}));
    const int version = Game::Preferences().GetInt("ProtoVersion");
    request.set_version(version ? version : vamra::VERSION);
    request.set_ext_data(R"({"platform":"5"})");  // Neither a phone nor a browser.
    return request;
}

common::Timestamp GetTimestamp() {
    common::Timestamp time;
    time.set_value(FromUtc(LocalDate(Now())));
    return time;
}

vamra::AccountRequest GetAccountRequest(common::AuthType authType) {
    const Device& device = ThisDevice();
    vamra::AccountRequest request;
    request.mutable_country()->set_value(device.region);
    request.mutable_language()->set_value(device.language);
    request.set_device_model(device.model);
    request.set_game_version(std::string(APPLICATION_VERSION));
    request.set_os_version(device.operatingSystem);
    if (authType != common::NONE) request.set_auth_type(authType);
    return request;
}

}  // namespace client::TovikSFSProtocol
