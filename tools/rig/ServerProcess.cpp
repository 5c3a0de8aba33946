/*
 * Runs the server as a child process, learns its address from the first line it prints, and sends
 * it orders as small HTTP requests over loopback. The constructor fixes the arguments once; Start
 * adds the port, which is 0 at first and later the one reported, so a restart asks for the same
 * port. Control needs a Start that has succeeded, since it connects to that port.
 */
#include "rig/ServerProcess.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <stdexcept>
#include <utility>

namespace client {

namespace {
std::string ReadLineAndClose(int file) {
    std::string line;
    for (char letter; read(file, &letter, 1) == 1 && letter != '\n';) line += letter;
    close(file);
    return line;
}
}  // namespace

ServerProcess::ServerProcess(const std::filesystem::path& folder, std::vector<std::string> options)
    : _arguments{std::filesystem::read_symlink("/proc/self/exe").replace_filename("tovik-server"), "--control",
                 "--no-tutorial", "--folder", folder} {
    _arguments.insert(_arguments.end(), options.begin(), options.end());
    Start();
}

void ServerProcess::Start() {
    Kill();
    std::vector<const char*> arguments;
    for (const std::string& argument : _arguments) arguments.push_back(argument.c_str());
    arguments.insert(arguments.end(), {"--port", _port.c_str(), nullptr});
    int output[2];
    if (pipe2(output, O_CLOEXEC) != 0 || (_process = fork()) < 0) throw std::runtime_error("no process for the server");
    if (_process == 0) {
        // The signal comes when the thread that forked ends, and the setting outlives execv.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        dup2(output[1], STDOUT_FILENO);
        close_range(STDERR_FILENO + 1, ~0u, 0);  // A client's socket must close when the client closes it.
        execv(arguments.front(), const_cast<char**>(arguments.data()));
        _exit(1);
    }
    // The write end must be closed here too, or the read below would wait for ever on a child that
    // dies without printing a line.
    close(output[1]);
    const std::string address = ReadLineAndClose(output[0]);
    if (address.empty()) throw std::runtime_error(_arguments.front() + " did not start");
    _port = address.substr(address.find(':') + 1);
    setenv("TOVIK_SERVER", address.c_str(), 1);
}

void ServerProcess::Kill() {
    if (_process <= 0) return;
    kill(_process, SIGKILL);
    // Waiting reaps the child; the zeroed id makes a second Kill do nothing.
    waitpid(std::exchange(_process, 0), nullptr, 0);
}

void ServerProcess::Control(const std::string& order) const {
    const sockaddr_in address{AF_INET, htons(static_cast<uint16_t>(std::stoi(_port))), {htonl(INADDR_LOOPBACK)}, {}};
    const std::string request = "GET /control/" + order + " HTTP/1.1\r\n\r\n";
    const int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0)
        send(line, request.data(), request.size(), MSG_NOSIGNAL);
    // After a failed connect the read fails as well, so the line is empty and this throws.
    if (!ReadLineAndClose(line).starts_with("HTTP/1.1 200"))
        throw std::runtime_error("the server did not take " + order);
}

}  // namespace client
