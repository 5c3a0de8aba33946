#include "app/connection/Connect.h"

#include "app/Game.h"
#include "app/InternalSettings.h"
#include "app/connection/SFSVamraConnection.h"
#include "app/services/Platform.h"
#include "base/Date.h"
#include "base/Json.h"
#include "base/Random.h"
#include "platform/net/Web.h"

namespace client {

namespace {
struct BalancerParams {
    std::string Url;
    void Describe(Description& d) { d.FIELDS(Url); }
};
struct BalancersParams {
    std::vector<BalancerParams> Balancers;
    int Version = 0;
    void Describe(Description& d) { d.FIELDS(Balancers, Version); }
};
struct Platform {
    std::string PlatformName;
    BalancersParams DefaultBalancers, ApprovalBalancers;
    void Describe(Description& d) { d.FIELDS(PlatformName, DefaultBalancers, ApprovalBalancers); }
};
struct Configuration {
    std::vector<Platform> SFSBalancers;
    void Describe(Description& d) { d.FIELDS(SFSBalancers); }
};

struct Balancer {
    std::string Address;
    int Port = 0;
    double Load = 0;
    void Describe(Description& d) { d.FIELDS(Address, Port, Load); }
};
struct BalancerChooser {
    std::vector<Balancer> Balancers;
    void Describe(Description& d) { d.FIELDS(Balancers); }
};

Balancer LeastLoaded(std::string_view answer) {
    auto servers = FromJson<BalancerChooser>(answer, "balancer").Balancers;
    std::erase_if(servers, [](const Balancer& server) {
        return server.Address.empty() || server.Port < 1 || server.Port > UINT16_MAX;
    });
    if (servers.empty()) throw std::runtime_error("the balancer names no server");
    return *std::ranges::min_element(servers, {}, &Balancer::Load);
}
}  // namespace

Task Download(std::string url, std::string& body, std::function<void(float)> onProgress) {
    const auto request = Game::World().Shared<Web>().Get(url);
    while (!request->isDone) {
        if (onProgress) onProgress(request->progress);
        co_await NextFrame();
    }
    if (!request->error.empty()) throw std::runtime_error(url + ": " + request->error);
    if (onProgress) onProgress(1);
    body = request->body;
}

std::string WithTimeStamp(const std::string& url) { return url + "?" + ToText(Now()); }

GeneralParameters GeneralParameters::FromJson(std::string_view text, std::string_view platformName) {
    const auto platforms = base::FromJson<Configuration>(text, "general configuration").SFSBalancers;
    const auto platform = std::ranges::find(platforms, platformName, &Platform::PlatformName);
    if (platform == platforms.end()) throw std::runtime_error("general configuration: nothing for this platform");
    GeneralParameters parameters;
    parameters.IsApprovalBuild = platform->ApprovalBalancers.Version == vamra::VERSION;
    for (const auto& balancer :
         (parameters.IsApprovalBuild ? platform->ApprovalBalancers : platform->DefaultBalancers).Balancers)
        parameters.CurrentBalancers.push_back(balancer.Url);
    return parameters;
}

Task Connect::Init() {
    const std::string url = WithTimeStamp(Game::InternalSettings().GetGeneralConfigURL());
    std::string text;
    co_await Download(url, text);
    _parameters = GeneralParameters::FromJson(text, ThisPlatform::Get().Name());
}

Task Connect::RequestBalancers() {
    std::vector<std::string> urls = _parameters.CurrentBalancers;
    if (!urls.empty()) {
        const auto first = urls.begin() + RandomInteger(0, static_cast<int>(urls.size()));
        std::rotate(urls.begin(), first, first + 1);
    }
    for (const std::string& balancer : urls) {
        try {
            const std::string url = WithTimeStamp(balancer);
            std::string answer;
            co_await Download(url, answer);
            const Balancer server = LeastLoaded(answer);
            Log(LogLevel::Info, Format("Balancer: {0} {1} {2}", server.Address, server.Port, server.Load));
            Game::SFSVamraConnection->ConnectionSetup(server.Address, static_cast<uint16_t>(server.Port));
            co_return;
        } catch (const std::runtime_error& error) { Log(LogLevel::Warning, error.what()); }
    }
    throw std::runtime_error("LobbyBalancer: Server was not chosen.");
}

}  // namespace client
