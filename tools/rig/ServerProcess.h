#pragma once

#include <sys/types.h>
#include <filesystem>
#include <string>
#include <vector>

namespace client {

// The game server in a process of its own, which ends with this object or this program. Clients that are made from now
// on find it. What goes wrong throws std::runtime_error.
class ServerProcess {
public:
    explicit ServerProcess(const std::filesystem::path& folder, std::vector<std::string> options = {});
    ServerProcess(const ServerProcess&) = delete;
    ~ServerProcess() { Kill(); }

    void Kill();   // Without any warning.
    void Start();  // Again, at the same address.

    void PlayFault(const std::string& fault) const { Control("fault?" + fault); }  // See server/link/Faults.h.
    void ClearFaults() const { Control("no-faults"); }
    void Advance(int seconds) const { Control("advance?" + std::to_string(seconds)); }  // Until it is killed.

private:
    void Control(const std::string& order) const;

    std::vector<std::string> _arguments;
    std::string _port = "0";
    pid_t _process = 0;
};

}  // namespace client
