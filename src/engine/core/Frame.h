#pragma once

#include "engine/core/GameEvents.h"
#include "engine/core/InstantUnitState.h"
#include "engine/math/Coordinates.h"

#include <array>
#include <string>
#include <utility>
#include <vector>

namespace engine {

enum class CameraMode : int32_t { BALL, SCORED_PLAYER, REFEREE, PENALTY, MATCH_SUSPENDED };

struct UnitInfo {
    engine::Coords Coords;
    InstantUnitState State = InstantUnitState::RUN_STRAIGHT;
    double Stamina = 1;
    engine::Coords Sight;  // The point he looks at.
};

// Everybody on the pitch in one frame: the home team first, each team in its own order.
class FootballersInfo {
public:
    using Entry = std::pair<const Footballer*, UnitInfo>;

    void Reserve(size_t count) { _entries.reserve(count); }
    void Add(const Footballer* footballer, const UnitInfo& info) { _entries.emplace_back(footballer, info); }
    // nullptr: he is not on the pitch.
    const UnitInfo* Find(const Footballer* footballer) const {
        for (const Entry& entry : _entries)
            if (entry.first == footballer) return &entry.second;
        return nullptr;
    }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }
    size_t size() const { return _entries.size(); }

private:
    std::vector<Entry> _entries;
};

// One picture of the pitch. Its time record keeps alive the footballers that it names.
struct Frame {
    virtual ~Frame() = default;

    std::vector<GameEventPtr> GameEvents;
    engine::FootballersInfo FootballersInfo;
    const Footballer* FootballerWithBall = nullptr;  // Who touched the ball last, while play runs.

    UnitInfo refereeInfo;
    Coords3d ballCoords;
    std::array<Coords3d, 3> additionalBallCoords;  // Where the ball was within this frame; the last is ballCoords.
    Coords3d ballSpin;                             // In the viewer's axes: (x, -z, y).
    Scores scores;
    Scores redCards;
    int currentGameSeconds = 0;  // From the kick-off of the match.
    CameraMode cameraMode = CameraMode::BALL;
    const Footballer* unitFollowedByCamera = nullptr;
    bool isMatchRunning = false;
};

struct PenaltyShootoutFrame : Frame {
    std::vector<bool> homeTeamAttempts;  // In the order of the kicks; true for a goal.
    std::vector<bool> guestTeamAttempts;
    Scores penaltyScores;
};

struct FootballerDebugInfo {
    Coords waypoint;
    Coords speed;
    double maxSpeed = 0;
    double currentSpeed = 0;
    int shockTime = 0;
    int slowpokeCount = 0;
    bool isScripted = false;
    double attackLineX = 0;
    double defendLineX = 0;
};

// What the decisions of a frame were based on. Only times generated with the debug flag have such frames.
struct DebugFrame : Frame {
    DebugFrame() = default;
    explicit DebugFrame(const Frame& frame) : Frame(frame) {}

    std::vector<FootballerDebugInfo> TeamsDebugInfo;
    Coords refereeWaypoint;
    Coords refereeSpeed;
    double refereeMaxSpeed = 0;
    double refereeCurrentSpeed = 0;
    bool ballIsScripted = false;
    bool matchIsRunning = false;
    std::string currentTrigger;
    std::string teamAttack;
    std::string teamLastTouch;
    std::string ballOwnerUnit;
    std::string ballControlType;
    Coords3d ballSpeed;
    double shotRate = 0;
    double passRate = 0;
    double dribblingRate = 0;
    std::vector<Coords> circles;
    std::vector<double> circlesRadiuses;
    std::vector<Coords> segments;  // Pairs of ends, like debugLines.
    std::vector<Pair<Coords, double>> openingPoints;
    std::vector<Coords> debugLines;
    std::vector<std::string> triggersRun;
};

}  // namespace engine
