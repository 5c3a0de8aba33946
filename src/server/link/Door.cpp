/*
 * Opens the listening socket and accepts connections on it, one pending accept after another. A
 * new socket is kept only if the process at its other end runs under this user, which the kernel
 * is asked by netlink and, failing that, by its table of sockets. Then it goes to the Welcome
 * callback, and the door remembers it weakly, just to count it.
 */
#include "server/link/Door.h"

#include "base/Log.h"
#include "base/Namespaces.h"

#include <arpa/inet.h>
#include <linux/inet_diag.h>
#include <linux/netlink.h>
#include <linux/sock_diag.h>
#include <unistd.h>
#include <cstring>
#include <fstream>

namespace server {

namespace {
constexpr size_t MOST_AT_A_DOOR = 32;

using Endpoint = asio::ip::tcp::endpoint;

// Who has the socket at `end`; nullopt: nobody has, or the kernel was built without the answer.
std::optional<uid_t> UserAt(const Endpoint& end, const Endpoint& farEnd) {
    // Netlink wants addresses and ports in network order, while to_uint gives the host's.
    const auto address = [](const Endpoint& of) { return htonl(of.address().to_v4().to_uint()); };
    struct {
        nlmsghdr head;
        inet_diag_req_v2 wanted;
    } question{};
    question.head = {sizeof question, SOCK_DIAG_BY_FAMILY, NLM_F_REQUEST, 0, 0};
    question.wanted = {AF_INET, IPPROTO_TCP, 0, 0, ~0u, {}};
    // The socket is named from its owner's side: its own port and address first, then the far
    // ones.
    question.wanted.id = {htons(end.port()),
                          htons(farEnd.port()),
                          {address(end)},
                          {address(farEnd)},
                          0,
                          {INET_DIAG_NOCOOKIE, INET_DIAG_NOCOOKIE}};
    struct {
        nlmsghdr head;
        inet_diag_msg found;
    } answer{};
    const int kernel = socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC, NETLINK_SOCK_DIAG);
    // A longer reply is cut to the size of the struct, so a full size means that both parts are
    // there; an error has another type. If no socket could be made, send fails and the result is
    // nullopt.
    const bool isAnswered = send(kernel, &question, sizeof question, 0) > 0 &&
                            recv(kernel, &answer, sizeof answer, 0) == sizeof answer &&
                            answer.head.nlmsg_type == SOCK_DIAG_BY_FAMILY;
    close(kernel);
    return isAnswered && answer.found.idiag_inode ? std::optional(answer.found.idiag_uid) : std::nullopt;
}

// Every kernel lists all sockets, but that takes milliseconds.
std::optional<uid_t> UserInTable(const Endpoint& other, const Endpoint& own) {
    std::ifstream table("/proc/net/tcp");
    for (std::string line; std::getline(table, line);) {
        unsigned address, port, farPort, user;
        unsigned long inode;  // 0 for one that is closed, whose user reads as root.
        if (std::sscanf(line.c_str(), "%*s %x:%x %*x:%x %*s %*s %*s %*s %u %*s %lu", &address, &port, &farPort, &user,
                        &inode) == 5 &&
            ntohl(address) == other.address().to_v4().to_uint() && port == other.port() && farPort == own.port() &&
            inode)
            return user;
    }
    return std::nullopt;
}

bool IsOwnUser(const asio::ip::tcp::socket& socket) {
    std::error_code gone, closed;
    const Endpoint other = socket.remote_endpoint(gone), own = socket.local_endpoint(closed);
    if (gone || closed) return false;
    if (const auto user = UserAt(other, own)) return *user == geteuid();
    // Our own end surely exists, so an answer about it shows that the kernel supports the
    // question.
    if (UserAt(own, other)) return false;  // The kernel can tell: the other end is closed.
    // A row is skipped when others go while the list is read.
    for (int attempt = 0; attempt < 3; ++attempt)
        if (const auto user = UserInTable(other, own)) return *user == geteuid();
    return false;
}
}  // namespace

int Listen(uint16_t port) {
    const sockaddr_in address{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}};
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), yes = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (bind(listener, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0 &&
        listen(listener, SOMAXCONN) == 0)
        return listener;
    // Taken before close, which may change errno.
    const std::string reason = std::strerror(errno);
    close(listener);
    throw std::runtime_error("port " + std::to_string(port) + ": " + reason);
}

// Gives the real port when Listen was asked for port 0.
uint16_t PortOf(int listener) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

Door::Door(asio::io_context& io, int listener, Welcome welcome)
    : _acceptor(io, asio::ip::tcp::v4(), listener), _welcome(std::move(welcome)) {
    Accept();
}

void Door::Accept() {
    _acceptor.async_accept([this](std::error_code error, asio::ip::tcp::socket socket) {
        // Comes when the acceptor is closed or destroyed, so the door may be gone and must not be
        // touched.
        if (error == asio::error::operation_aborted) return;
        // The next accept is set up before the checks, so that no refusal stops the door.
        Accept();
        if (error) return;
        if (!IsOwnUser(socket)) return Log(LogLevel::Info, "closed a connection: it is not this user's");
        std::erase_if(_open, [](const auto& connection) { return connection.expired(); });
        // Ended connections were just removed, and each accept adds one at most, so the count
        // cannot jump past the limit. Returning destroys the socket, which closes it.
        if (_open.size() == MOST_AT_A_DOOR) return Log(LogLevel::Warning, "closed a connection: there are too many");
        _open.push_back(_welcome(std::move(socket)));
    });
}

}  // namespace server
