/*
 * Checks how the engine's configuration is read from its XML texts and how faults in them are
 * reported. One complete text serves all the loading tests: the first loads it as it stands and
 * compares the values, the other spoils one place at a time and expects an error that names it.
 * Every load goes through one helper, which fills in the stadium's points and supplies a tiny
 * script language. Pass speeds are checked apart, as they need no loaded configuration.
 */
#include "engine/config/Configuration.h"

#include "engine/units/Unit.h"

#include <gmock/gmock.h>

#include <regex>

namespace engine {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::ThrowsMessage;

// The stadium is left out here: every obstacle needs its points.
const std::string CONFIG = R"(<Config>
<PositionsCoords>
  <P Name="GK" DefendX="-44" DefendY="1" AttackX="-40" AttackY="2" StartDefendX="-43" StartDefendY="3" StartAttackX="-42" StartAttackY="4"/>
  <P Name="cd" DefendX="-20" DefendY="5" AttackX="-10" AttackY="6" StartDefendX="-30" StartDefendY="7" StartAttackX="-29" StartAttackY="8"/>
</PositionsCoords>
<Zones>
  <Z Name="PenaltyArea" Type="Rectangle" X1="28.5" Y1="-20" X2="45" Y2="20"/>
  <Z Name="FreekickShotArea" Type="Rectangle" X1="15" Y1="-18" X2="28" Y2="18"/>
  <Z Name="CrossZone" Type="Rectangle" X1="0" Y1="0" X2="1" Y2="1"/>
  <Z Name="CrossHeaderZone" Type="DinamicRectangle" X="5" Y="9" ShiftX="1" ShiftY="2"/>
  <Z Name="FreekickWithWallArea" Type="Rectangle" X1="10" Y1="-25" X2="45" Y2="25"/>
  <Z Name="EndField" Type="Rectangle" X1="30" Y1="-30" X2="45" Y2="30"/>
  <Z Name="UnderTribune" Type="DinamicCircle" Radius="4" ShiftX="0" ShiftY="-24"/>
  <Z Name="Midfield" Type="Square"/>
</Zones>
<Zones>
  <Z Name="CrossZone" Type="Rectangle" X1="33" Y1="-11" X2="45" Y2="11"/>
</Zones>
<TacticLines MaxDefensive_DefendX="-38" MaxDefensive_AttackX="-30" MaxAttacking_DefendX="-15" MaxAttacking_AttackX="-5" DistanceBetweenLinesInDefend="10" AttackingLineRatio="0.25"/>
<BallPhysics Gravity="-0.03" Elasticity="0.55" MeshElasticity="0.1" Windage="0.99" Friction="0.97"/>
<MaxDifferenceInFirstTime Value="3"/>
<Time RealSecondsInTime="300" CalcsPerRealSecond="8" SlowModeRatio="5" LevelDiffToWin="100"/>
<RunningSpeed OnFoot="0.2" Jogging="0.4" WithBall="0.55" Average="0.65" RefereeSpeed="1.7" MaxSpeed="0.45"/>
<SpeedMods SpeedCoef="0.3" StaminaCoef="1.1e-4" AthleticismDelta="0.3" MinorInjuryStaminaLoss="0.2"/>
<GoalProtection GoalkeeperInnerProtectionRadius="0.8" GoalkeeperProtectionRadius="2" FootballerProtectionRadius="0.7" GoalkeeperInnerCrossRate="0.2" GoalkeeperCrossRate="0.5" FootballerCrossRate="0.6" ShotAngle="1,80" TerribleShotAngle="90"/>
<StadiumGeometry>
  <MeshGate>
    <RightGates><RightMesh>4</RightMesh><LeftMesh>4</LeftMesh><BackMesh>4</BackMesh><TopMesh>4</TopMesh></RightGates>
    <LeftGates><RightMesh>4</RightMesh><LeftMesh>4</LeftMesh><BackMesh>4</BackMesh><TopMesh>4</TopMesh></LeftGates>
  </MeshGate>
  <Billboards><LeftBillboard>4</LeftBillboard><RightBillboard>4</RightBillboard><UpperBillboard>4</UpperBillboard></Billboards>
  <Post>
    <RightGatePost><TopPost>2</TopPost><BottomPost>2</BottomPost></RightGatePost>
    <LeftGatePost><TopPost>2</TopPost><BottomPost>2</BottomPost></LeftGatePost>
  </Post>
  <Crossbar><RightGateBar>2</RightGateBar><LeftGateBar>2</LeftGateBar></Crossbar>
</StadiumGeometry>
</Config>)";

// Out is the only trigger here with a Mult; its Throw is the one that load supplies by default.
const std::string TRIGGERS = R"(<Triggers><T Name="Out" Mult="Throw"/><T Name="Corner"/><T Name="GoalKick"/><T Name="Shot"/>
<T Name="ShotTerrible"/><T Name="Cross"/><T Name="Tackling"/><T Name="TacklingFromBehind"/><T Name="Intercept"/>
<T Name="GoalkeeperThrowIn"/><T Name="OneOnOne"/><T Name="Start"/><T Name="EndTime"/><T Name="Celebration"/><T Name="Struggle"/>
<T Name="PenaltyShootoutStart"/><T Name="PenaltyShootout"/><T Name="PenaltyShootoutEnd"/></Triggers>)";

// Changes only the first occurrence, so the part has to be long enough to hit the right place. A
// part that does not occur is reported, and replace then throws out_of_range.
std::string replaced(std::string text, const std::string& part, const std::string& replacement) {
    const size_t at = text.find(part);
    EXPECT_NE(at, text.npos) << part;
    return text.replace(at, part.size(), replacement);
}

// Puts points in place of the numbers that stand for them.
std::string withPoints(const std::string& config) {
    // A 2 that is the whole text of an element becomes these two points and a 4 becomes them
    // twice. Numbers in attributes, such as Radius="4", are not between > and < and stay as they
    // are.
    const std::string two = R"(<P X="45" Y="3" Z="0"/><P X="45" Y="3" Z="2"/>)";
    return std::regex_replace(std::regex_replace(config, std::regex(">2<"), ">" + two + "<"), std::regex(">4<"), ">" + two + two + "<");
}

// The points are filled in here and not in CONFIG, so a test can change the number of points by
// swapping a single digit. The default mults match the Throw that TRIGGERS refers to; other lists
// make the load fail or need other triggers.
std::unique_ptr<Configuration> load(const std::string& config, const std::vector<Configuration::MultText>& mults = {{"Throw", "Sleep(1)"}}) {
    // Sleep is the one function the scripts may call, and it does nothing; that is enough to read
    // "Sleep(1)".
    const ScriptLanguage language{{{"Sleep", [](TriggersMultsManager&, MultArguments) {}}}, {}};
    return std::make_unique<Configuration>(withPoints(config), TRIGGERS, mults, language);
}

TEST(Configuration, HoldsWhatItsTextsSay) {
    const auto config = load(CONFIG);

    EXPECT_EQ(config->getPositionsCoordsByPosition(Positions::GK).Defend, (Coords{-44, 1}));
    // The text writes this name as "cd", so position names are read without regard to case.
    const PositionsCoords& defender = config->getPositionsCoordsByPosition(Positions::CD);
    // Defend and Attack read X as 0, though the text says -20 and -10, while Y and both start
    // positions are kept. The goalkeeper above keeps his -44.
    EXPECT_EQ(defender.Defend, (Coords{0, 5}));
    EXPECT_EQ(defender.Attack, (Coords{0, 6}));
    EXPECT_EQ(defender.StartDefend, (Coords{-30, 7}));
    EXPECT_EQ(defender.StartAttack, (Coords{-29, 8}));
    // The message counts the positions that were read, so another P in CONFIG changes the expected
    // 2.
    EXPECT_THAT([&] { config->getPositionsCoordsByPosition(Positions::CD_2_3); },
                ThrowsMessage<std::runtime_error>("Position CD_2_3 not found. Total positions in dictionary: 2"));

    // The point lies in the second CrossZone, X 33 to 45 and Y -11 to 11, and far outside the
    // first, which ends at 1.
    EXPECT_TRUE(config->CrossZone().isCoordsIn({40, 0}));  // The later of two.
    EXPECT_EQ(config->UnderTribune().r, 4);

    // 300 seconds at 8 steps each make 2400 steps; 27000 / 2400 is 11.25, held as 11. Slow motion
    // divides that by its ratio: 11 / 5 gives 2.
    EXPECT_EQ(config->DecisecondsInIterarion, 11);
    EXPECT_EQ(config->DecisecondsInIterarionInSlowMode, 2);
    EXPECT_EQ(config->getRunningTypeSpeed(RunningType::REFEREE_SPEED), 1.7);
    EXPECT_EQ(config->getRunningTypeSpeed(RunningType::MAX_SPEED), 0.45);
    EXPECT_EQ(config->ballPhysics.friction, 0.97);
    EXPECT_EQ(config->speedMods.StaminaCoef, 0.00011);
    // The text gives degrees and the field holds radians.
    EXPECT_DOUBLE_EQ(config->ShotAngle, GMath::PI);  // 1,80 is 180.

    // Compares addresses: the common trigger must be the very object in the Triggers map and not a
    // copy of it.
    EXPECT_EQ(config->CommonTriggers().outTrigger, &config->Triggers().at("Out"));
    EXPECT_EQ(config->CommonTriggers().outTrigger->mult->functions.size(), 1);
}

TEST(Configuration, GivesPassesTheirSpeed) {
    // The speed rises by 0.05 for each unit of distance from 1.75 at 0, so 25 gives 1.75 + 1.25 =
    // 3.
    for (const auto& [distance, speed] : {std::pair(0, 1.75), {5, 2.0}, {25, 3.0}, {45, 4.0}})
        EXPECT_EQ(Configuration::getPassSpeedByDistance(distance), speed);
}

TEST(Configuration, TellsWhatIsWrongAndWhere) {
    // The first occurrence of part is replaced, and message is a fragment that the error must
    // contain.
    struct Case { std::string part, replacement, message; };
    const Case cases[] = {
        {"<Config>", "<?xml version='1.0'?><Config>", "config.xml:1: the root element has to come first"},
        {"<P Name=\"cd\"", "<P Name=\"GK\"", "config.xml:4: attribute"},
        {"Name=\"cd\"", "Name=\"XD\"", "config.xml:4: Name=\"XD\": a position such as"},
        {"<P Name=\"cd\"", "<!-- centre --><P Name=\"cd\"", "config.xml:4: only elements may stand in <PositionsCoords>"},
        {"\"PenaltyArea\" Type=\"Rectangle\"", "\"PenaltyArea\" Type=\"Circle\"", "config.xml:7: Type=\"Circle\": Rectangle or"},
        {"\"EndField\"", "\"Endfield\"", "config.xml:1: zone EndField expected"},
        {"Gravity=\"-0.03\"", "Gravity=\"0\"", "Gravity=\"0\": a number below 0 expected"},
        {"Windage=\"0.99\"", "Windage=\"1\"", "Windage=\"1\": a number between 0 and 1, neither included expected"},
        {"RealSecondsInTime=\"300\"", "RealSecondsInTime=\"0\"", "a whole number from 1 to 27000 expected"},
        {"CalcsPerRealSecond=\"8\"", "CalcsPerRealSecond=\"91\"", "a whole number from 1 to 90 expected"},
        {"SlowModeRatio=\"5\"", "SlowModeRatio=\"12\"", "a whole number from 1 to 11 expected"},
        {"OnFoot=\"0.2\"", "OnFoot=\"0\"", "OnFoot=\"0\": a number above 0 expected"},
        {"ShotAngle=\"1,80\"", "ShotAngle=\"8 deg\"", "ShotAngle=\"8 deg\": a number expected"},
        {"<TopPost>2</TopPost>", "<TopPost>4</TopPost>", "2 points expected in <TopPost>, not 4"},
        {"<LeftGateBar>2</LeftGateBar>", "", "element <LeftGateBar> expected in <Crossbar>"},
        {"</Config>", "", "config.xml:"},
    };
    // The text is spoiled inside the lambda, so a part that is not found also fails here:
    // out_of_range is no runtime_error.
    for (const Case& faulty : cases)
        EXPECT_THAT([&] { load(replaced(CONFIG, faulty.part, faulty.replacement)); },
                    ThrowsMessage<std::runtime_error>(AllOf(HasSubstr("config.xml:"), HasSubstr(faulty.message))));

    // Two mults of one name are refused, and the error names them.
    EXPECT_THAT([] { load(CONFIG, {{"Throw", ""}, {"Throw", ""}}); }, ThrowsMessage<std::runtime_error>(HasSubstr("File: Throw")));
}

}
}
