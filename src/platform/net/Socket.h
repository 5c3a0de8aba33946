#pragma once

#include "base/Namespaces.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace platform {

class World;

// A stream of bytes to a server and back. Nothing here waits; it is closed with its end.
class Socket {
public:
    virtual ~Socket() = default;

    virtual void Send(std::string bytes) = 0;  // Also while it is still connecting.

    struct News {
        std::string bytes;
        std::optional<std::string> end;  // Why nothing will come after these bytes.
    };
    virtual News Receive() = 0;  // What came since the last call.
};

// Opens sockets, each with a thread of its own: `world.Shared<Sockets>()`.
class Sockets {
public:
    explicit Sockets(World&);

    std::unique_ptr<Socket> Open(const std::string& host, uint16_t port) const { return _source(host, port); }

    // Where they come from, if not from the network.
    using Source = std::function<std::unique_ptr<Socket>(const std::string& host, uint16_t port)>;
    void SetSource(Source source) { _source = std::move(source); }

private:
    Source _source;
};

}  // namespace platform
