#pragma once

#include "engine/core/TimeRecord.h"
#include "rig/AutoMatch.h"
#include "rig/HeadlessClient.h"
#include "rig/ServerProcess.h"

#include <map>
#include <optional>

namespace client {

struct ReplayInfo;

// A point that a league match passes.
struct MatchStep {
    const char* name;
    MatchPhase phase;
    size_t times;         // Generated so far.
    const char* request;  // Sent to get here; nullptr for none.
};
std::span<const MatchStep> MatchSteps();

// The client has stopped with a message; this is its text's key.
struct StoppedByPopup : std::runtime_error {
    using runtime_error::runtime_error;
};

// A player's way through the game: the real client, and the server in another process, both with their files in one
// folder. Each call returns when its step is done, and throws std::runtime_error when it can't be.
class Journey {
public:
    enum class Server { OWN, GIVEN };  // The latter by the environment.
    explicit Journey(std::filesystem::path folder, Server server = Server::OWN);

    void StartClient();  // Kills the one that runs. Up to the main scene, or into an unfinished match.
    void FoundClub();
    void SaveBestLineup();
    void FindBots();

    void PlayUntil(const MatchStep& step);  // Asks for the match if there is none.
    void PlayToTheEnd();
    void WatchReplay();
    bool ReportReplay();      // False when the client says that it failed.
    void GoOnAfterFailure();  // Lets the match run into the lost connection, and confirms the popup.
    void ConfirmPopup();
    void LookAround(int windows);  // Opens some by chance, one after the other.
    void Await(const std::string& what, const std::function<bool()>& done);

    std::string Score() const;
    std::string Digest() const;    // Of the halves. One that differs when it is generated again throws at once.
    std::string Holdings() const;  // All that a match changes, as the client has it.
    void RequireNoProblems() const;
    const ReplayInfo& OnlyReplay() const;

    std::optional<ServerProcess> server;

private:
    void AwaitScene();
    void Act();
    void NoteTimes();

    std::filesystem::path _folder;
    std::optional<HeadlessClient> _client;
    std::optional<AutoMatch> _user;
    size_t _timesNoted = 0;
    bool _loadsViewer = false;
    int64_t _opponent = 0;
    std::map<engine::TimeNumber, std::string> _digests;
    engine::Scores _score;
};

}  // namespace client
