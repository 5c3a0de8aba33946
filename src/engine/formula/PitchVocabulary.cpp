/*
 * Answers the names in formulas from the state of the running match. Small helpers find the
 * attacking team, its opponent and the ball; the variables and functions build on them, and
 * pitchVocabulary ties them to their names. Who attacks is asked anew at each evaluation, so the
 * same formula changes sides with the attack. Functions read arguments[0] unchecked, because the
 * parser gives a call with empty brackets one value of nothing. An absent footballer mostly yields
 * a neutral number, but where no number would be honest the function throws.
 */
#include "engine/formula/PitchVocabulary.h"

#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/config/TextParsing.h"
#include "engine/core/TimeGenerator.h"
#include "engine/math/Geometry.h"
#include "engine/math/UnitGeometry.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/tactics/GameLogic.h"
#include "engine/units/Goalkeeper.h"

#include <algorithm>
#include <stdexcept>

namespace engine {
namespace {

using Arguments = std::span<const FormulaValue>;

// Dereferenced unchecked, so formulas that use it need an attacking team to be set.
const TeamOnField& attack(const TimeGenerator& generator) { return *generator.GameLogic().TeamAttack(); }

// The opponent comes from the attacking team, so the two sides can not be the same team by a stale
// answer.
const TeamOnField& defend(const TimeGenerator& generator) { return *attack(generator).enemyTeam; }

const Ball& ball(const TimeGenerator& generator) { return generator.CurrentState().ball; }

// Height is dropped, so distances and zones are taken on the ground even for a ball in the air.
Coords ballCoords(const TimeGenerator& generator) { return ball(generator).Coords().Coords2d(); }

double count(const FootballerList& footballers) { return static_cast<double>(footballers.size()); }

// Variables

FormulaValue getShotOnGoalRank(TimeGenerator& generator) {
    FootballerOnField* shooter = attack(generator).closestToBall;
    // With nobody at the ball there is no shot to rank, which counts as 0 instead of an error.
    return shooter ? generator.GameLogic().calcBestScatter(*shooter).Second : 0.0;
}

FormulaValue getDistanceToDefendGoal(TimeGenerator& generator) {
    return Geometry::calcDistance(ballCoords(generator), defend(generator).Gates().Center);
}

FormulaValue getIsOwnGoal(TimeGenerator& generator) {
    const FootballerOnField* toucher = ball(generator).LastTouchPlayer();
    if (!toucher) throw std::runtime_error("$IsOwnGoal: nobody has touched the ball yet");
    // Teams are compared by address. The answer depends on who attacks now, so it has to be asked
    // before the sides change after the goal.
    return &toucher->team != &attack(generator);
}

FormulaValue getIsTeammateToLastPass(TimeGenerator& generator) {
    return std::ranges::any_of(attack(generator).footballersOnField, [&](FootballerOnField* footballer) {
        // The last one to touch the ball is left out, so another attacker has to meet the
        // condition. If nobody has touched it, everybody is asked.
        return footballer != ball(generator).LastTouchPlayer() &&
               generator.GameLogic().isTeammateToLastPass(*footballer);
    });
}

FormulaValue getScoresDifference(TimeGenerator& generator) {
    const Scores& scores = generator.TimeRecord().Stats.Scores;
    // Positive while the attacking team leads: at 1 to 3 it gets -2, and the other team would get
    // 2.
    return static_cast<double>(scores.Of(attack(generator).TeamType()) - scores.Of(defend(generator).TeamType()));
}

FormulaValue getIsLastAttemptSuccess(TimeGenerator& generator) {
    const auto& events = generator.TimeRecord().GameEvents;
    if (events.empty()) throw std::runtime_error("$IsLastAttemptSuccess: nothing has happened yet");
    // Looks at the newest event of any kind, so the answer holds only until another event is
    // appended behind the attempt.
    return events.back()->EventType == GameEventType::GOAL;
}

FormulaValue getIsOneOnOne(TimeGenerator& generator) {
    const FootballerOnField* attacker = attack(generator).closestToBall;
    if (!attacker) return 0.0;
    const Coords goal = attacker->team.enemyTeam->Gates().Center;
    // The defending goalkeeper is handed over as the one to pass by; otherwise he, standing at his
    // goal, would nearly always be the nearest.
    const FootballerOnField* nearest = Geometry::getNearestFootballerTo(defend(generator).footballersOnField, goal,
                                                                        false, false, defend(generator).goalkeeper);
    if (!nearest) throw std::runtime_error("$IsOneOnOne: the defending team has only its goalkeeper");
    // With the attacker 15 from the goal and the nearest defender 18 this gives 1; with that
    // defender at 12 it gives 0. Sideways position plays no part, only the distance to the goal's
    // centre.
    return GMath::Less(Geometry::calcDistance(attacker->coords, goal), Geometry::calcDistance(nearest->coords, goal));
}

FormulaValue getDistanceToNearestComrade(TimeGenerator& generator) {
    // Two are asked for because the nearest is taken for the player at the ball himself; the
    // comrade is the second. The distance is measured from the ball, not from that player.
    const FootballerList nearest = attack(generator).getNearestFootballersTo(ballCoords(generator), 2);
    if (nearest.size() < 2) throw std::runtime_error("$DistanceToNearestComrade: the attacking team has nobody else");
    return Geometry::calcDistance(ballCoords(generator), nearest[1]->coords);
}

FormulaValue getDistanceToEndField(TimeGenerator& generator) {
    const Coords coords = ballCoords(generator);
    // The pitch is centred on X = 0, so the absolute value serves both ends: with a half width of
    // 50, X = -30 and X = 30 both give 20. Using the same Y twice leaves the distance along X
    // alone.
    return Geometry::calcDistance({GMath::Abs(coords.X), coords.Y}, {Configuration::getFieldHalfWidth(), coords.Y});
}

FormulaValue getInjuredFootballersInAttackTeamCount(TimeGenerator& generator) {
    const Statistics& stats = generator.TimeRecord().Stats;
    const auto ofAttackTeam = [team = attack(generator).TeamType()](const FootballerPtr& injured) {
        return injured->TeamType() == team;
    };
    // Serious and minor injuries are kept in separate lists that hold both teams, so both are
    // filtered and added: 1 serious and 2 minor of this team give 3.
    return static_cast<double>(std::ranges::count_if(stats.SeriousInjuredFootballers, ofAttackTeam) +
                               std::ranges::count_if(stats.MinorInjuredFootballers, ofAttackTeam));
}

// The clock has reached the end of the added minutes; never in the first half of extra time, which the rules end.
FormulaValue getIsTimeUp(TimeGenerator& generator) {
    const CurrentStateOnField& pitch = generator.CurrentState();
    // Until addCompensateMinutes has run, the answer is 0 however late the clock is, since the
    // length of the time is not final before that.
    return generator.TimeRecord().IsTimeCompensated() && pitch.timeDeciseconds >= pitch.getTimeDuration();
}

// The foremost attacker is offside, and so clearly that a viewer sees it.
FormulaValue getIsComradeOffside(TimeGenerator& generator) {
    const CurrentStateOnField& pitch = generator.CurrentState();
    // inverseX turns the margin to suit the direction of play. Each attacker is tested 0.3 behind
    // his real place, so one who is offside by 0.2 does not count and one by 0.4 does.
    const Coords margin{pitch.inverseX(0.3), 0};
    return std::ranges::any_of(attack(generator).footballersOnField, [&](const FootballerOnField* footballer) {
        // The player at the ball is skipped, because being ahead of the defenders with the ball is
        // no offside.
        return footballer != attack(generator).closestToBall && pitch.isCoordsInOffside(footballer->coords - margin);
    });
}

FormulaValue nearestToBall(const TimeGenerator& generator, const TeamOnField& team) {
    const FootballerList nearest = team.getNearestFootballersTo(ballCoords(generator), 1);
    // An empty list gives nothing, which the functions taking a footballer then treat as an absent
    // one.
    return nearest.empty() ? FormulaValue() : FormulaValue(nearest[0]);
}

// Functions

template <Skill SKILL>
FormulaValue getSkillParameter(TimeGenerator&, Arguments arguments) {
    const FootballerOnField* footballer = arguments[0].footballer();
    // The skill is a template parameter because a ParameterDelegate is a plain function pointer
    // and can carry no captured value. Whatever is no footballer, such as the nothing of a missing
    // goalkeeper, has skill 0.
    return footballer ? footballer->getCurrentSkill(SKILL) : 0.0;
}

FormulaValue getMasteryParameter(TimeGenerator&, Arguments arguments) {
    const FootballerOnField* footballer = arguments[0].footballer();
    return footballer ? footballer->skills.AverageSkill() : 0.0;
}

FormulaValue getSummarySkill(TimeGenerator&, Arguments arguments) {
    const FootballerOnField* footballer = arguments[0].footballer();
    // An integer can not stand alone as a weight: calculateNumber refuses it, while adding or
    // subtracting something turns it into a number. The 0 for an absent footballer is a number and
    // passes either way.
    return footballer ? FormulaValue::integer(footballer->footballer->SummarySkill()) : FormulaValue(0.0);
}

FormulaValue getInjuryCoef(TimeGenerator&, Arguments arguments) {
    const FootballerOnField* footballer = arguments[0].footballer();
    // A missing footballer gets 1 and not 0, so that a product with this coefficient keeps its
    // value.
    return footballer ? footballer->team.order.InjuryCoef : 1.0;
}

FormulaValue getIsWarned(TimeGenerator& generator, Arguments arguments) {
    const FootballerOnField* footballer = arguments[0].footballer();
    const auto& warned = generator.TimeRecord().Stats.YellowCardFootballers;
    // The statistics start as a copy of those before this time, so a card from an earlier time of
    // the match still counts.
    return footballer && std::ranges::count(warned, footballer->footballer) > 0;
}

FormulaValue getIsInjured(TimeGenerator&, Arguments arguments) {
    const FootballerOnField* footballer = arguments[0].footballer();
    return footballer && footballer->isInjured;
}

// Zones are drawn for one orientation of the pitch, so the pitch's state has to ask them.
FormulaValue isInZone(const TimeGenerator& generator, Arguments arguments, const Coords& coords) {
    const Figure* zone = arguments[0].zone();
    // An argument that is no zone gives 0, the same answer as standing outside one.
    return zone && generator.CurrentState().isCoordsInFigure(*zone, coords);
}

FormulaValue getIsBallIn(TimeGenerator& generator, Arguments arguments) {
    return isInZone(generator, arguments, ballCoords(generator));
}

FormulaValue getIsStoredBallCoordsIn(TimeGenerator& generator, Arguments arguments) {
    // Asks about the coordinates that the ball has stored, not those where it is now; ?IsBallIn
    // asks about the latter.
    return isInZone(generator, arguments, ball(generator).StoredCoords().Coords2d());
}

FormulaValue getIsFootballerIn(TimeGenerator& generator, Arguments arguments) {
    // Checked before the footballer, so a missing zone gives 0 even when the second argument is
    // missing too. With a zone present, the footballer is required.
    if (!arguments[0].zone()) return 0.0;
    if (arguments.size() < 2 || !arguments[1].footballer())
        throw std::runtime_error("?IsFootballerIn: a footballer expected behind the zone");
    return isInZone(generator, arguments, arguments[1].footballer()->coords);
}

FormulaValue getIsFieldEnemyIn(TimeGenerator& generator, Arguments arguments) {
    return std::ranges::any_of(defend(generator).footballersOnField, [&](const FootballerOnField* enemy) {
        // isInZone builds its answer from a bool, so number() is never null here, and the
        // comparison with 1 is exact.
        return !enemy->isGoalkeeper() && *isInZone(generator, arguments, enemy->coords).number() == 1;
    });
}

FormulaValue getDistanceToBall(TimeGenerator& generator, Arguments arguments) {
    const FootballerOnField* footballer = arguments[0].footballer();
    if (!footballer)
        throw std::runtime_error("?DistanceToBall: a footballer expected, not " + std::string(arguments[0].kind()));
    return Geometry::calcDistance(ballCoords(generator), footballer->coords);
}

// He stands clearly between the ball and the goal that is attacked, so that a shot can hit him.
FormulaValue getIsGoalSide(TimeGenerator& generator, Arguments arguments) {
    const FootballerOnField* footballer = arguments[0].footballer();
    if (!footballer) return 0.0;
    constexpr double CLEARLY = 0.6;  // The cosine of the angle between him and the nearest point of the goal.
    const Coords from = ballCoords(generator);
    // Aims at the nearest point of the goal instead of its centre, so a ball near the end line is
    // judged by the way it would really take.
    const Coords toGoal = Geometry::getNearestPointInGates(from, defend(generator).Gates()) - from;
    const Coords toHim = footballer->coords + footballer->Speed() - from;  // When the ball meets him.
    // Multiplying by both lengths instead of dividing avoids a division by zero: if he is exactly
    // at the ball, 0 > 0 gives 0. With toGoal (10, 0), toHim (4, 3) gives 40 > 30 and counts,
    // while (3, 4) gives 30 > 30 and does not.
    return GMath::Greater(toGoal.X * toHim.X + toGoal.Y * toHim.Y, CLEARLY * toGoal.Length() * toHim.Length());
}

FormulaValue getCompareFootballers(TimeGenerator&, Arguments arguments) {
    if (arguments.size() < 2) throw std::runtime_error("?CompareFootballers: two footballers or zones expected");
    const FormulaValue &a = arguments[0], &b = arguments[1];
    // Identity is compared, not likeness. A footballer against a zone gives 0, since one side of
    // each comparison is null.
    if (a.footballer() || a.zone()) return a.footballer() == b.footballer() && a.zone() == b.zone();
    // Two absent footballers are equal. Numbers and texts are not compared at all: [5,5] gives 0.
    return a.isNothing() && b.isNothing();
}

// Reads the perk from the second argument. A misspelt name throws at evaluation, because the
// parser takes any lone word for a text.
Perk perkArgument(Arguments arguments) {
    const std::string_view* text = arguments.size() < 2 ? nullptr : arguments[1].text();
    const auto perk = text ? readName<Perk>(*text) : std::nullopt;
    if (!perk) throw std::runtime_error("The name of a perk expected behind the footballer");
    return *perk;
}

FormulaValue hasFootballerPerk(TimeGenerator&, Arguments arguments) {
    const FootballerOnField* footballer = arguments[0].footballer();
    // The perk's name is read only when there is a footballer, so a wrong name goes unnoticed
    // while he is absent.
    return footballer && footballer->footballer->ContainsPerk(perkArgument(arguments));
}

FormulaValue getPerkLevel(TimeGenerator&, Arguments arguments) {
    const FootballerOnField* footballer = arguments[0].footballer();
    // An absent footballer has level 0; as above, the name of the perk is then not looked at.
    return footballer ? static_cast<double>(footballer->footballer->getPerkLevel(perkArgument(arguments))) : 0.0;
}

FormulaValue getIsTimeNumber(TimeGenerator& generator, Arguments arguments) {
    const std::string_view text = arguments[0].text() ? *arguments[0].text() : std::string_view();
    // Both halves of extra time share one TimeNumber, so the halves are told apart by the flag of
    // the record. A text with this prefix but neither ending goes on to the ordinary lookup.
    if (text.starts_with("EXTRA")) {
        const auto* extraTime = dynamic_cast<const ExtraTimeRecord*>(&generator.TimeRecord());
        // Outside extra time every text with this prefix gives 0, before the rest of it is read.
        if (!extraTime) return 0.0;
        if (text.ends_with("FIRST")) return extraTime->IsFirstExtraTime;
        if (text.ends_with("SECOND")) return !extraTime->IsFirstExtraTime;
    }
    const auto time = readName<TimeNumber>(text);
    if (!time) throw std::runtime_error("?IsTimeNumber: \"" + std::string(text) + "\" is no time of a match");
    return *time == generator.TimeRecord().TimeNumber();
}

FormulaValue getMagicProbabilityFormula(TimeGenerator&, Arguments arguments) {
    // The size is tested first because first(5) needs five elements. Each number() must be
    // non-null, so an integer, as from ?SummarySkill, is refused; arguments behind the fifth are
    // ignored.
    if (arguments.size() < 5 || !std::ranges::all_of(arguments.first(5), &FormulaValue::number))
        throw std::runtime_error("?MagicProbabilityFormula: five numbers expected");
    return CurrentStateOnField::calcMagicProbabilityFormula(*arguments[0].number(), *arguments[1].number(),
                                                            *arguments[2].number(), *arguments[3].number(),
                                                            *arguments[4].number());
}

}  // namespace

// Builds new maps at each call, to be used while formulas are parsed. Parsed formulas hold the
// function pointers themselves, so they do not need the vocabulary afterwards.
FormulaVocabulary pitchVocabulary() {
    using G = TimeGenerator&;
    using V = FormulaValue;
    FormulaVocabulary vocabulary;
    // Names stand without their "$". The lambdas capture nothing and state their return type,
    // because otherwise they would not convert to an ObjectDelegate. Those that give a footballer
    // may give nothing, and the zones are pointers into the configuration, which has to outlive
    // the values.
    vocabulary.variables = {
        {"ShotOnGoal", getShotOnGoalRank},
        {"GoalProbability", [](G g) -> V { return g.CurrentState().getGoalProbability(true); }},
        {"DistanceToGoal", getDistanceToDefendGoal},
        {"GoalkeeperDefendCanSave", [](G g) -> V { return defend(g).isGoalkeeperCanSave(ballCoords(g)); }},
        {"DefenderCanSave", [](G g) -> V { return !defend(g).getDefendersCanSave(ballCoords(g)).empty(); }},
        {"IsBallInHand", [](G g) -> V { return ball(g).OwnType() == BallOwnType::HAND; }},
        {"IsOwnGoal", getIsOwnGoal},
        {"IsTeammateToLastPass", getIsTeammateToLastPass},
        {"PreviousBallPositionZ", [](G g) -> V { return ball(g).OldCoords().Z; }},
        {"ScoresDifference", getScoresDifference},
        {"CurrentMinute", [](G g) -> V { return static_cast<double>(g.CurrentState().getCurrentMatchMinute()); }},
        {"IsTimeUp", getIsTimeUp},
        {"IsComradeOffside", getIsComradeOffside},
        {"IsLastAttemptSuccess", getIsLastAttemptSuccess},
        {"TeamAttackPlayersCount", [](G g) -> V { return count(attack(g).footballersOnField); }},
        {"TeamDefendPlayersCount", [](G g) -> V { return count(defend(g).footballersOnField); }},
        {"TacklingStyle", [](G g) -> V { return defend(g).getTacklingStyleModificator(); }},
        {"IsOneOnOne", getIsOneOnOne},
        {"IsTutorialTime", [](G g) -> V { return g.TimeRecord().IsTutorial(); }},
        {"IsEndGame", [](G g) -> V { return g.CurrentState().IsEndGame(); }},
        {"IsImportantMatch", [](G g) -> V { return g.MatchOrder().ImportantMatch(); }},
        {"DistanceToNearestComrade", getDistanceToNearestComrade},
        {"DefendTeamAverageMasterySkill", [](G g) -> V { return defend(g).getAverageMasterySkill(); }},
        {"DistanceToEndField", getDistanceToEndField},
        {"InjuredFootballersInAttackTeamCount", getInjuredFootballersInAttackTeamCount},
        {"PlayerWithBall", [](G g) -> V { return attack(g).closestToBall; }},
        {"TacklingPlayer", [](G g) -> V { return defend(g).closestToBall; }},
        {"OpponentWithBall", [](G g) -> V { return g.CurrentState().opponents.First; }},
        {"OpponentTackling", [](G g) -> V { return g.CurrentState().opponents.Second; }},
        {"GoalkeeperAttack", [](G g) -> V { return attack(g).goalkeeper; }},
        {"GoalkeeperDefend", [](G g) -> V { return defend(g).goalkeeper; }},
        {"NearestToBallAttack", [](G g) -> V { return nearestToBall(g, attack(g)); }},
        {"NearestToBallDefend", [](G g) -> V { return nearestToBall(g, defend(g)); }},
        {"ScoredPlayer", [](G g) -> V { return ball(g).LastTouchPlayer(); }},
        {"CornerPlayer", [](G g) -> V { return attack(g).getCornerExecutor(ballCoords(g).Y); }},
        {"PenaltyArea", [](G g) -> V { return &g.Config().PenaltyArea(); }},
        {"EndField", [](G g) -> V { return &g.Config().EndField(); }},
        {"FreekickWithWallArea", [](G g) -> V { return &g.Config().FreekickWithWallArea(); }},
        {"FreekickShotArea", [](G g) -> V { return &g.Config().FreekickShotArea(); }},
        {"CrossZone", [](G g) -> V { return &g.Config().CrossZone(); }},
    };
    // Names stand without their "?". The number of arguments is not recorded here, so a function
    // that needs more than one has to check for itself.
    vocabulary.functions = {
        {"Shooting", getSkillParameter<Skill::SHOOTING>},
        {"Passing", getSkillParameter<Skill::PASSING>},
        {"Technical", getSkillParameter<Skill::TECHNICAL>},
        {"Tackling", getSkillParameter<Skill::TACKLING>},
        {"Athleticism", getSkillParameter<Skill::ATHLETICISM>},
        {"OneOnOne", getSkillParameter<Skill::ONE_ON_ONE>},
        {"TechnicalGk", getSkillParameter<Skill::GK_TECHNICAL>},
        {"Reaction", getSkillParameter<Skill::REACTION>},
        {"Positioning", getSkillParameter<Skill::POSITIONING>},
        {"Mastery", getMasteryParameter},
        {"SummarySkill", getSummarySkill},
        {"InjuryCoef", getInjuryCoef},
        {"IsWarned", getIsWarned},
        {"IsInjured", getIsInjured},
        {"IsBallIn", getIsBallIn},
        {"IsStoredBallCoordsIn", getIsStoredBallCoordsIn},
        {"IsFootballerIn", getIsFootballerIn},
        {"IsFieldEnemyIn", getIsFieldEnemyIn},
        {"DistanceToBall", getDistanceToBall},
        {"IsGoalSide", getIsGoalSide},
        {"CompareFootballers", getCompareFootballers},
        {"HasFootballerPerk", hasFootballerPerk},
        {"PerkLevel", getPerkLevel},
        {"IsTimeNumber", getIsTimeNumber},
        {"MagicProbabilityFormula", getMagicProbabilityFormula},
    };
    return vocabulary;
}

}  // namespace engine
