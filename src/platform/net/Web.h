#pragma once

#include "platform/scene/World.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace platform {

// What a request has brought so far. It changes between frames only.
struct WebRequest {
    std::string url;
    bool isDone = false;
    float progress = 0;  // From 0 to 1; it stays 0 while the server doesn't tell how much will come.
    std::string error;   // Why it failed: no server, a time limit, a status of 400 or above. Empty: it didn't.
    std::string body;    // When it is done.
};

struct WebLimits {
    long connectSeconds = 10;
    long idleSeconds = 15;  // Without anything coming.
    size_t largest = 256 << 20;
};

using WebForm = std::vector<std::pair<std::string, std::string>>;  // Names and values, in their order.

// Asks web servers, on a thread of its own: `world.Shared<Web>()`. In a task:
//
//   const auto request = GetWorld().Shared<Web>().Get(url);
//   const auto isDone = [&request] { return request->isDone; };
//   co_await Until(isDone);
//
// A request that nobody holds any more is given up.
class Web {
public:
    explicit Web(World& world);
    ~Web();

    // Signs that an address cannot have are escaped.
    std::shared_ptr<const WebRequest> Get(const std::string& url, const WebLimits& limits = {});
    std::shared_ptr<const WebRequest> Post(const std::string& url, const WebForm& form, const WebLimits& limits = {});

    // Who answers at once, in place of the network; nullopt: there is no such page. Only a post has a form.
    using Source = std::function<std::optional<std::string>(const std::string& url, const std::string& form)>;
    void SetSource(Source source) { _source = std::move(source); }

private:
    class Worker;
    std::shared_ptr<const WebRequest> Send(const std::string& url, std::string form, const WebLimits& limits);

    Source _source;
    std::unique_ptr<Worker> _worker;  // Its thread runs from the first request on.
};

std::string EscapeUrl(std::string_view url);

// Whether there is any network, if only that of the machine itself.
bool IsNetworkThere();

}  // namespace platform
