/*
 * Joins clients to a game server in memory: each connection is a pair of byte strings that both
 * ends share. Connect makes the pair, the client's bytes wait there until Work hands them to the
 * server, and answers wait until the client calls Receive. An end that leaves sets a flag, and
 * Work then drops the line.
 */
#include "rig/LocalServer.h"

#include "server/link/Conversation.h"

#include <algorithm>
#include <deque>
#include <utility>

namespace client {

namespace {
// Owned by both ends together, so either may be destroyed first.
struct Wire {
    std::string toServer, toClient;
    bool clientLeft = false, serverLeft = false;
};

class ClientsEnd : public Socket {
public:
    explicit ClientsEnd(std::shared_ptr<Wire> wire) : _wire(std::move(wire)) {}
    ~ClientsEnd() override { _wire->clientLeft = true; }

    void Send(std::string bytes) override { _wire->toServer += bytes; }
    News Receive() override {
        News news{std::exchange(_wire->toClient, {}), {}};
        // Bytes written before the cut are still delivered, along with the news of it.
        if (_wire->serverLeft) news.end = "the line is cut";
        return news;
    }

private:
    std::shared_ptr<Wire> _wire;
};
}  // namespace

class LocalServer::Line : public server::Conversation {
public:
    using Conversation::Conversation;
    ~Line() override {
        wire->serverLeft = true;
        _game.Leave(*this);
    }

    void Close() override { wire->serverLeft = true; }
    void Cut() override { wire->serverLeft = true; }
    bool IsListening() const override { return !wire->serverLeft; }
    void Write(std::string packet) override {
        if (IsListening()) wire->toClient += packet;
    }

    const std::shared_ptr<Wire> wire = std::make_shared<Wire>();

    struct Letter {
        double arrival;
        std::string bytes;
    };
    std::deque<Letter> onTheirWay;
};

LocalServer::LocalServer(std::filesystem::path folder, const tables::TableSource& tables)
    : _folder(std::move(folder)), _tables(tables) {
    Restart();
}

LocalServer::~LocalServer() = default;

std::unique_ptr<Socket> LocalServer::Connect() {
    return std::make_unique<ClientsEnd>(_lines.emplace_back(std::make_unique<Line>(*_game))->wire);
}

void LocalServer::Work(double now, double delay) {
    for (const auto& line : _lines) {
        auto& letters = line->onTheirWay;
        // All that came since the last call travels as one letter: sent at 10 with a delay of 0.5,
        // it is received by the first call at 10.5 or later.
        if (std::string bytes = std::exchange(line->wire->toServer, {}); !bytes.empty())
            letters.push_back({now + delay, std::move(bytes)});
        for (; !letters.empty() && letters.front().arrival <= now; letters.pop_front())
            line->Receive(std::move(letters.front().bytes));
    }
    // Lines are removed only after the loop, since receiving may cut one while it is being walked
    // over.
    std::erase_if(_lines, [](const auto& line) { return line->wire->clientLeft || line->wire->serverLeft; });
}

bool LocalServer::IsQuiet() const {
    return std::ranges::all_of(_lines, [](const auto& line) {
        return line->wire->toServer.empty() && line->onTheirWay.empty() && line->wire->toClient.empty();
    });
}

void LocalServer::Restart() {
    // Each line takes leave of the game in its destructor, so the lines must go while the old game
    // still exists.
    _lines.clear();
    _game = std::make_unique<server::Game>(_folder, _tables, Outlives::PROCESS);
}

server::Session& LocalServer::Player() const {
    // A line without a club is connected but not logged in.
    for (const auto& line : _lines)
        if (line->club) return *line;
    throw std::runtime_error("nobody is logged in");
}

}  // namespace client
