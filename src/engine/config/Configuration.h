#pragma once

#include "engine/ball/BallPhysics.h"
#include "engine/ball/Figure.h"
#include "engine/core/Position.h"
#include "engine/math/Coordinates.h"
#include "engine/math/PitchMeasures.h"
#include "engine/scripts/Mult.h"
#include "engine/scripts/Trigger.h"
#include "engine/units/SpeedMods.h"

#include <array>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

class XmlText;
enum class RunningType;

// Where a position stands, for a team on the left that attacks towards +x.
// Only the goalkeeper has an x of his own for attack and defence: the others get theirs from their line.
struct PositionsCoords {
    Coords Attack;
    Coords Defend;
    Coords StartAttack;
    Coords StartDefend;
};

// The words that scripts and triggers are written in, with what they do.
struct ScriptLanguage {
    MultFunctionsDict commands;
    FormulaVocabulary formulas;
};

// The whole language of the match engine.
const ScriptLanguage& scriptLanguage();

// Everything that the engine's texts decide: tuning values, zones, stadium, scripts and the trigger tree.
// Complete once it is built, and only read afterwards, so any number of threads may generate matches from it.
class Configuration {
public:
    // A script's name, by which triggers ask for it, and its text.
    using MultText = std::pair<std::string, std::string>;

    // Throws when a text is faulty; the message names file, line and what was expected there.
    Configuration(const std::string& configText, const std::string& triggersText,
                  const std::vector<MultText>& multsTexts, const ScriptLanguage& language = scriptLanguage());

    // Scripts and triggers point at each other.
    Configuration(const Configuration&) = delete;
    Configuration& operator=(const Configuration&) = delete;

    int RealSecondsInTime = 0;   // How long the viewer takes for one time.
    int CalcsPerRealSecond = 0;  // Frames.
    int SlowModeRatio = 0;
    int DecisecondsInIterarion = 0;  // How far the match clock goes in one frame.
    int DecisecondsInIterarionInSlowMode = 0;
    int LevelDiffToWin = 0;  // In team strength; above it the stronger side is made to win.
    int MaxDifferenceInFirstTime = 0;
    double MinorInjuryStaminaLoss = 0;

    // How much of the goal the defending side covers against a shot: radii in metres, and how freely it still passes.
    double GoalkeeperInnerProtectionRadius = 0;
    double GoalkeeperProtectionRadius = 0;
    double FootballerProtectionRadius = 0;
    double GoalkeeperInnerCrossRate = 0;
    double GoalkeeperCrossRate = 0;
    double FootballerCrossRate = 0;
    double ShotAngle = 0;  // Spread in radians.
    double TerribleShotAngle = 0;

    // How far a team's lines go, in metres.
    double MaxDefensive_defend = 0;
    double MaxDefensive_attack = 0;
    double MaxAttacking_defend = 0;
    double MaxAttacking_attack = 0;
    double DistanceBetweenLines = 0;
    double AttackingLineRatio = 0;

    BallPhysics ballPhysics;
    SpeedMods speedMods;

    // Metres in a frame, before the unit's own modifier.
    double getRunningTypeSpeed(RunningType type) const { return _runningTypeSpeeds[static_cast<size_t>(type)]; }

    // Asks for the full value: CD_2_3 is not CD. Throws when the texts don't place it.
    const PositionsCoords& getPositionsCoordsByPosition(Positions position) const;

    // Zones of the pitch as the attacking team sees it: it attacks towards +x, and the corner side is up.
    const Rectangle& PenaltyArea() const { return *_penaltyArea; }
    const Rectangle& EndField() const { return *_endField; }
    const Rectangle& FreekickWithWallArea() const { return *_freekickWithWallArea; }
    const Rectangle& FreekickShotArea() const { return *_freekickShotArea; }
    const Rectangle& CrossZone() const { return *_crossZone; }
    const Rectangle& CrossHeaderZone() const { return *_crossHeaderZone; }
    // On the pitch itself, never mirrored.
    const Circle& UnderTribune() const { return *_underTribune; }

    const TriggersDict& Triggers() const { return _triggers; }
    const engine::CommonTriggers& CommonTriggers() const { return _commonTriggers; }

    static constexpr double getFieldHalfWidth() { return Pitch::GOAL_LINE; }
    static constexpr double getFootballerWidth() { return 0.5; }
    static constexpr int getMaxFootballersInWall() { return 6; }
    static constexpr double getPassSpeedByDistance(double passDist) { return (passDist - 5) / 40 * 2 + 2; }

private:
    void parseConfig(const std::string& configText);
    void parsePositions(const XmlText& xml);
    void parseZones(const XmlText& xml);
    void parseTime(const XmlText& xml);

    std::array<double, 6> _runningTypeSpeeds{};
    std::map<Positions, PositionsCoords> _tacticPositions;
    std::unique_ptr<const Rectangle> _penaltyArea;
    std::unique_ptr<const Rectangle> _endField;
    std::unique_ptr<const Rectangle> _freekickWithWallArea;
    std::unique_ptr<const Rectangle> _freekickShotArea;
    std::unique_ptr<const Rectangle> _crossZone;
    std::unique_ptr<const Rectangle> _crossHeaderZone;
    std::unique_ptr<const Circle> _underTribune;
    std::map<std::string, Mult, std::less<>> _mults;
    TriggersDict _triggers;
    engine::CommonTriggers _commonTriggers;
};

}  // namespace engine
