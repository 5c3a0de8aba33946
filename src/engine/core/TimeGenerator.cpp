/*
 * Runs the frame loop of a time. A record is created from the earlier statistics, a fresh pitch,
 * teams, scripts and decisions are built around it, and then each iteration lets the decisions,
 * the pitch and the running script act in turn. Frames are simulated while the picture is faded
 * out too, but only visible ones are kept. All steps share the current record and frame, so both
 * must be set before anything reports an event.
 */
#include "engine/core/TimeGenerator.h"

#include "base/Log.h"
#include "engine/config/Configuration.h"
#include "engine/pitch/CurrentStateOnField.h"
#include "engine/scripts/TriggersMultsManager.h"
#include "engine/tactics/GameLogic.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

namespace {

constexpr int ROUNDING_INTERVAL = 100;

}  // namespace

TimeGenerator::TimeGenerator(const Configuration& config, engine::MatchOrder& matchOrder)
    : _config(config), _matchOrder(matchOrder) {}

// Defined here because the unique_ptr members need their complete types to be destroyed, and the
// header only declares them.
TimeGenerator::~TimeGenerator() = default;

std::shared_ptr<engine::TimeRecord> TimeGenerator::generate(const GenerationParameters& generationParams,
                                                            const Statistics* stats) {
    const auto record = generationParams.TimeNumber == TimeNumber::PENALTY_SHOOTOUT
                            ? generatePenaltyShootout(stats, generationParams.IsDebug)
                            : generateOrdinaryTime(generationParams, stats);
    // Has to precede the next call, which may write into the first frame.
    if (record->Frames.empty()) throw std::runtime_error("The time has no frames: no script raised FadeOut");
    addSubstitutionEventsToFirstFrame();
    return record;
}

// Catches what derives from std::exception. The callback runs outside the try, so whatever it
// throws reaches the caller.
std::shared_ptr<engine::TimeRecord> TimeGenerator::tryToGenerate(const GenerationParameters& generationParams,
                                                                 const Statistics* stats, std::string& error) {
    std::shared_ptr<engine::TimeRecord> record;
    try {
        record = generate(generationParams, stats);
    } catch (const std::exception& exception) {
        error = exception.what();
        base::Log(base::LogLevel::Error, "A version of the time could not be generated: " + error);
    }
    if (_matchOrder.OnVersionGenerated) _matchOrder.OnVersionGenerated(record.get());
    return record;
}

void TimeGenerator::setStateBeforeGeneratingTime(std::shared_ptr<engine::TimeRecord> record) {
    const TimeNumber time = record->TimeNumber();
    // What the former world held refers to it, so it goes in this order.
    _gameLogic.reset();
    _scriptManager.reset();
    _currentState.reset();
    _currentFrame.reset();
    _timeRecord = std::move(record);

    _scriptManager = std::make_unique<TriggersMultsManager>(*this);
    _currentState = std::make_unique<CurrentStateOnField>(*this);
    CurrentStateOnField& pitch = *_currentState;

    // The teams change ends for the second time only; those of extra time do so within it.
    const bool homeIsLeft = (_matchOrder.LeftTeam == TeamType::HOME) != (time == TimeNumber::SECOND_TIME);
    // With LeftTeam at HOME, the second time compares true with true, so home plays on the right.
    const Side homeSide = homeIsLeft ? Side::Left : Side::Right;
    pitch.teamHome = std::make_unique<TeamOnField>(*this, _matchOrder.OrderHome(), homeSide, MaxSubstitutionsInMatch);
    pitch.teamGuest =
        std::make_unique<TeamOnField>(*this, _matchOrder.OrderGuest(), oppositeOf(homeSide), MaxSubstitutionsInMatch);
    pitch.teamHome->enemyTeam = pitch.teamGuest.get();
    pitch.teamGuest->enemyTeam = pitch.teamHome.get();
    for (TeamOnField* team : {pitch.teamHome.get(), pitch.teamGuest.get()})
        team->substitutionEvent.Add([this](TeamType type, const FootballerPtr& off, const FootballerPtr& on) {
            addSubstitutionEvent(type, off, on);
        });
    pitch.ball.setZeroSpeed();
    pitch.ball.setZeroZ();

    // Built after the pitch and the scripts, since it is handed both. The ball's handlers below
    // look it up when they are called.
    _gameLogic = std::make_unique<engine::GameLogic>(pitch, *_scriptManager);
    pitch.ball.becameInterceptable.Add([this] { _gameLogic->updateInterceptors(); });
    pitch.ball.becameNotInterceptable.Add([this] { _gameLogic->removeInterceptors(); });
    pitch.ball.touch.Add([this] { _gameLogic->touchBall(); });

    // A reference into the record: the first time fills it in, and later times find it in the
    // statistics they copied. If HOME began the match, GUEST begins the second time and HOME extra
    // time.
    std::optional<TeamType>& beginsMatch = _timeRecord->Stats.TeamBeginsMatch;
    if (!beginsMatch) beginsMatch = _matchOrder.TeamBeginsMatch;
    TeamType begins = *beginsMatch;
    if (time == TimeNumber::SECOND_TIME) begins = opponentOf(begins);
    if (time == TimeNumber::PENALTY_SHOOTOUT) begins = Random().Next(2) == 0 ? TeamType::GUEST : TeamType::HOME;
    _gameLogic->setAttackTeam(begins);
    pitch.teamBeginsTime = begins;
}

std::shared_ptr<engine::TimeRecord> TimeGenerator::generateOrdinaryTime(const GenerationParameters& generationParams,
                                                                        const Statistics* stats) {
    std::shared_ptr<engine::TimeRecord> record;
    if (generationParams.TimeNumber == TimeNumber::EXTRA_TIME)
        record = std::make_shared<ExtraTimeRecord>(stats);
    else
        record = std::make_shared<engine::TimeRecord>(generationParams, stats);
    setStateBeforeGeneratingTime(record);
    // Follows the setup, because each setup replaces the objects of the time before.
    listenToEvents();
    updateSubstitutionRemains();

    CurrentStateOnField& pitch = *_currentState;
    pitch.cameraMode = CameraMode::BALL;
    pitch.generationProcess = true;
    // Nothing is kept until a script clears this flag, though the iterations before that count
    // towards the limit.
    pitch.fadeMode = true;
    pitch.timeDeciseconds = 0;
    _scriptManager->startTrigger(_config.CommonTriggers().startTrigger);

    for (int i = 1; pitch.generationProcess && i <= MAX_ITERATIONS; ++i) {
        generateFrame(generationParams.IsDebug ? std::make_shared<DebugFrame>() : std::make_shared<Frame>());
        if (i % ROUNDING_INTERVAL == 0) pitch.RoundToDigits();
        if (!pitch.fadeMode) keepFrame();
    }
    // Still set after the loop only if MAX_ITERATIONS ran out before the time ended.
    record->IsCutOff = pitch.generationProcess;
    if (record->IsCutOff) base::Log(base::LogLevel::Warning, "A version of the time was cut off before its end");
    return record;
}

void TimeGenerator::generateFrame(std::shared_ptr<Frame> frame) {
    // Set before the steps below, so that what they report can reach this frame through
    // CurrentFrame.
    _currentFrame = std::move(frame);
    _scriptManager->beginFrame();

    _gameLogic->iterate();
    _currentState->iterate();
    if (_scriptManager->IsTriggerRunning()) _scriptManager->iterateTrigger();

    if (!_currentState->fadeMode) {
        addDataToFrame(*_currentFrame);
        if (DebugFrame* debugFrame = CurrentDebugFrame()) addDebugDataToFrame(*debugFrame);
    }
    // Stands outside the fade check, so possession also grows in frames that are not kept.
    if (_currentState->MatchIsRunning())
        _timeRecord->Stats.BallPossession.AddScoreTo(_currentState->TeamAttack()->TeamType());
}

// The count is raised after storing, so while a frame is generated CurrentFrameNumber gives its
// own number. If earlier times kept 900 frames, the first one here is 900.
void TimeGenerator::keepFrame() {
    _timeRecord->Frames.push_back(_currentFrame);
    ++_timeRecord->Stats.FramesCount;
}

// Replaces the full allowance the teams were built with. With 3 left and 2 changes before this
// time, 1 remains; the team is never given less than 0, while the statistics keep the plain
// difference.
void TimeGenerator::updateSubstitutionRemains() {
    for (const TeamType type : {TeamType::HOME, TeamType::GUEST}) {
        TeamOnField& team = _currentState->Team(type);
        Scores& remains = _timeRecord->Stats.SubstitutionsRemains;
        remains.SetScoresTo(type, remains.Of(type) - int(team.order.SubstitutionsInHalfTime.size()));
        team.SetSubstitutionsRemains(std::max(remains.Of(type), 0));
    }
}

void TimeGenerator::addSubstitutionEventsToFirstFrame() {
    const TimeNumber time = _timeRecord->TimeNumber();
    if (time == TimeNumber::FIRST_TIME || time == TimeNumber::PENALTY_SHOOTOUT) return;

    // They were reported while the picture was faded out.
    for (const GameEventPtr& event : _timeRecord->GameEvents) {
        // Only the unbroken run of substitutions at the start is copied: the first event of
        // another type ends it, and later substitutions are left out.
        if (event->EventType != GameEventType::SUBSTITUTION) return;
        _timeRecord->Frames.front()->GameEvents.push_back(event);
    }
}

}  // namespace engine
