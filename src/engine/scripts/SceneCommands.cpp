/*
 * Implements the script commands that set the scene around play: camera, corner side, and who
 * stands on the pitch. The handlers write straight into the current state of the field, the time
 * record or the current frame, and share nothing else with each other. Words they choose by arrive
 * as enum parameters, while men are resolved through the manager. addSceneCommands enters the
 * handlers in the command dictionary.
 */
#include "engine/ball/Figure.h"
#include "engine/config/Configuration.h"
#include "engine/core/TimeGenerator.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/Commands.h"
#include "engine/units/FootballerOnField.h"

#include <stdexcept>

namespace engine {

namespace {

void SetCameraMode(TriggersMultsManager& manager, MultArguments args) {
    CurrentStateOnField& pitch = manager.CurrentState();
    switch (args[0].enumParameter) {
        case MultFunctionsEnum::BALL:
            pitch.cameraMode = CameraMode::BALL;
            break;
        case MultFunctionsEnum::Referee:
            pitch.cameraMode = CameraMode::REFEREE;
            break;
        case MultFunctionsEnum::ScoredPlayer:
            pitch.cameraMode = CameraMode::SCORED_PLAYER;
            // The camera follows the footballer himself, not his on-field object. If nobody holds
            // the role this throws, after the mode has already been changed.
            pitch.unitFollowedByCamera = manager.requireFootballer(args[0]).footballer.get();
            break;
        case MultFunctionsEnum::StartGame:
        case MultFunctionsEnum::EndGeneration:
            pitch.cameraMode = CameraMode::MATCH_SUSPENDED;
            break;
        case MultFunctionsEnum::Penalty:
            pitch.cameraMode = CameraMode::PENALTY;
            break;
        // An unknown word keeps the current mode, whereas SetCornerSide throws on one.
        default:
            break;
    }
}

void SetCornerSide(TriggersMultsManager& manager, MultArguments args) {
    CurrentStateOnField& pitch = manager.CurrentState();
    switch (args[0].enumParameter) {
        case MultFunctionsEnum::BALL:
            // The side is up when the ball's Y is above 0; a ball on the middle line, with Y at 0,
            // gives down.
            pitch.cornerSideUp = GMath::Greater(pitch.ball.Coords().Y, 0);
            break;
        case MultFunctionsEnum::UP:
            pitch.cornerSideUp = true;
            break;
        case MultFunctionsEnum::DOWN:
            pitch.cornerSideUp = false;
            break;
        case MultFunctionsEnum::RANDOM:
            pitch.cornerSideUp = manager.Random().NextBool();
            break;
        case MultFunctionsEnum::Penalty:
            // For a penalty the same flag is taken from X, so here it tells which end of the pitch
            // the ball is at.
            pitch.cornerSideUp = GMath::Greater(pitch.ball.Coords().X, 0);
            break;
        default:
            throw std::runtime_error("CornerSide not found!");
    }
}

// The man is looked up first, so a role without a holder throws before the team is touched.
void RemovePlayer(TriggersMultsManager& manager, MultArguments args) {
    FootballerOnField& footballer = manager.requireFootballer(args[0]);
    footballer.team.removeFootballer(footballer);
}

// Only reports them: the new men stand in the lineup already.
void AddHalfTimeSubstitutions(TriggersMultsManager& manager, MultArguments) {
    TimeGenerator& generator = manager.Generator();
    TimeRecord& record = generator.TimeRecord();
    // Minutes become seconds: a period that begins at minute 45 gives 2700. All substitutions of
    // the break carry this same time.
    const int second = TimeType::getBeginMinute(record.TimeNumber()) * 60;
    for (const Order* order : {&generator.MatchOrder().OrderHome(), &generator.MatchOrder().OrderGuest()})
        for (const auto& [off, on] : order->SubstitutionsInHalfTime) {
            const auto event = std::make_shared<GameEvent>(
                generator.CurrentFrameNumber(), GameEventType::SUBSTITUTION,
                std::make_shared<SubstitutionEventParams>(second, off->TeamType(), false, off, on));
            // One shared event goes into the record, its statistics and the current frame, so a
            // change made through one of them shows in all three.
            record.GameEvents.push_back(event);
            record.Stats.GameEvents.push_back(event);
            generator.CurrentFrame().GameEvents.push_back(event);
            record.Stats.Substitutions.push_back({off, on});
        }
}

// Everybody of the winners who is not on the pitch comes to celebrate.
void CreateWinnerSupports(TriggersMultsManager& manager, MultArguments) {
    // Upper limit for the winners on the pitch while substitutes are being added. Men already
    // there count: with 11 on the pitch, at most 7 substitutes join them.
    constexpr size_t MAX_FOOTBALLERS = 18;
    const Statistics& stats = manager.Generator().TimeRecord().Stats;
    // A level score makes this false, so the guests are then treated as the winners, as in
    // getUnitsByRole.
    const bool homeWins = stats.Scores.Home > stats.Scores.Guest;
    TeamOnField& winners = manager.CurrentState().Team(homeWins ? TeamType::HOME : TeamType::GUEST);
    const auto bringOn = [&](const FootballerPtr& footballer) {
        const Circle& place = manager.Generator().Config().UnderTribune();
        winners.addFootballer(footballer).putTo(place.getRandomCoords(manager.Random()).Coords2d());
    };

    // Red cards of both teams are in one list, hence the check of the side. Those sent off come
    // first and without regard to the limit, but they use up room that substitutes would otherwise
    // get.
    for (const FootballerPtr& sentOff : stats.RedCardFootballers)
        if (sentOff->TeamType() == winners.TeamType()) bringOn(sentOff);
    // The size is read anew on each pass because bringOn adds to the same team. Only substitutes
    // are reported as new on the field; those sent off get no event.
    for (size_t i = 0; i < winners.substitutes.size() && winners.footballersOnField.size() < MAX_FOOTBALLERS; ++i) {
        bringOn(winners.substitutes[i]);
        manager.createGameEvent({.type = GameEventType::NEW_FOOTBALLER_ON_FIELD, .footballer = winners.substitutes[i]});
    }
}

}  // namespace

void addSceneCommands(MultFunctionsDict& commands) {
    commands.insert({
        {"SetCameraMode", SetCameraMode},
        {"SetCornerSide", SetCornerSide},
        {"RemovePlayer", RemovePlayer},
        {"AddHalfTimeSubstitutions", AddHalfTimeSubstitutions},
        {"CreateWinnerSupports", CreateWinnerSupports},
    });
}

}  // namespace engine
