#pragma once

#include "platform/scene/Task.h"

#include <cstdint>
#include <string>
#include <vector>

// How the client learns where the game servers are. These tasks throw std::runtime_error when they fail.
namespace client {

Task Download(std::string url, std::string& body, std::function<void(float)> onProgress = nullptr);
std::string WithTimeStamp(const std::string& url);  // So that no cache answers.

// What the general configuration says to this platform and version.
struct GeneralParameters {
    static GeneralParameters FromJson(std::string_view text, std::string_view platformName = "VK");

    bool IsApprovalBuild = false;  // A store is still looking at it: it has servers and bundles of its own.
    std::vector<std::string> CurrentBalancers;
};

class Connect {
public:
    Task Init();  // Fetches the general configuration.
    const GeneralParameters& Parameters() const { return _parameters; }

    // Asks one balancer by chance, then the others in their order, until one names a server; the least loaded one is
    // given to the connection.
    Task RequestBalancers();

private:
    GeneralParameters _parameters;
};

}  // namespace client
