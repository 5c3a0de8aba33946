#include "platform/net/Web.h"

#include "base/Text.h"

#include <curl/curl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <algorithm>
#include <atomic>
#include <list>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <vector>

namespace platform {

namespace {
struct Transfer {
    std::shared_ptr<WebRequest> request;  // Main thread only.
    std::string url, form;
    WebLimits limits;
    std::atomic<bool> abandoned = false;

    std::mutex mutex;  // For what both threads see.
    float progress = 0;
    bool done = false;
    std::string error, body;

    CURL* curl = nullptr;  // Worker only, like all below.
    std::string received;
    char errorText[CURL_ERROR_SIZE] = "";

    ~Transfer() { curl_easy_cleanup(curl); }
};

size_t Receive(char* data, size_t, size_t size, void* to) {
    auto& transfer = *static_cast<Transfer*>(to);
    if (transfer.received.size() + size > transfer.limits.largest) return 0;  // curl reports it as a write error.
    transfer.received.append(data, size);
    return size;
}
int ShowProgress(void* to, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
    auto& transfer = *static_cast<Transfer*>(to);
    if (total > 0) {
        const std::lock_guard lock(transfer.mutex);
        transfer.progress = static_cast<float>(static_cast<double>(now) / static_cast<double>(total));
    }
    return transfer.abandoned;
}

std::string Escaped(std::string_view text, std::string_view allowed) {
    std::string escaped;
    for (const char c : text) {
        const bool plain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
        if (plain || allowed.find(c) != allowed.npos)
            escaped += c;
        else
            escaped += Format("%{0:X2}", static_cast<unsigned char>(c));
    }
    return escaped;
}

// No proxy leads back to the game server on this machine.
bool IsThisMachine(std::string_view url) {
    return url.starts_with("http://127.0.0.1") || url.starts_with("http://localhost");
}

CURL* MakeHandle(Transfer& transfer) {
    CURL* curl = curl_easy_init();
    if (!curl) throw std::runtime_error("no memory for a web request");
    if (IsThisMachine(transfer.url)) curl_easy_setopt(curl, CURLOPT_PROXY, "");
    curl_easy_setopt(curl, CURLOPT_URL, transfer.url.c_str());
    if (!transfer.form.empty()) curl_easy_setopt(curl, CURLOPT_POSTFIELDS, transfer.form.c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(curl, CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, transfer.limits.connectSeconds);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, transfer.limits.idleSeconds);
    curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, transfer.errorText);
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, &Receive);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, &ShowProgress);
    curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &transfer);
    curl_easy_setopt(curl, CURLOPT_PRIVATE, &transfer);
    return curl;
}
}  // namespace

class Web::Worker {
public:
    Worker() : _multi(curl_multi_init()) {
        if (!_multi) throw std::runtime_error("no memory for web requests");
        _thread = std::thread([this] { Work(); });
    }
    ~Worker() {
        _ends = true;
        curl_multi_wakeup(_multi);
        _thread.join();
        curl_multi_cleanup(_multi);
    }

    void Add(std::shared_ptr<Transfer> transfer) {
        _all.push_back(transfer);
        {
            const std::lock_guard lock(_mutex);
            _new.push_back(std::move(transfer));
        }
        curl_multi_wakeup(_multi);
    }

    // Main thread, once a frame.
    void HandOver() {
        std::erase_if(_all, [](const std::shared_ptr<Transfer>& transfer) {
            WebRequest& request = *transfer->request;
            if (transfer->request.use_count() == 1) return transfer->abandoned = true;
            const std::lock_guard lock(transfer->mutex);
            request.progress = transfer->progress;
            if (!transfer->done) return false;
            request.error = std::move(transfer->error);
            request.body = std::move(transfer->body);
            return request.isDone = true;
        });
    }

private:
    void Work() {
        std::list<std::shared_ptr<Transfer>> running;
        while (!_ends) {
            for (auto& transfer : TakeNew()) {
                transfer->curl = MakeHandle(*transfer);
                curl_multi_add_handle(_multi, transfer->curl);
                running.push_back(std::move(transfer));
            }
            int active = 0, left = 0;
            curl_multi_perform(_multi, &active);
            while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
                if (message->msg != CURLMSG_DONE) continue;
                CURL* const curl = message->easy_handle;
                const CURLcode result = message->data.result;  // The message goes with the handle.
                curl_multi_remove_handle(_multi, curl);
                const auto transfer =
                    std::find_if(running.begin(), running.end(), [curl](const auto& t) { return t->curl == curl; });
                Finish(**transfer, result);
                running.erase(transfer);
            }
            curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
        }
        for (const auto& transfer : running) curl_multi_remove_handle(_multi, transfer->curl);
    }
    std::vector<std::shared_ptr<Transfer>> TakeNew() {
        const std::lock_guard lock(_mutex);
        return std::exchange(_new, {});
    }
    static void Finish(Transfer& transfer, CURLcode result) {
        const std::lock_guard lock(transfer.mutex);
        if (result != CURLE_OK) transfer.error = *transfer.errorText ? transfer.errorText : curl_easy_strerror(result);
        if (result == CURLE_OK) transfer.progress = 1;
        transfer.body = std::move(transfer.received);
        transfer.done = true;
    }

    CURLM* _multi;
    std::atomic<bool> _ends = false;
    std::mutex _mutex;
    std::vector<std::shared_ptr<Transfer>> _new;
    std::vector<std::shared_ptr<Transfer>> _all;  // Main thread only.
    std::thread _thread;
};

Web::Web(World& world) {
    static const CURLcode initialised = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (initialised != CURLE_OK) throw std::runtime_error(curl_easy_strerror(initialised));
    world.At(World::Step::INPUT, [this] {
        if (_worker) _worker->HandOver();
    });
}
Web::~Web() = default;

std::shared_ptr<const WebRequest> Web::Get(const std::string& url, const WebLimits& limits) {
    return Send(url, {}, limits);
}

std::shared_ptr<const WebRequest> Web::Post(const std::string& url, const WebForm& form, const WebLimits& limits) {
    std::string body;
    for (const auto& [name, value] : form)
        body += (body.empty() ? "" : "&") + Escaped(name, "-_.~") + "=" + Escaped(value, "-_.~");
    return Send(url, std::move(body), limits);
}

std::shared_ptr<const WebRequest> Web::Send(const std::string& url, std::string form, const WebLimits& limits) {
    if (_source) {
        const auto page = _source(url, form);
        return std::make_shared<WebRequest>(WebRequest{url, true, 1, page ? "" : "no such page", page.value_or("")});
    }
    auto transfer = std::make_shared<Transfer>();
    transfer->request = std::make_shared<WebRequest>();
    transfer->request->url = transfer->url = EscapeUrl(url);
    transfer->form = std::move(form);
    transfer->limits = limits;
    if (!_worker) _worker = std::make_unique<Worker>();
    std::shared_ptr<const WebRequest> request = transfer->request;
    _worker->Add(std::move(transfer));
    return request;
}

std::string EscapeUrl(std::string_view url) {
    // Besides letters and digits. "%" stays, as it begins what is escaped already.
    constexpr std::string_view allowed = "-_.!~*'();/?:@&=+$,#%[]";
    return Escaped(url, allowed);
}

bool IsNetworkThere() {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return true;  // Not known: let the request itself find out.
    bool any = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next) any = any || (one->ifa_addr && one->ifa_flags & IFF_UP);
    freeifaddrs(all);
    return any;
}

}  // namespace platform
