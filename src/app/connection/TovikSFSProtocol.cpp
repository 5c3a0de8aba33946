#include "app/connection/TovikSFSProtocol.h"

#include "app/Game.h"
#include "app/connection/AuthManager.h"
#include "app/services/NativeBridges.h"
#include "app/services/OutsideServices.h"
#include "app/services/Platform.h"
#include "base/Date.h"
#include "base/Hash.h"
#include "base/Json.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Device.h"

namespace client::TovikSFSProtocol {

namespace {
struct DeviceToken {
    std::string login, password;
    void Describe(Description& d) { d.FIELDS(login, password); }
};

common::AuthToken AuthTokenOf(common::AuthType type, std::string data) {
    common::AuthToken token;
    token.set_type(type);
    token.set_data(std::move(data));
    return token;
}
}  // namespace

protocol::SocketObject PackToSFS(const protocol::Record& record) {
    protocol::SocketObject parameters;
    if (ThisPlatform::Get().kind == PlatformKind::WebPlayer)
        parameters.Set("w", ToBase64(record.SerializeAsString()));
    else
        parameters.Set("b", protocol::Bytes{record.SerializeAsString()});
    return parameters;
}

common::LoginRequest GetLoginRequest(const std::string& sessionToken, const std::string& deviceId) {
    const PlatformKind kind = ThisPlatform::Get().kind;
    common::LoginRequest request;
    *request.mutable_primary_auth_token() =
        kind == PlatformKind::WebPlayer
            ? AuthTokenOf(common::VK, ToJson(WebApi::Instance().FrameAuth))
            : AuthTokenOf(common::DEVICE, ToJson(DeviceToken{deviceId, Md5(sessionToken + deviceId)}));
    for (const common::AuthToken& token : {AuthTokenOf(common::GOOGLE_PLAY, GamingService::GetVerificationToken()),
                                           AuthTokenOf(common::FB, AuthManager::GetFaceBookToken())})
        if (!token.data().empty()) *request.add_secondary_auth_token() = token;
    const int version = Game::Preferences().GetInt("ProtoVersion");
    request.set_version(version ? version : vamra::VERSION);
    request.set_ext_data(R"({"platform":")" + ToText(static_cast<int>(kind)) + R"("})");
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
