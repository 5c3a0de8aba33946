#include "server/link/Pages.h"

#include "base/Files.h"

namespace server {

namespace {
constexpr std::string_view ASSETS = "/assets/";

// Each step of the path must be a plain name, so that nobody reads outside the folder.
std::optional<std::string> FileBelow(std::filesystem::path path, std::string_view names) {
    while (!names.empty()) {
        const auto name = names.substr(0, names.find('/'));
        if (!IsPlainFileName(name)) return std::nullopt;
        path /= name;
        names.remove_prefix(std::min(names.size(), name.size() + 1));
    }
    return ReadFileIfThere(path);
}
}  // namespace

std::optional<std::string> Pages::At(const std::string& path) const {
    const std::string address = "http://127.0.0.1:" + std::to_string(webPort);
    if (path == "/config") {
        std::string platforms;
        for (const std::string name : {"VK", "Android", "iOS"})
            platforms += (platforms.empty() ? R"({"PlatformName":")" : R"(,{"PlatformName":")") + name +
                         R"(","DefaultBalancers":{"Balancers":[{"Url":")" + address +
                         R"(/balancer"}],"NewsUrl":""},"ApprovalBalancers":{"Balancers":[],"NewsUrl":"","Version":0}})";
        return R"({"SFSBalancers":[)" + platforms + "]}";
    }
    if (path == "/balancer")
        return R"({"Balancers":[{"Address":"127.0.0.1","Port":)" + std::to_string(socketPort) + R"(,"Load":0.1}]})";
    if (path.starts_with(ASSETS)) return FileBelow(bundles, std::string_view(path).substr(ASSETS.size()));
    return std::nullopt;
}

}  // namespace server
