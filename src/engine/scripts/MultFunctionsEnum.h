/*
 * Keeps the words of the script language in one macro list, from which both the enum and the table
 * of spellings are expanded. Since both walk the list in the same order, a word's value is also
 * its place in the table. readArgument turns a piece of script into such a value, and nameOf finds
 * the spelling again for messages. A new word needs only one entry, but an entry in the middle
 * raises the numbers of all that follow.
 */
#pragma once

#include <span>
#include <string_view>
#include <utility>

namespace engine {

// The fixed words of the script language, in the order of their numbers. Scripts may write them in any letter case,
// so no role or figure can be called "ball" or "goal".
#define ENGINE_SCRIPT_WORDS(X)                                                                                         \
    /* body parts and kinds of curve */                                                                                \
    X(NONE)                                                                                                            \
    X(FOOT) X(FOOT_OWN) X(HAND) X(HEAD) X(UP_HAND) X(DIRECT) X(CURVE_BY_DIRECTION) /* places and choices */            \
        X(BALL) X(COORDS) X(ATTACK) X(DEFEND) X(START) X(GOALKICK_POSITIONS) X(INTERCEPT_COORDS) X(COVER_COORDS)       \
            X(FIDGETY) X(UP) X(DOWN) X(RANDOM) /* roles */                                                             \
        X(GoalkeeperAttack) X(GoalkeeperDefend) X(CaptainAttack) X(CaptainDefend) X(CornerPlayer) X(StandartsPlayer)   \
            X(PenaltyPlayer) X(TacklingPlayer) X(Forward) X(PlayerWithBall) X(NearestToBallAttack)                     \
                X(SecondNearestToBallAttack) X(NearestToBallDefend) X(SecondNearestToBallDefend) X(OthersAttack)       \
                    X(OthersDefend) X(WinnerTeam) X(LoserTeam) X(WinnerSupports) X(Referee) X(ScoredPlayer)            \
                        X(NextOtherAttackFootballer) X(NextOtherDefendFootballer)                                      \
                            X(NextOtherAttackFootballerFromForward) X(NextOtherDefendFootballerFromForward)            \
                                X(NextOtherHomeFootballer) X(NextOtherGuestFootballer) X(NextOtherAttackDefender)      \
                                    X(NextOtherDefendDefender) X(NextOtherAttackForward)                               \
                                        X(NextOtherDefendForward) /* events */                                         \
        X(StartGame) X(StartTime) X(EndTime) X(EndGeneration) X(RunMatch) X(SuspendMatch) X(PlaySound) X(Goal)         \
            X(PenaltyGoal) X(PenaltyFail) X(SeriousInjury) X(MinorInjury) X(YellowCard) X(SecondYellowCard) X(RedCard) \
                X(FreeKick) X(Penalty) X(StoredBallCoords) X(AutoSubstitution) X(UnderTribune) X(ShotOnGoal)           \
                    X(PenaltyShootoutGoal) X(PenaltyShootoutFail) X(Corner) X(Foul) X(StartSlowmode) X(EndSlowmode)    \
                        X(Perk) X(WalkoverAttack) X(WalkoverDefend) X(BallHitsCrossbar) X(BallHitsFootballer)          \
                            X(EndFirstExtra) X(StartSecondExtra) X(StartPenaltyShootout) X(EndPenaltyShootout)         \
                                X(VeryDangerousMoment) X(DangerousMoment) X(MissedGoodChance) X(MissedChance)          \
                                    X(FadeIn) X(FadeOut) X(Struggle) X(Tackling) /* what a unit does */                \
        X(GIVE_YELLOW_CARD) X(GIVE_RED_CARD) X(GIVE_YELLOW_RED_CARD) X(DISTURBANCE) X(DISTURBANCE_2) X(GOAL_KICK)      \
            X(GOAL_KICK_FROM_HAND) X(CAUGHT_BALL) X(CAUGHT_BALL_HIGH) X(PARRY_BALL) X(PARRY_HIGH_BALL) X(GK_JUMP)      \
                X(CROSS_KICK) X(SHOT_STATE) X(PASS) X(GOAL_HAPPY) X(GOAL_HAPPY_STAND) X(TACKLING_SUCCESS_DEFENDER)     \
                    X(TACKLING_SUCCESS_ATTACKER) X(TACKLING_FAIL_DEFENDER) X(TACKLING_FAIL_ATTACKER)                   \
                        X(TACKLING_FOUL_DEFENDER) X(TACKLING_FOUL_ATTACKER) X(FEINT) X(ONE_ON_ONE_GK_TAKES_BALL)       \
                            X(ONE_ON_ONE_ATTACKER_LOOSES_BALL) X(ONE_ON_ONE_GK_MISS) X(ONE_ON_ONE_ATTACKER_WIN)        \
                                X(GK_PREPARE_TO_PENALTY) X(GK_PENALTY_JUMP) X(SHORT_PASS) X(PANENKA_SHOT)              \
                                    X(PENALTY_SHOT) X(PENALTY_CAUGHT_BALL) X(PENALTY_PARRY_BALL) X(GOAL_SAD) X(PAIN)   \
                                        X(STRUGGLE_ATTACKER) X(STRUGGLE_DEFENDER) X(STRUGGLE_FOUL_SUFFERER)            \
                                            X(STRUGGLE_FOUL_VIOLATOR) X(STRUGGLE_WIN) X(STRUGGLE_LOSS)                 \
                                                X(IDLE_WITH_BALL) X(REFEREE_SHOW_ATTACK_TEAM)                          \
                                                    X(REFEREE_SHOW_DEFEND_TEAM) X(SHOCK) X(SIGHT)                      \
                                                        X(INSTANT_STATE) /* stands of the stadium */                   \
        X(UPPER_TRIBUNE) X(UNDER_TRIBUNE) X(LEFT_TRIBUNE) X(RIGHT_TRIBUNE) X(TEAM_TRIBUNE)                             \
            X(ENEMY_TRIBUNE) /* later additions: their numbers follow the others */                                    \
        X(OpponentWithBall) X(OpponentTackling) X(GET_BALL) X(RUN_WITH_BALL) X(STOP_WITH_BALL) X(PUT_BALL)

// Numbered from zero without gaps: NONE is 0, FOOT 1, FOOT_OWN 2. nameOf relies on this when it
// uses a value as index, so a word with a number of its own would yield a wrong name or reach past
// the table. NONE is also the default that marks an argument as number or text. A script that
// writes NONE itself therefore gives the same argument as one that writes 0. Two words that differ
// only in letter case would compile, but a script could not tell them apart.
enum class MultFunctionsEnum {
// Each X(word) of the list becomes the bare word with a comma, so X(FOOT) X(HAND) expands to FOOT,
// HAND, and the comma after the last one is allowed in an enum. The helper is undefined right
// after use because the source file defines the same name with another body, one that makes pairs
// of spelling and value.
#define ENGINE_SCRIPT_WORD(word) word,
    ENGINE_SCRIPT_WORDS(ENGINE_SCRIPT_WORD)
#undef ENGINE_SCRIPT_WORD
};

// The argument's value is ignored; its type alone picks the table, which lets the tables of
// several enums share one function name. The span views a static constant array, so it and the
// spellings in it stay valid for the whole run. Entry 1 is the pair of "FOOT" and FOOT. Spellings
// keep the letter case of the list, which is how nameOf shows them, whatever case the script used.
std::span<const std::pair<std::string_view, MultFunctionsEnum>> Names(MultFunctionsEnum);

}  // namespace engine
