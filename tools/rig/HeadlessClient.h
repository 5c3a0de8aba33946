#pragma once

#include "base/Log.h"
#include "startup/Program.h"

#include <functional>
#include <string>
#include <vector>

namespace client {

class PopupInfoWindow;

// The real client with its real start-up, over the network and without a window. It accepts the terms of use. The
// match's scene is an empty one, so that an AutoMatch can be the viewer. To kill it, destroy it: it says no goodbye.
//
//   TemporaryFolder folder;
//   ServerProcess server(folder.Path() / "server");
//   HeadlessClient client(folder.Path());
//   client.RunUntilScene("Main");
class HeadlessClient {
public:
    explicit HeadlessClient(const std::filesystem::path& folder);

    // Frames in real time, as fast as they come; false when the seconds are over first. With a `pace` of 100 the
    // client's clock runs a hundred times as fast, and so do its time limits.
    bool RunUntil(const std::function<bool()>& done, double seconds = 20, double pace = 1);
    bool RunUntilScene(const std::string& name, double seconds = 20);  // Ends early at a popup about a failure.
    std::string RunUntilPopup(double pace = 1);                        // About a failure: its text's key, or nothing.
    void ConfirmPopup();

    std::string Scene();

    std::vector<std::string> log;
    std::vector<std::string> problems;  // Logged errors and exceptions.

private:
    struct FormerLog {
        ~FormerLog() { SetLogSink(std::move(sink)); }
        LogSink sink;
    } _formerLog;
    Program _program;
};

}  // namespace client
