#include "platform/net/Web.h"

#include <gtest/gtest.h>
#include <asio.hpp>
#include <thread>

namespace platform {
namespace {

// Answers each request with what its path stands for, and never the one for "/silent".
class SmallServer {
public:
    SmallServer() : _thread([this] { Run(); }) {}
    ~SmallServer() {
        _ends = true;
        asio::ip::tcp::socket knock(_io);
        knock.connect(_acceptor.local_endpoint());
        _thread.join();
    }
    std::string Url(const std::string& path) const {
        return "http://127.0.0.1:" + std::to_string(_acceptor.local_endpoint().port()) + path;
    }
    std::string asked;  // The last request's first line.

private:
    void Run() {
        std::vector<asio::ip::tcp::socket> silent;
        for (;;) {
            auto client = _acceptor.accept();
            if (_ends) return;
            std::string request;
            std::error_code error;
            asio::read_until(client, asio::dynamic_buffer(request), "\r\n\r\n", error);
            asked = request.substr(0, request.find("\r\n"));
            if (request.starts_with("GET /silent")) {
                silent.push_back(std::move(client));
                continue;
            }
            const std::string status = request.starts_with("GET /missing") ? "404 Not Found" : "200 OK";
            const std::string body(request.starts_with("GET /large") ? 3'000'000 : 3, 'x');
            asio::write(client,
                        asio::buffer("HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " +
                                     std::to_string(body.size()) + "\r\n\r\n" + body),
                        error);
        }
    }
    asio::io_context _io;
    asio::ip::tcp::acceptor _acceptor{_io, {asio::ip::address_v4::loopback(), 0}};
    std::atomic<bool> _ends = false;
    std::thread _thread;
};

class WebTest : public testing::Test {
protected:
    std::shared_ptr<const WebRequest> Ask(const std::string& path, const WebLimits& limits = {}) {
        const auto request = world.Shared<Web>().Get(server.Url(path), limits);
        for (int i = 0; i < 5000 && !request->isDone; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            world.Frame(0.001);
        }
        EXPECT_TRUE(request->isDone) << path;
        return request;
    }
    SmallServer server;
    World world;
};

TEST_F(WebTest, BringsTheAnswerBetweenFrames) {
    const auto request = world.Shared<Web>().Get(server.Url("/a b?Zoë"));
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_FALSE(request->isDone);
    for (int i = 0; i < 5000 && !request->isDone; ++i) {
        world.Frame(0);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(request->body, "xxx");
    EXPECT_EQ(request->error, "");
    EXPECT_EQ(request->progress, 1);
    EXPECT_EQ(server.asked, "GET /a%20b?Zo%C3%AB HTTP/1.1");

    EXPECT_EQ(Ask("/large")->body.size(), 3'000'000u);
}

TEST_F(WebTest, EveryFailureHasItsReason) {
    EXPECT_NE(Ask("/missing")->error.find("404"), std::string::npos);
    EXPECT_NE(Ask("/large", {.largest = 1000})->error, "");
    EXPECT_NE(Ask("/silent", {.idleSeconds = 1})->error, "");
    const auto nobody = world.Shared<Web>().Get("file:///etc/passwd");
    for (int i = 0; i < 5000 && !nobody->isDone; ++i) {
        world.Frame(0);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_NE(nobody->error, "");
    EXPECT_EQ(nobody->body, "");
}

TEST_F(WebTest, OneThatNobodyHoldsIsGivenUp) {
    world.Shared<Web>().Get(server.Url("/silent"), {.idleSeconds = 100});
    world.Frame(0);
    EXPECT_EQ(Ask("/next")->body, "xxx");
}  // Ends at once, too.

}  // namespace
}  // namespace platform
