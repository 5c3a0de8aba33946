#pragma once

#include "base/Event.h"
#include "protocol/Fwd.h"

#include <memory>
#include <vector>

namespace client {

// Decides after the log-in which club the player gets: a new one, this device's, or one of his choice among those that
// his accounts lead to. It installs the profile that the server then sends. One for each start-up.
class SFSProfileRoster : public Target {
public:
    SFSProfileRoster();
    ~SFSProfileRoster() override;

    void SelectProfile(const vamra::SocialAccounts& accounts);
    // The player must choose among these, or a new club when the second value says that this device has none.
    Event<const std::vector<vamra::AuthTypeProfileLink>&, bool> OnChoiceNeeded;
    void OnProfileChosen(const vamra::AuthTypeProfileLink& link);  // One of the type NONE: a new club.

    // Whether this kind of log-in is in use on the device.
    static bool GetAuthType(common::AuthType type);
    static void SetAuthType(common::AuthType type, bool enable);
    static std::string GetEmail();  // Of the account that is signed in, if any.
    static void DebugShutdownAllServices();

private:
    void RequestDevicesProfile(bool exists);
    void UpdateProfile(const std::shared_ptr<vamra::Profile>& profile);

    std::vector<vamra::AuthTypeProfileLink> _allProfileLink;
};

}  // namespace client
