/*
 * Reads the match configuration from XML text into a Configuration and refuses values outside
 * their range. parseConfig leads: it checks the root, has positions and zones read, then takes the
 * remaining sections one by one, and adds the stadium to the ball physics last. The small readers
 * in front turn one element into one object and report a bad value together with the element it
 * came from. Values go straight into the members, so a failure midway leaves the object partly
 * filled.
 */
#include "engine/config/Configuration.h"

#include "base/Text.h"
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

// Beyond it a match hangs or turns into nonsense.
double within(const XmlText& xml, pugi::xml_node element, const char* name, double from, double to) {
    // Both bounds are allowed values. The text is kept in a local because only a pointer to it is
    // handed over, which has to hold until real returns.
    const std::string range = base::Format("from {0} to {1}", base::ToText(from), base::ToText(to));
    return xml.real(
        element, name, [&](double value) { return value >= from && value <= to; }, range.c_str());
}

// Takes the first node of whatever kind, which is why parseConfig checks its type before anything
// is read from it.
pugi::xml_node rootOf(const XmlText& xml) { return xml.Document().first_child(); }

// The same half size bounds X and Y. Zones may reach farther out, beside the pitch.
constexpr double HALF_PITCH = 45, BESIDE_PITCH = 100;

Coords coords(const XmlText& xml, pugi::xml_node element, const char* x, const char* y) {
    return {within(xml, element, x, -HALF_PITCH, HALF_PITCH), within(xml, element, y, -HALF_PITCH, HALF_PITCH)};
}

// The type is compared as spelled here, so the configuration has to write it with the i. For the
// dynamic kind X and Y are half sizes: 5 and 3 give a rectangle from -5 to 5 by -3 to 3 around the
// origin. The result is const, so it cannot be moved through this pointer.
std::unique_ptr<const Rectangle> rectangle(const XmlText& xml, pugi::xml_node zone, const std::string& type) {
    const auto real = [&](const char* name) { return within(xml, zone, name, -BESIDE_PITCH, BESIDE_PITCH); };
    if (type == "Rectangle") return std::make_unique<Rectangle>(real("X1"), real("Y1"), real("X2"), real("Y2"));
    if (type == "DinamicRectangle")
        return std::make_unique<DynamicRectangle>(real("X"), real("Y"), real("ShiftX"), real("ShiftY"));
    xml.failAttribute(zone, "Type", "Rectangle or DinamicRectangle");
}

std::unique_ptr<const Circle> circle(const XmlText& xml, pugi::xml_node zone, const std::string& type) {
    const auto real = [&](const char* name) { return within(xml, zone, name, -BESIDE_PITCH, BESIDE_PITCH); };
    // Read before the type is looked at, so a bad radius is reported ahead of an unknown type.
    const double radius = within(xml, zone, "Radius", 0, BESIDE_PITCH);
    if (type == "Circle") return std::make_unique<Circle>(real("X"), real("Y"), radius);
    if (type == "DinamicCircle") return std::make_unique<DynamicCircle>(radius, real("ShiftX"), real("ShiftY"));
    xml.failAttribute(zone, "Type", "Circle or DinamicCircle");
}

BallPhysics ballPhysics(const XmlText& xml, pugi::xml_node element) {
    BallPhysics ball;
    // Has to stay below 0: the ground bounce divides by it and counts on it pulling down. The
    // stadium is not filled in here; parseConfig does that at its end.
    ball.gravity = within(xml, element, "Gravity", -1, -0.001);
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

    // Takes the child elements as points in the order they are written, and that order has a
    // meaning for the stadium. The count has to match exactly, while StadiumGeometry::add would
    // accept more points and ignore the extra ones.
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
    // Whether right or left comes first makes no difference, since each goal goes into its own
    // part. Within a part the nets come before the board, the posts and the bar, and so win a tie
    // against them.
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
        // The foot has to be the first point and the top the second. The other way round, a post
        // with its foot at height 0 would end at 0.15 for the ball, and higher shots would pass
        // through it.
        add(gate, "TopPost", POST, part);
        add(gate, "BottomPost", POST, part);
    }

    const pugi::xml_node crossbars = xml.child(element, "Crossbar");
    // Both ends need the same distance from Y = 0. A bar from -3 to 3 is hit up to 3.15 on either
    // side.
    add(crossbars, "RightGateBar", CROSS_BAR, Part::RIGHT);
    add(crossbars, "LeftGateBar", CROSS_BAR, Part::LEFT);
    return stadium;
}

}  // namespace

// Works once per object: nothing here clears the positions, so a second call would find the first
// of them taken and fail.
void Configuration::parseConfig(const std::string& configText) {
    const XmlText xml("config.xml", configText);
    const pugi::xml_node root = rootOf(xml);
    if (root.type() != pugi::node_element)
        xml.Fail(root, "the root element has to come first, before any declaration or comment");

    parsePositions(xml);
    parseZones(xml);

    const pugi::xml_node lines = xml.child(root, "TacticLines");
    const auto place = [&](const char* name) { return within(xml, lines, name, -HALF_PITCH, HALF_PITCH); };
    MaxDefensive_defend = place("MaxDefensive_DefendX");
    MaxDefensive_attack = place("MaxDefensive_AttackX");
    MaxAttacking_defend = place("MaxAttacking_DefendX");
    MaxAttacking_attack = place("MaxAttacking_AttackX");
    DistanceBetweenLines = within(xml, lines, "DistanceBetweenLinesInDefend", 0, HALF_PITCH);
    AttackingLineRatio = within(xml, lines, "AttackingLineRatio", 0, 1);

    ballPhysics = engine::ballPhysics(xml, xml.child(root, "BallPhysics"));
    MaxDifferenceInFirstTime = xml.integer(xml.child(root, "MaxDifferenceInFirstTime"), "Value");
    parseTime(xml);

    // In the order of RunningType.
    const pugi::xml_node speeds = xml.child(root, "RunningSpeed");
    // Ties the list of names to the enum: six names fill the indices 0 to 5. A type inserted
    // before MAX_SPEED stops the build, but two types that swap places go unnoticed, and their
    // speeds would be swapped too.
    static_assert(static_cast<size_t>(RunningType::MAX_SPEED) == 5);
    size_t type = 0;
    for (const char* name : {"OnFoot", "Jogging", "WithBall", "Average", "RefereeSpeed", "MaxSpeed"})
        _runningTypeSpeeds[type++] = within(xml, speeds, name, 0.01, 3);

    const pugi::xml_node mods = xml.child(root, "SpeedMods");
    speedMods.SpeedCoef = within(xml, mods, "SpeedCoef", 0, 1);
    // Below 0 nobody would ever stop; above, a fresh man is spent before the half is over.
    speedMods.StaminaCoef = within(xml, mods, "StaminaCoef", 0, 0.0003);
    speedMods.AthleticismDelta = within(xml, mods, "AthleticismDelta", 0, 0.5);
    MinorInjuryStaminaLoss = within(xml, mods, "MinorInjuryStaminaLoss", 0, 1);

    const pugi::xml_node protection = xml.child(root, "GoalProtection");
    const auto aboveZero = [&](const char* name) { return xml.real(protection, name, isAbove0, ABOVE_0); };
    const auto radius = [&](const char* name) { return within(xml, protection, name, 0, HALF_PITCH); };
    GoalkeeperInnerProtectionRadius = radius("GoalkeeperInnerProtectionRadius");
    GoalkeeperProtectionRadius = radius("GoalkeeperProtectionRadius");
    FootballerProtectionRadius = radius("FootballerProtectionRadius");
    GoalkeeperInnerCrossRate = aboveZero("GoalkeeperInnerCrossRate");
    GoalkeeperCrossRate = aboveZero("GoalkeeperCrossRate");
    FootballerCrossRate = aboveZero("FootballerCrossRate");
    constexpr double RADIANS_IN_DEGREE = 0.017453292519943295;
    // The configuration gives degrees, the members hold radians: 30 becomes about 0.524. The check
    // for above 0 is made on the degrees.
    ShotAngle = aboveZero("ShotAngle") * RADIANS_IN_DEGREE;
    TerribleShotAngle = aboveZero("TerribleShotAngle") * RADIANS_IN_DEGREE;

    // Has to come after ballPhysics is assigned as a whole above, or that assignment would wipe
    // the stadium out again.
    ballPhysics.stadium = stadiumGeometry(xml, xml.child(root, "StadiumGeometry"));
}

// Fills _tacticPositions with exactly one entry per position, from however many blocks there are.
// Outfield players get X 0 for attack and defence, and an AttackX or DefendX written for them is
// not read.
void Configuration::parsePositions(const XmlText& xml) {
    for (const pugi::xml_node block : rootOf(xml).children("PositionsCoords"))
        for (const pugi::xml_node element : xml.elements(block)) {
            const auto position = xml.name<Positions>(element, "Name", "a position such as GK or CD_1_2");
            const auto real = [&](const char* name) { return within(xml, element, name, -HALF_PITCH, HALF_PITCH); };
            PositionsCoords place{
                .Attack = {0, real("AttackY")},
                .Defend = {0, real("DefendY")},
                .StartAttack = coords(xml, element, "StartAttackX", "StartAttackY"),
                .StartDefend = coords(xml, element, "StartDefendX", "StartDefendY"),
            };
            // Spelled exactly so: "gk" stands for the goalkeeper too, but gets no x.
            if (xml.attribute(element, "Name") == "GK") {
                place.Attack.X = real("AttackX");
                place.Defend.X = real("DefendX");
            }
            // emplace keeps the entry that is already there and reports false, so a repeated
            // position fails instead of replacing the first.
            if (!_tacticPositions.emplace(position, place).second)
                xml.failAttribute(element, "Name", "a position that has no other entry");
        }
    for (const auto& [name, position] : Names(Positions()))
        if (!_tacticPositions.contains(position))
            xml.Fail(rootOf(xml), "position " + std::string(name) + " expected in <PositionsCoords>");
}

// The table ties each zone name to the member it fills. A zone with another name is passed over
// without an error, and when a name comes twice the later zone replaces the earlier one, unlike
// with positions.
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

    // Checked only after all the blocks, because the zones may be spread over several of them.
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
    // Whole-number division drops the rest: 400 seconds with 10 calculations each make 4000
    // iterations, and 27000 / 4000 gives 6, not 6.75. SlowModeRatio may then be 6 at most, which
    // keeps the slow step at 1 or more; a ratio of 4 gives 6 / 4 = 1.
    DecisecondsInIterarion = DECISECONDS_IN_TIME / (RealSecondsInTime * CalcsPerRealSecond);
    SlowModeRatio = integer("SlowModeRatio", 1, DecisecondsInIterarion);
    DecisecondsInIterarionInSlowMode = DecisecondsInIterarion / SlowModeRatio;
    LevelDiffToWin = integer("LevelDiffToWin", INT16_MIN, INT16_MAX);
}

}  // namespace engine
