#include "match/replays/ReplayController.h"

#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "app/InternalSettings.h"
#include "base/Bytes.h"
#include "base/Hash.h"
#include "base/Json.h"
#include "base/KeptFiles.h"
#include "engine/core/TimeRecord.h"
#include "match/LastMatchInfo.h"
#include "match/replays/MatchForReplay.h"
#include "tables/Parameters.h"

#include <climits>

namespace client {

namespace {
constexpr auto INDEX = "replaysInfo.json";

constexpr int64_t MILLISECONDS_BEFORE_1970 = 62'135'596'800'000, TICKS_IN_MS = 10'000, UTC_BIT = int64_t{1} << 62;

int64_t UtcTicks(Moment moment) { return (moment + MILLISECONDS_BEFORE_1970) * TICKS_IN_MS | UTC_BIT; }

// The figures of the last time are those of the whole match, and one pass that goes elsewhere changes them.
std::string CourseOf(const engine::TimeRecord& lastTime) {
    const engine::Statistics& match = lastTime.Stats;
    ByteWriter out;
    out.Int(match.FramesCount);
    for (const engine::Scores& figure : {match.Scores, match.Shots, match.AllPasses, match.BallPossession})
        for (const auto side : {engine::TeamType::HOME, engine::TeamType::GUEST}) out.Int(figure.Of(side));
    for (const auto& event : match.GameEvents) out.Int(event->FrameNumber);
    return Sha256(out.bytes);
}

ReplayInfo::TeamInfo InfoOf(const vamra::Team& team, engine::TeamType side, const engine::TimeRecord& lastTime) {
    const vamra::Tshirt& kit = team.tshirt();
    const auto* shootOut = dynamic_cast<const engine::PenaltyShootoutRecord*>(&lastTime);
    return {.Id = team.profile_id(),
            .Name = team.name(),
            .Country = team.country_id(),
            .TshirtInfo = {kit.type(), kit.primary_color(), kit.secondary_color(), kit.ternary_color()},
            .Score = lastTime.Stats.Scores.Of(side),
            .PenaltyScore = shootOut ? shootOut->scores.Of(side) : -1};
}

ReplayInfo InfoOf(int id, const MatchForReplay& replay, const engine::TimeRecord& lastTime) {
    const TimeForReplay& first = replay.AllTimes.front();
    const engine::TeamType side = first.IsGuest ? engine::TeamType::HOME : engine::TeamType::GUEST;
    ReplayInfo info;
    info.Id = id;
    info.Name = "replay_" + std::to_string(id);
    info.Date = FormatDate(LocalDate(Now()), "dd.MM.yy");
    info.Time = FormatDate(LocalDate(Now()), "HH:mm");
    info.PlayerTeam = InfoOf(first.PlayerTeam, side, lastTime);
    info.OpponentTeam = InfoOf(first.OpponentTeam, opponentOf(side), lastTime);
    info.PlayerScore = info.PlayerTeam.Score;
    info.OpponentScore = info.OpponentTeam.Score;
    info.PlayerPenaltyScore = info.PlayerTeam.PenaltyScore;
    info.OpponentPenaltyScore = info.OpponentTeam.PenaltyScore;
    info.Course = CourseOf(lastTime);
    info.GeneratorVersion = replay.GeneratorVersion;
    info.MatchType = static_cast<int>(replay.MatchType);
    info.MatchStateID = replay.MatchStateID;
    info.MatchStateStage = replay.MatchStateStage;
    info.MatchStateTier = replay.MatchStateTier;
    info.Server = Game::InternalSettings().Settings.DefaultBalancerKey;
    info.Platform = ReplayInfo::THIS_PLATFORM;
    info.UserId = std::to_string(first.PlayerTeam.profile_id());
    info.ServerTime = UtcTicks(Game::Timer().UnixTimeMs());
    return info;
}
}  // namespace

int64_t ReplayInfo::ServerMoment() const {
    return (ServerTime & (UTC_BIT - 1)) / TICKS_IN_MS - MILLISECONDS_BEFORE_1970;
}

bool ReplayInfo::WentLike(const engine::TimeRecord& lastTime) const {
    return Course.empty() || Course == CourseOf(lastTime);
}

vamra::Tshirt ReplayInfo::TshirtInfo::ToTshirt() const {
    vamra::Tshirt kit;
    kit.set_type(Type);
    kit.set_primary_color(PrimaryColor);
    kit.set_secondary_color(SecondaryColor);
    kit.set_ternary_color(TernaryColor);
    return kit;
}

void ReplayInfo::TshirtInfo::Describe(Description& d) { d.FIELDS(Type, PrimaryColor, SecondaryColor, TernaryColor); }

void ReplayInfo::TeamInfo::Describe(Description& d) { d.FIELDS(Id, Name, Country, TshirtInfo, Score, PenaltyScore); }

void ReplayInfo::Describe(Description& d) {
    d.FIELDS(Id, Name, Date, Time, Comments, PlayerScore, OpponentScore, PlayerPenaltyScore, OpponentPenaltyScore,
             PlayerTeam, OpponentTeam, GeneratorVersion, MatchType, MatchStateID, MatchStateStage, MatchStateTier,
             Server, Platform, UserId, ServerTime, Checksum, Course);
}

void ReplaysInfo::Describe(Description& d) { d.FIELDS(Replays); }

ReplayController::ReplayController(const std::filesystem::path& dataFolder) : _pathToReplays(dataFolder / "Replays") {
    RemoveUnfinishedFiles(_pathToReplays, std::chrono::minutes(1));
    const std::filesystem::path index = _pathToReplays / INDEX;
    const auto read = [this](const std::string& text) {
        _replaysInfo = FromJson<ReplaysInfo>(text, INDEX);
        // No id could follow it.
        std::erase_if(_replaysInfo.Replays, [](const ReplayInfo& info) { return info.Id > INT_MAX / 2; });
    };
    if (ReadOrCopy(index, read)) return;
    ReadOrCopy(CopyOf(index), read);
    SaveReplaysInfo();
}

ReplayController::~ReplayController() = default;

void ReplayController::AddTimeToReplay(const LastMatchInfo& match, engine::TimeNumber time, const BaseTeam& user,
                                       const OpponentTeam& opponent, int64_t seed, float injuryCoef,
                                       const Bonuses& bonus) {
    if (time == engine::TimeNumber::FIRST_TIME) {
        _currentMatchReplay = std::make_unique<MatchForReplay>();
        _currentMatchReplay->MatchType = match.Type;
        _currentMatchReplay->MatchStateID = match.MatchStateID;
        _currentMatchReplay->MatchStateStage = match.MatchStateStage;
        _currentMatchReplay->MatchStateTier = match.MatchStateTier;
    }
    if (!_currentMatchReplay) return;
    _currentMatchReplay->AddTime(time, user, opponent, seed, bonus);
    _currentMatchReplay->InjuryCoef = injuryCoef;
}

void ReplayController::SaveMatch(const engine::TimeRecord& lastTime) {
    const std::unique_ptr<MatchForReplay> replay = std::move(_currentMatchReplay);
    if (!replay) return;
    std::vector<ReplayInfo>& all = _replaysInfo.Replays;
    int id = all.empty() ? 0 : all.back().Id + 1;
    try {
        while (exists(PathById(id))) ++id;  // One that the index has lost.
        const std::string bytes = replay->Serialize();
        // A match that was cut off just before its reward comes to its end a second time.
        if (!all.empty() && ReadFileIfThere(PathById(all.back().Id)) == bytes) return;
        ReplaceFile(PathById(id), bytes, Outlives::PROCESS);
        all.push_back(InfoOf(id, *replay, lastTime));
        all.back().Checksum = Sha256(bytes);
    } catch (const std::runtime_error& error) {
        return Log(LogLevel::Error, std::string("Can't save replay ") + error.what());
    }
    while (!all.empty() && std::ssize(all) > Game::Parameters().GlobalParams.SaveReplayCount)
        DeleteReplay(all.front().Id, false);
    SaveReplaysInfo();
}

void ReplayController::CancelReplayMatch() { _currentMatchReplay.reset(); }

const std::vector<ReplayInfo>& ReplayController::Replays() {
    const size_t count = _replaysInfo.Replays.size();
    for (const ReplayInfo& info : std::vector(_replaysInfo.Replays))
        if (info.GeneratorVersion != MatchForReplay::GENERATOR_VERSION) DeleteReplay(info.Id, false);
    if (_replaysInfo.Replays.size() != count) SaveReplaysInfo();
    return _replaysInfo.Replays;
}

std::shared_ptr<const MatchForReplay> ReplayController::LoadReplayById(int id) const try {
    // Damage that still reads as a record would stop the match engine.
    const std::string bytes = ReadFile(PathById(id));
    const auto info = std::ranges::find(_replaysInfo.Replays, id, &ReplayInfo::Id);
    if (info != _replaysInfo.Replays.end() && !info->Checksum.empty() && info->Checksum != Sha256(bytes))
        throw std::runtime_error("the file is damaged");
    return std::make_shared<MatchForReplay>(MatchForReplay::Deserialize(bytes));
} catch (const std::runtime_error& error) {
    Log(LogLevel::Error, Format("Can't read replay {0}: {1}", id, error.what()));
    return nullptr;
}

void ReplayController::DeleteReplay(int id, bool save) {
    std::error_code error;
    std::filesystem::remove(PathById(id), error);
    if (error) Log(LogLevel::Error, PathById(id).string() + ": " + error.message());
    std::vector<ReplayInfo>& all = _replaysInfo.Replays;
    if (const auto found = std::ranges::find(all, id, &ReplayInfo::Id); found != all.end()) all.erase(found);
    if (save) SaveReplaysInfo();
}

void ReplayController::Clean() {
    while (!_replaysInfo.Replays.empty()) DeleteReplay(_replaysInfo.Replays.front().Id, false);
    SaveReplaysInfo();
}

void ReplayController::SaveReplaysInfo() const try {
    for (const auto& file : {_pathToReplays / INDEX, CopyOf(_pathToReplays / INDEX)})
        ReplaceFile(file, ToJson(), Outlives::PROCESS);
} catch (const std::runtime_error& error) { Log(LogLevel::Error, error.what()); }

std::string ReplayController::ToJson() const { return base::ToJson(_replaysInfo, 2); }

std::filesystem::path ReplayController::PathById(int id) const {
    return _pathToReplays / ("replay_" + std::to_string(id) + ".replay");
}

}  // namespace client
