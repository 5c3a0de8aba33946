#pragma once

#include "engine/core/MatchOrder.h"
#include "engine/core/TimeRecord.h"

#include <memory>
#include <string>

namespace engine {

class Ball;
class Configuration;
class CurrentStateOnField;
class GameLogic;
class TriggersMultsManager;
enum class BallSendType;
enum class BallSoundEvent;

// Generates one time of a match, and is the hub that everything of this time reaches the rest through.
// It may generate several times in turn, each in a world of its own; only the random stream runs on.
class TimeGenerator {
public:
    static constexpr int MAX_ITERATIONS = 2000;  // Frames. No time is longer, whatever its scripts do.

    // Both must outlast it.
    TimeGenerator(const Configuration& config, engine::MatchOrder& matchOrder);
    ~TimeGenerator();

    // stats: of the match before this time, or none. Throws what a script, a formula or a lineup does wrong.
    std::shared_ptr<engine::TimeRecord> generate(const GenerationParameters& generationParams, const Statistics* stats);
    // For one of several versions: what goes wrong is logged and told in error, and there is no record.
    std::shared_ptr<engine::TimeRecord> tryToGenerate(const GenerationParameters& generationParams,
                                                      const Statistics* stats, std::string& error);

    const Configuration& Config() const { return _config; }
    engine::MatchOrder& MatchOrder() const { return _matchOrder; }
    engine::Random& Random() const { return _matchOrder.Random(); }
    engine::TimeRecord& TimeRecord() const { return *_timeRecord; }
    CurrentStateOnField& CurrentState() const { return *_currentState; }
    TriggersMultsManager& ScriptManager() const { return *_scriptManager; }
    engine::GameLogic& GameLogic() const { return *_gameLogic; }
    Frame& CurrentFrame() const { return *_currentFrame; }
    // nullptr unless the time is generated with the debug flag.
    DebugFrame* CurrentDebugFrame() const { return dynamic_cast<DebugFrame*>(_currentFrame.get()); }
    // Counts the kept frames of the whole match, so it stands still while the picture is faded out.
    int CurrentFrameNumber() const { return _timeRecord->Stats.FramesCount; }

    // The world of a time: pitch, teams, decisions and scripts, wired to each other, before the first frame.
    void setStateBeforeGeneratingTime(std::shared_ptr<engine::TimeRecord> record);

private:
    // TimeGenerator.cpp: the frame loop
    std::shared_ptr<engine::TimeRecord> generateOrdinaryTime(const GenerationParameters& generationParams,
                                                             const Statistics* stats);
    void updateSubstitutionRemains();
    void generateFrame(std::shared_ptr<Frame> frame);
    void keepFrame();
    void addSubstitutionEventsToFirstFrame();

    // PenaltyShootout.cpp
    std::shared_ptr<engine::TimeRecord> generatePenaltyShootout(const Statistics* stats, bool isDebug);
    void generatePenaltyFrames(PenaltyShootoutRecord& record, bool isDebug);

    // EventRecorder.cpp: what the ball, the scripts and the decisions report
    void listenToEvents();
    void addSoundEvent(const RaisedEvent& event);
    void addGameEvent(const RaisedEvent& event);
    // Those that the match's story is told from: the statistics keep them too.
    void addStoryEvent(GameEventType type, std::shared_ptr<const GameEventParams> params);
    void addGoalEvent(const RaisedEvent& event);
    void addSound(std::string sound, float volume);
    void addBallSoundToFrame(BallSoundEvent event);
    void addBallActionToStats(BallSendType action);
    void addSubstitutionEvent(TeamType team, const FootballerPtr& off, const FootballerPtr& on);
    void addEvent(GameEventPtr event);

    // FrameRecorder.cpp: the picture of the pitch
    void addDataToFrame(Frame& frame) const;
    void addDataToPenaltyShootoutFrame(PenaltyShootoutFrame& frame, const PenaltyShootoutRecord& record) const;
    void addDebugDataToFrame(DebugFrame& frame) const;

    const Configuration& _config;
    engine::MatchOrder& _matchOrder;
    std::shared_ptr<engine::TimeRecord> _timeRecord;
    std::unique_ptr<CurrentStateOnField> _currentState;
    std::unique_ptr<TriggersMultsManager> _scriptManager;
    std::unique_ptr<engine::GameLogic> _gameLogic;
    std::shared_ptr<Frame> _currentFrame;
};

}  // namespace engine
