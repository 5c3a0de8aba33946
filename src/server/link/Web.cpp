#include "server/link/Web.h"

#include "base/Log.h"
#include "base/Namespaces.h"
#include "base/Text.h"

#include <strings.h>
#include <asio/read.hpp>
#include <asio/read_until.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>
#include <memory>

namespace server {

using asio::ip::tcp;

namespace {
constexpr size_t longestRequest = 8192, longestForm = 512 << 10;

class WebRequest : public std::enable_shared_from_this<WebRequest> {
public:
    WebRequest(tcp::socket socket, const PageSource& pages)
        : _socket(std::move(socket)), _timer(_socket.get_executor()), _pages(pages) {}

    void Start(std::chrono::milliseconds patience) {
        _timer.expires_after(patience);
        _timer.async_wait([self = shared_from_this()](std::error_code error) {
            if (error) return;
            Log(LogLevel::Warning, "closed a web request: the client is too slow");
            self->_socket.close(error);
        });
        asio::async_read_until(_socket, asio::dynamic_buffer(_asked, longestRequest), "\r\n\r\n",
                               [self = shared_from_this()](std::error_code error, size_t head) {
                                   if (error == asio::error::make_error_code(asio::error::not_found))
                                       Log(LogLevel::Warning, "closed a web request: it is too long");
                                   if (error) return self->End();
                                   self->_asked.starts_with("POST /") ? self->ReadForm(head) : self->Answer();
                               });
    }

private:
    void ReadForm(size_t head) {
        constexpr std::string_view LENGTH = "content-length:", ORIGIN = "origin:";
        std::optional<int64_t> length;
        for (const std::string_view field : Split(std::string_view(_asked).substr(0, head), '\n')) {
            if (strncasecmp(field.data(), LENGTH.data(), LENGTH.size()) == 0)
                length = ReadInteger(field.substr(LENGTH.size()));
            if (strncasecmp(field.data(), ORIGIN.data(), ORIGIN.size()) == 0) {
                Log(LogLevel::Warning, "closed a web request: a page in a browser has sent it");
                return End();
            }
        }
        if (!length || *length < 0 || static_cast<size_t>(*length) > longestForm) {
            Log(LogLevel::Warning, "closed a web request: its form is too long, or does not say how long");
            return End();
        }
        _form = _asked.substr(head, *length);
        const size_t arrived = _form.size();
        _form.resize(*length);
        asio::async_read(
            _socket, asio::buffer(_form) + arrived,
            [self = shared_from_this()](std::error_code error, size_t) { error ? self->End() : self->Answer(); });
    }
    void Answer() {
        std::string_view line = std::string_view(_asked).substr(0, _asked.find("\r\n"));
        std::optional<std::string> body;
        if (line.starts_with("GET /") || line.starts_with("POST /")) {
            line.remove_prefix(line.find('/'));
            line = line.substr(0, line.find(' '));
            const size_t mark = line.find('?');
            const auto query = mark == line.npos ? std::string_view() : line.substr(mark + 1);
            try {
                body = _pages(std::string(line.substr(0, mark)), std::string(query), _form);
            } catch (const std::exception&) { LogException("web request"); }
        }
        _answer = std::string(body ? "HTTP/1.1 200 OK" : "HTTP/1.1 404 Not Found") +
                  "\r\nConnection: close\r\nContent-Length: " + std::to_string(body ? body->size() : 0) + "\r\n\r\n";
        if (body) _answer += *body;
        asio::async_write(_socket, asio::buffer(_answer),
                          [self = shared_from_this()](std::error_code, size_t) { self->End(); });
    }
    void End() {
        std::error_code ignored;
        _timer.cancel();
        _socket.shutdown(tcp::socket::shutdown_both, ignored);
    }

    tcp::socket _socket;
    asio::steady_timer _timer;
    const PageSource& _pages;
    std::string _asked, _form, _answer;
};
}  // namespace

Door::Welcome WebRequests(PageSource pages, std::chrono::milliseconds patience) {
    return [pages = std::move(pages), patience](tcp::socket socket) {
        const auto request = std::make_shared<WebRequest>(std::move(socket), pages);
        request->Start(patience);
        return request;
    };
}

}  // namespace server
