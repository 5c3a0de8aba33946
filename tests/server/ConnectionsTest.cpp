/*
 * Runs a real server in a second thread and sends raw bytes to its web port and its socket port
 * over loopback. Each question has a connection of its own and is read until the server closes it,
 * so an empty answer means a close without a word. The socket port is learned from the balancer's
 * answer, and at the end the server has to stop before its thread can be joined.
 */
#include "base/Files.h"
#include "base/Text.h"
#include "protocol/socket/Packet.h"
#include "server/link/Server.h"
#include "tests/server/Player.h"

#include <gmock/gmock.h>
#include <sys/fsuid.h>
#include <asio/read.hpp>
#include <asio/write.hpp>
#include <thread>

// Whatever somebody sends to the port, the server goes on for the others.
TEST_F(GameTest, ANonsensicalLineIsClosed) {
    // The short patience keeps the unfinished requests below from holding up the test, as ask
    // waits until the connection is closed.
    server::Server server({.folder = folder, .control = true, .patience = std::chrono::milliseconds(300)}, Tables());
    std::thread thread([&] { server.Run(); });
    asio::io_context io;
    const auto ask = [&](uint16_t port, const std::string& bytes) {
        asio::ip::tcp::socket socket(io);
        socket.connect({asio::ip::address_v4::loopback(), port});
        std::string answer;
        std::error_code end;
        // The error is taken and ignored, since the server may close before everything is written.
        // What has arrived until then still counts.
        asio::write(socket, asio::buffer(bytes), end);
        asio::read(socket, asio::dynamic_buffer(answer), end);
        return answer;
    };
    const std::string balancer = ask(server.WebPort(), "GET /balancer?1 HTTP/1.1\r\n\r\n");
    const size_t port = balancer.find("\"Port\":");
    ASSERT_NE(port, std::string::npos) << balancer;
    // Skips the 7 characters of "Port": with its quotes and colon. The conversion stops at the
    // first character that is no digit.
    const auto socketPort = static_cast<uint16_t>(std::stoi(balancer.substr(port + 7)));

    EXPECT_EQ(ask(socketPort, "GET / HTTP/1.1\r\n\r\n"), "");
    EXPECT_EQ(ask(socketPort, std::string("\x88\x7f\xff\xff\xff", 5)), "") << "a length that lies";
    EXPECT_EQ(ask(socketPort, protocol::WritePacket({protocol::SocketAction::Login, {}}, {})), "")
        << "without a handshake";
    // The length is given because the bytes contain a zero, at which a plain literal would end.
    EXPECT_EQ(ask(socketPort, std::string("\x80\x10\x00\x12", 4)), "") << "half a packet, then nothing";
    EXPECT_EQ(ask(server.WebPort(), "GET /bal"), "");
    EXPECT_THAT(ask(server.WebPort(), "GET /assets/../server HTTP/1.1\r\n\r\n"), testing::HasSubstr("404"));
    EXPECT_THAT(ask(server.WebPort(), "GET /control/advance?x HTTP/1.1\r\n\r\n"), testing::HasSubstr("404"));
    EXPECT_THAT(ask(server.WebPort(), "GET /control/advance?5 HTTP/1.1\r\n\r\n"), testing::HasSubstr("200"));

    // The announced length is separate from the form, so that the two can disagree.
    const auto post = [&](const std::string& form, size_t length) {
        return ask(server.WebPort(),
                   base::Format("POST /support/post.php HTTP/1.1\r\nContent-Length: {0}\r\n\r\n", length) + form);
    };
    // The 40,000 letters A are base64 for 30,000 zero bytes, and the escaped "+/8=" gives the
    // bytes fb and ff. The path in the file name has no effect: the report is stored under its
    // number.
    const std::string report =
        "filename=..%2F..%2Fescaped&content=" + std::string(40'000, 'A') + "%2B%2F8%3D&time=&descr=aGk%3D";
    EXPECT_THAT(post(report, report.size()), testing::EndsWith("OK 1"));
    EXPECT_EQ(base::ReadFile(folder / "reports" / "1.replay"), std::string(30'000, '\0') + "\xfb\xff");
    EXPECT_THAT(post("content=!", 9), testing::HasSubstr("ERROR"));
    EXPECT_THAT(
        ask(server.WebPort(), "GET /support/post.php?" + report.substr(40'000) + "&content=AAAA HTTP/1.1\r\n\r\n"),
        testing::HasSubstr("ERROR"))
        << "any page in a browser can ask for a picture there";
    EXPECT_EQ(
        ask(server.WebPort(), "POST /support/post.php HTTP/1.1\r\nOrigin: http://a\r\nContent-Length: 1\r\n\r\n1"), "");
    EXPECT_EQ(post("content=AAAA", 1 << 30), "");
    EXPECT_EQ(post("content=AAAA", 100), "") << "the rest never comes";

    if (geteuid() == 0) {  // Nobody else can make a socket as another user.
        // On Linux this changes only the calling thread, so the server keeps its own user while
        // new sockets here belong to another.
        setfsuid(65534);
        EXPECT_EQ(ask(server.WebPort(), "GET /balancer?1 HTTP/1.1\r\n\r\n"), "");
        const auto handshake = protocol::WritePacket({protocol::SocketAction::Handshake, {}}, {});
        EXPECT_EQ(ask(socketPort, handshake), "");
        setfsuid(0);
        // The same handshake is answered once the user is back, so it was the user that was
        // refused above.
        EXPECT_NE(ask(socketPort, handshake), "");
    }

    server.Stop();
    // The thread uses the server by reference and must have ended before the server is destroyed.
    thread.join();
}
