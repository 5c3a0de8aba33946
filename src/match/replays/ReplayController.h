#pragma once

#include "base/Namespaces.h"
#include "engine/core/Enumerations.h"
#include "protocol/Fwd.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace base {
class Description;
}
namespace engine {
class TimeRecord;
}

namespace client {

class BaseTeam;
class OpponentTeam;
struct Bonuses;
struct LastMatchInfo;
struct MatchForReplay;

// What the list of replays shows of one, without reading its file.
struct ReplayInfo {
    struct TshirtInfo {
        int Type = 0, PrimaryColor = 0, SecondaryColor = 0, TernaryColor = 0;

        vamra::Tshirt ToTshirt() const;
        void Describe(Description& d);
    };
    struct TeamInfo {
        int64_t Id = 0;
        std::string Name;
        int Country = 0;
        ReplayInfo::TshirtInfo TshirtInfo;
        int Score = 0, PenaltyScore = -1;

        void Describe(Description& d);
    };

    static constexpr const char* THIS_PLATFORM = "LinuxPlayer";
    int64_t ServerMoment() const;  // ServerTime in milliseconds since 1970.
    // A replay is generated anew, and an engine with other data makes another match of it, at times of the same score.
    bool WentLike(const engine::TimeRecord& lastTime) const;

    int Id = 0;
    std::string Name, Date, Time, Comments;  // Date and time as the device had them.
    int PlayerScore = 0, OpponentScore = 0;  // With the goals of a shoot-out.
    int PlayerPenaltyScore = -1, OpponentPenaltyScore = -1;
    TeamInfo PlayerTeam, OpponentTeam;
    int GeneratorVersion = 0;
    int MatchType = 0, MatchStateID = 0, MatchStateStage = 0, MatchStateTier = 0;
    std::string Server, Platform, UserId;
    int64_t ServerTime = 0;  // In 100 ns since the year 1, with bit 62 set for UTC.
    std::string Checksum;    // Of its file; the oldest entries have none.
    std::string Course;      // A digest of how the match went; nor this.

    void Describe(Description& d);
};

struct ReplaysInfo {
    std::vector<ReplayInfo> Replays;  // The oldest first.

    void Describe(Description& d);
};

// Records the match being played and keeps the last few on the device. Whatever goes wrong with its files is logged,
// and stops neither the login nor the end of a match.
class ReplayController {
public:
    explicit ReplayController(const std::filesystem::path& dataFolder);
    ~ReplayController();

    // The first time begins a new record.
    void AddTimeToReplay(const LastMatchInfo& match, engine::TimeNumber time, const BaseTeam& user,
                         const OpponentTeam& opponent, int64_t seed, float injuryCoef, const Bonuses& bonus);
    void SaveMatch(const engine::TimeRecord& lastTime);  // Nothing without a record.
    void CancelReplayMatch();

    const std::vector<ReplayInfo>& Replays();                            // Deletes those made for another match engine.
    std::shared_ptr<const MatchForReplay> LoadReplayById(int id) const;  // nullptr when it can't be read.
    void DeleteReplay(int id, bool save = true);
    void Clean();
    void SaveReplaysInfo() const;
    std::string ToJson() const;
    std::filesystem::path PathById(int id) const;

private:
    std::filesystem::path _pathToReplays;
    ReplaysInfo _replaysInfo;
    std::unique_ptr<MatchForReplay> _currentMatchReplay;
};

}  // namespace client
