#pragma once

#include "platform/scene/Component.h"

#include <filesystem>
#include <functional>
#include <map>

// Where the game meets code of the system or of the page that it runs in.
namespace client {

// Native code finds it by its object's name, and calls back by tag.
class iOSBridge : public Component {
public:
    using Callback = std::function<void(const std::string&)>;

    static iOSBridge& create(const std::string& name);
    void removeInstance();  // With its object, so that the name leads to the next bridge.

    void addCallback(const std::string& tag, Callback callback);  // Throws std::logic_error for a tag that it has.
    void removeCallback(const std::string& tag) { _callbacks.erase(tag); }

    void call(const std::string& tag) { Invoke(tag, {}); }
    void callString(const std::string& tagAndString);  // "tag(value)"

private:
    void Invoke(const std::string& tag, const std::string& value);

    std::map<std::string, Callback> _callbacks;
};

// One record that outlives the preferences and a power cut: a sealed file that only the user may read.
// Reading and writing throw std::runtime_error, which names the file.
namespace KeyChainBinding {
struct Record {
    std::string applicationKey, data;
};
std::filesystem::path SavePath();
void SetKeyChainData(const Record& record);  // A file that cannot be read is set aside first.
Record GetKeyChainData();                    // Empty when there is no file.
void DeleteKeyChainData();
}  // namespace KeyChainBinding

namespace NativeUtils {
inline std::string CarrierName() { return "None"; }
}  // namespace NativeUtils

// With which a web player logs in.
struct iFrameAuth {
    std::string auth_key, user_id, access_token;
    void Describe(Description& d);
};

enum class eIFrame {
    VIEWER_ID,
    API_URL,
    API_ID,
    USER_ID,
    SID,
    SECRET,
    GROUP_ID,
    IS_SECURE,
    VIEWER_TYPE,
    AUTH_KEY,
    LANGUAGE,
    PARENT_LANGUAGE,
    API_RESULT,
    API_SETTINGS,
    REFFERER,
    ACCESS_TOKEN,
    HASH,
    LOCALE_NAME,
    AD_INFO,
};

// What the page hands to a web player.
struct WebApi {
    explicit WebApi(World&) {}
    static WebApi& Instance();

    std::optional<std::string> GetIFrameVar(eIFrame variable) const;

    iFrameAuth FrameAuth;
    std::vector<std::string> IFrameVars;
    std::string UserID, LoadedData, LoadedSettings;
    bool Ready = false;
};

}  // namespace client
