#pragma once

#include "base/Event.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace platform {
class World;
}

// What the game needs of the libraries of outside services. As they stand here they are a desktop's: not available.
// A build for another platform, or a test, derives from them. They call back in the main thread.
namespace client {

using Done = std::function<void(bool success)>;
using TextsByName = std::map<std::string, std::string>;

struct GamingSdk {
    virtual ~GamingSdk() = default;
    virtual void Activate() {}  // Asking for the e-mail address and a token.
    virtual void SignIn(Done done) { done(false); }
    virtual void SignOut() {}
    virtual void ShowAchievements() {}
    virtual void ReportProgress(const std::string& /*achievement*/, double /*percent*/, Done done) { done(false); }

    struct User {
        std::string name, email, token;
    };
    virtual std::optional<User> SignedIn() const { return std::nullopt; }
};

struct SocialSdk {
    virtual ~SocialSdk() = default;
    virtual bool IsInitialized() const { return false; }
    virtual void Init(Done done) { done(false); }
    virtual void ActivateApp() {}
    virtual std::optional<std::string> AccessToken() const { return std::nullopt; }  // While logged in.
    virtual void LogIn(const std::vector<std::string>& /*permissions*/, Done done) { done(false); }
    virtual void LogOut() {}
    virtual void Query(const std::string& /*path*/, std::function<void(std::optional<TextsByName>)> done) { done({}); }
    virtual void LogEvent(const std::string& /*name*/) {}
};

// Crash reports and push messages.
struct ReportsSdk {
    virtual ~ReportsSdk() = default;
    virtual bool IsAvailable() const { return false; }
    virtual void CheckDependencies(std::function<void(const std::string& missing)> /*done*/) {}
    virtual void SetUserId(const std::string& /*id*/) {}
    virtual void Log(const std::string& /*line*/) {}  // What led to the next exception. Any thread calls these two.
    virtual void Report(const std::string& /*exception*/) {}

    Event<const std::string&> OnToken, OnMessageFrom;
};

// Which advertisement brought the player.
struct AttributionSdk {
    virtual ~AttributionSdk() = default;
    virtual void Start(const std::string& /*developerKey*/, const std::string& /*appId*/) {}
    virtual void TrackEvent(const std::string& /*name*/, const TextsByName& /*values*/) {}
    virtual void SetUninstallToken(const std::string& /*token*/) {}

    Event<const std::string&> OnConversionData, OnConversionError;
};

struct OfferwallSdk {
    virtual ~OfferwallSdk() = default;
    virtual bool IsAvailable() const { return false; }
    virtual bool IsConnected() const { return false; }
    virtual void Connect(const std::string& /*key*/, Done done) { done(false); }
    virtual void SetUserId(const std::string& /*id*/) {}
    virtual void RequestContent(const std::string& /*placement*/, Done done) { done(false); }
    virtual void ShowContent(const std::string& /*placement*/) {}
};

struct SupportSdk {
    virtual ~SupportSdk() = default;
    virtual bool Install() { return false; }
    virtual void SetLanguage(const std::string& /*code*/) {}
    virtual void LogOut() {}
    virtual void LogIn(const std::string& /*id*/, const std::string& /*name*/, const std::string& /*email*/) {}
    virtual void ShowFaq(const std::vector<std::string>& /*tags*/) {}
};

enum class PlatformKind { Android = 3, IPhone, Desktop, WebPlayer };  // As the server numbers them.

// What the game runs on. Whoever changes it does so before the first frame.
struct ThisPlatform {
    explicit ThisPlatform(platform::World&);
    static ThisPlatform& Get();

    bool IsPhone() const { return kind == PlatformKind::Android || kind == PlatformKind::IPhone; }
    const char* Name() const;  // In the general configuration and the tables.

    PlatformKind kind = PlatformKind::Desktop;
    std::function<bool()> isNetworkThere;
    std::shared_ptr<GamingSdk> gaming = std::make_shared<GamingSdk>();
    std::shared_ptr<SocialSdk> social = std::make_shared<SocialSdk>();
    std::shared_ptr<ReportsSdk> reports = std::make_shared<ReportsSdk>();
    std::shared_ptr<AttributionSdk> attribution = std::make_shared<AttributionSdk>();
    std::shared_ptr<OfferwallSdk> offerwall = std::make_shared<OfferwallSdk>();
    std::shared_ptr<SupportSdk> support = std::make_shared<SupportSdk>();
};

}  // namespace client
