#include "engine/config/Configuration.h"

#include "engine/config/XmlText.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/GMath.h"
#include "engine/units/Unit.h"

#include <cmath>

namespace engine {
namespace {

const char* const ABOVE_0 = "above 0";
bool isAbove0(double value) { return value > 0; }

const char* const BETWEEN_0_AND_1 = "strictly between 0 and 1";
bool isBetween0And1(double value) { return value > 0 && value < 1; }

pugi::xml_node rootOf(const XmlText& xml) { return xml.Document().first_child(); }

Coords coords(const XmlText& xml, pugi::xml_node element, const char* x, const char* y) {
    return {xml.real(element, x), xml.real(element, y)};
}

std::unique_ptr<const Rectangle> rectangle(const XmlText& xml, pugi::xml_node zone, const std::string& type) {
    const auto real = [&](const char* name) { return xml.real(zone, name); };
    if (type == "Rectangle") return std::make_unique<Rectangle>(real("X1"), real("Y1"), real("X2"), real("Y2"));
    if (type == "DinamicRectangle")
        return std::make_unique<DynamicRectangle>(real("X"), real("Y"), real("ShiftX"), real("ShiftY"));
    xml.failAttribute(zone, "Type", "Rectangle or DinamicRectangle");
}

std::unique_ptr<const Circle> circle(const XmlText& xml, pugi::xml_node zone, const std::string& type) {
    const auto real = [&](const char* name) { return xml.real(zone, name); };
    if (type == "Circle") return std::make_unique<Circle>(real("X"), real("Y"), real("Radius"));
    if (type == "DinamicCircle") return std::make_unique<DynamicCircle>(real("Radius"), real("ShiftX"), real("ShiftY"));
    xml.failAttribute(zone, "Type", "Circle or DinamicCircle");
}

BallPhysics ballPhysics(const XmlText& xml, pugi::xml_node element) {
    BallPhysics ball;
    ball.gravity = xml.real(
        element, "Gravity", [](double value) { return value < 0; }, "below 0");
    ball.elasticity = xml.real(element, "Elasticity", isBetween0And1, BETWEEN_0_AND_1);
    ball.meshElasticity = xml.real(
        element, "MeshElasticity", [](double value) { return value >= 0 && value < 1; }, "from 0 to below 1");
    ball.windage = xml.real(element, "Windage", isBetween0And1, BETWEEN_0_AND_1);
    ball.friction = xml.real(element, "Friction", isBetween0And1, BETWEEN_0_AND_1);
    return ball;
}

// The order in which the obstacles are added decides between those hit at equal distance.
StadiumGeometry stadiumGeometry(const XmlText& xml, pugi::xml_node element) {
    using enum CollisionType;
    using Part = StadiumGeometry::Part;
    StadiumGeometry stadium;

    const auto add = [&](pugi::xml_node parent, const char* name, CollisionType type, Part part) {
        const pugi::xml_node obstacle = xml.child(parent, name);
        std::vector<Coords3d> points;
        for (const pugi::xml_node point : xml.elements(obstacle))
            points.emplace_back(xml.real(point, "X"), xml.real(point, "Y"), xml.real(point, "Z"));

        const size_t expected = type == POST || type == CROSS_BAR ? 2 : 4;
        if (points.size() != expected)
            xml.Fail(obstacle, std::to_string(expected) + " points expected in <" + name + ">, not " +
                                   std::to_string(points.size()));
        stadium.add(part, type, points);
    };

    const pugi::xml_node meshes = xml.child(element, "MeshGate");
    for (const auto& [gates, part] : {std::pair("RightGates", Part::RIGHT), std::pair("LeftGates", Part::LEFT)}) {
        const pugi::xml_node gate = xml.child(meshes, gates);
        add(gate, "RightMesh", GATES_MESH_SIDE, part);
        add(gate, "LeftMesh", GATES_MESH_SIDE, part);
        add(gate, "BackMesh", GATES_MESH_BACK, part);
        add(gate, "TopMesh", GATES_MESH_TOP, part);
    }

    const pugi::xml_node billboards = xml.child(element, "Billboards");
    add(billboards, "LeftBillboard", BILLBOARD_LEFT, Part::LEFT);
    add(billboards, "RightBillboard", BILLBOARD_RIGHT, Part::RIGHT);
    add(billboards, "UpperBillboard", BILLBOARD_UPPER, Part::UPPER);

    const pugi::xml_node posts = xml.child(element, "Post");
    for (const auto& [gates, part] : {std::pair("RightGatePost", Part::RIGHT), std::pair("LeftGatePost", Part::LEFT)}) {
        const pugi::xml_node gate = xml.child(posts, gates);
        add(gate, "TopPost", POST, part);
        add(gate, "BottomPost", POST, part);
    }

    const pugi::xml_node crossbars = xml.child(element, "Crossbar");
    add(crossbars, "RightGateBar", CROSS_BAR, Part::RIGHT);
    add(crossbars, "LeftGateBar", CROSS_BAR, Part::LEFT);
    return stadium;
}

}  // namespace

void Configuration::parseConfig(const std::string& configText) {
    const XmlText xml("config.xml", configText);
    const pugi::xml_node root = rootOf(xml);
    if (root.type() != pugi::node_element)
        xml.Fail(root, "the root element has to come first, before any declaration or comment");

    parsePositions(xml);
    parseZones(xml);

    const pugi::xml_node lines = xml.child(root, "TacticLines");
    MaxDefensive_defend = xml.real(lines, "MaxDefensive_DefendX");
    MaxDefensive_attack = xml.real(lines, "MaxDefensive_AttackX");
    MaxAttacking_defend = xml.real(lines, "MaxAttacking_DefendX");
    MaxAttacking_attack = xml.real(lines, "MaxAttacking_AttackX");
    DistanceBetweenLines = xml.real(lines, "DistanceBetweenLinesInDefend");
    AttackingLineRatio = xml.real(lines, "AttackingLineRatio");

    ballPhysics = engine::ballPhysics(xml, xml.child(root, "BallPhysics"));
    MaxDifferenceInFirstTime = xml.integer(xml.child(root, "MaxDifferenceInFirstTime"), "Value");
    parseTime(xml);

    // In the order of RunningType.
    const pugi::xml_node speeds = xml.child(root, "RunningSpeed");
    static_assert(static_cast<size_t>(RunningType::MAX_SPEED) == 5);
    size_t type = 0;
    for (const char* name : {"OnFoot", "Jogging", "WithBall", "Average", "RefereeSpeed", "MaxSpeed"})
        _runningTypeSpeeds[type++] = xml.real(speeds, name, isAbove0, ABOVE_0);

    const pugi::xml_node mods = xml.child(root, "SpeedMods");
    speedMods.SpeedCoef = xml.real(mods, "SpeedCoef");
    speedMods.StaminaCoef = xml.real(
        mods, "StaminaCoef", [](double value) { return value >= 0; }, "from 0");  // Below it nobody would ever stop.
    speedMods.AthleticismDelta = xml.real(mods, "AthleticismDelta");
    MinorInjuryStaminaLoss = xml.real(mods, "MinorInjuryStaminaLoss");

    const pugi::xml_node protection = xml.child(root, "GoalProtection");
    const auto aboveZero = [&](const char* name) { return xml.real(protection, name, isAbove0, ABOVE_0); };
    GoalkeeperInnerProtectionRadius = xml.real(protection, "GoalkeeperInnerProtectionRadius");
    GoalkeeperProtectionRadius = xml.real(protection, "GoalkeeperProtectionRadius");
    FootballerProtectionRadius = xml.real(protection, "FootballerProtectionRadius");
    GoalkeeperInnerCrossRate = aboveZero("GoalkeeperInnerCrossRate");
    GoalkeeperCrossRate = aboveZero("GoalkeeperCrossRate");
    FootballerCrossRate = aboveZero("FootballerCrossRate");
    constexpr double RADIANS_IN_DEGREE = 0.017453292519943295;
    ShotAngle = aboveZero("ShotAngle") * RADIANS_IN_DEGREE;
    TerribleShotAngle = aboveZero("TerribleShotAngle") * RADIANS_IN_DEGREE;

    ballPhysics.stadium = stadiumGeometry(xml, xml.child(root, "StadiumGeometry"));
}

void Configuration::parsePositions(const XmlText& xml) {
    for (const pugi::xml_node block : rootOf(xml).children("PositionsCoords"))
        for (const pugi::xml_node element : xml.elements(block)) {
            const auto position = xml.name<Positions>(element, "Name", "a position such as GK or CD_1_2");
            PositionsCoords place{
                .Attack = {0, xml.real(element, "AttackY")},
                .Defend = {0, xml.real(element, "DefendY")},
                .StartAttack = coords(xml, element, "StartAttackX", "StartAttackY"),
                .StartDefend = coords(xml, element, "StartDefendX", "StartDefendY"),
            };
            // Spelled exactly so: "gk" stands for the goalkeeper too, but gets no x.
            if (xml.attribute(element, "Name") == "GK") {
                place.Attack.X = xml.real(element, "AttackX");
                place.Defend.X = xml.real(element, "DefendX");
            }
            if (!_tacticPositions.emplace(position, place).second)
                xml.failAttribute(element, "Name", "a position that has no other entry");
        }
    for (const auto& [name, position] : Names(Positions()))
        if (!_tacticPositions.contains(position))
            xml.Fail(rootOf(xml), "position " + std::string(name) + " expected in <PositionsCoords>");
}

void Configuration::parseZones(const XmlText& xml) {
    const std::pair<std::string_view, std::unique_ptr<const Rectangle>*> rectangles[] = {
        {"PenaltyArea", &_penaltyArea},
        {"FreekickShotArea", &_freekickShotArea},
        {"CrossZone", &_crossZone},
        {"CrossHeaderZone", &_crossHeaderZone},
        {"FreekickWithWallArea", &_freekickWithWallArea},
        {"EndField", &_endField},
    };
    for (const pugi::xml_node block : rootOf(xml).children("Zones"))
        for (const pugi::xml_node zone : xml.elements(block)) {
            const std::string name = xml.attribute(zone, "Name");
            for (const auto& [rectangleName, target] : rectangles)
                if (name == rectangleName) *target = rectangle(xml, zone, xml.attribute(zone, "Type"));
            if (name == "UnderTribune") _underTribune = circle(xml, zone, xml.attribute(zone, "Type"));
        }

    for (const auto& [name, zone] : rectangles)
        if (!*zone) xml.Fail(rootOf(xml), "zone " + std::string(name) + " expected in <Zones>");
    if (!_underTribune) xml.Fail(rootOf(xml), "zone UnderTribune expected in <Zones>");
}

void Configuration::parseTime(const XmlText& xml) {
    const pugi::xml_node time = xml.child(rootOf(xml), "Time");
    constexpr int DECISECONDS_IN_TIME = 27000;
    const auto integer = [&](const char* name, int from, int to) {
        const int value = xml.integer(time, name);
        if (value < from || value > to)
            xml.failAttribute(time, name, "a whole number from " + std::to_string(from) + " to " + std::to_string(to));
        return value;
    };
    // A clock that stands still would never end the time, so each step is at least one decisecond long.
    RealSecondsInTime = integer("RealSecondsInTime", 1, DECISECONDS_IN_TIME);
    CalcsPerRealSecond = integer("CalcsPerRealSecond", 1, DECISECONDS_IN_TIME / RealSecondsInTime);
    if (RealSecondsInTime * CalcsPerRealSecond >= TimeGenerator::MAX_ITERATIONS)
        xml.failAttribute(time, "RealSecondsInTime",
                          "fewer than " + std::to_string(TimeGenerator::MAX_ITERATIONS / CalcsPerRealSecond));
    DecisecondsInIterarion = DECISECONDS_IN_TIME / (RealSecondsInTime * CalcsPerRealSecond);
    SlowModeRatio = integer("SlowModeRatio", 1, DecisecondsInIterarion);
    DecisecondsInIterarionInSlowMode = DecisecondsInIterarion / SlowModeRatio;
    LevelDiffToWin = integer("LevelDiffToWin", INT16_MIN, INT16_MAX);
}

}  // namespace engine
