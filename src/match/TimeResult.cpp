#include "match/TimeResult.h"

#include "app/Game.h"
#include "base/Text.h"
#include "engine/core/Generator.h"
#include "match/Match.h"
#include "match/OpponentTeam.h"
#include "match/PvPStates.h"
#include "match/TimeGeneration.h"
#include "model/GameState.h"
#include "model/squad/AutoSchemesCombination.h"
#include "model/squad/PlayerTeam.h"

#include <ranges>

namespace client {

using engine::TimeNumber;

namespace {
PlayerPtr AsPlayer(const engine::FootballerPtr& footballer) {
    if (auto player = std::dynamic_pointer_cast<Player>(footballer)) return player;
    throw std::logic_error("the engine's copy of a footballer is in a list that Statistics::FootballerLists() lacks");
}
bool IsIn(const std::vector<PlayerPtr>& list, const PlayerPtr& player) { return std::ranges::count(list, player) > 0; }

// The lists run over the whole match, with one entry for each card.
auto OfThisTime(std::vector<engine::FootballerPtr> engine::Statistics::*list, const engine::Statistics& stats,
                const engine::Statistics* before) {
    return stats.*list | std::views::drop(before ? (before->*list).size() : 0);
}

vamra::UpdatedKicker ReportOn(const Player& player) {
    vamra::UpdatedKicker report;
    report.set_kicker_id(player.PlayerId());
    report.set_disqual(player.Kicker().disqual());
    report.set_injury(player.Injury());
    report.set_position(player.Kicker().position());
    report.set_current_position(static_cast<vamra::Position>(player.CurrentPositionOnField()));
    return report;
}

void UpdateInjuriesFromStatistics(const Match& match, const auto& noteChanged) {
    using enum Player::Validation;
    const engine::Statistics& stats = match.CurrentTimeRecord()->Stats;
    for (const engine::FootballerPtr& footballer : stats.SeriousInjuredFootballers) {
        AsPlayer(footballer)->SetInjury(vamra::HEAVY, Required);
        noteChanged(AsPlayer(footballer));
    }
    for (const engine::FootballerPtr& footballer : stats.MinorInjuredFootballers) {
        const PlayerPtr player = AsPlayer(footballer);
        const bool ours = IsIn(match.PlayerTeam().TeamList(), player);
        Formation& lineup = ours ? *match.PlayerTeam().HalfTimeFormation : *match.OpponentTeam()->HalfTimeFormation;
        if (!lineup.LightInjuredPlayers.insert(player).second || player->Injury() == vamra::HEAVY) continue;
        player->SetInjury(vamra::LIGHT, ours ? Required : NotNeeded);
        noteChanged(player);
    }
}

void UpdateCardsFromStatistics(const Match& match, const auto& noteChanged) {
    const engine::Statistics& stats = match.CurrentTimeRecord()->Stats;
    const engine::Statistics* before = match.GetPrevStatistic(match.CurrentTimeNumber());
    for (const engine::FootballerPtr& footballer : OfThisTime(&engine::Statistics::RedCardFootballers, stats, before)) {
        const PlayerPtr player = AsPlayer(footballer);
        ++player->RedCards;
        player->SetDisqualificationFlag(player->Kicker().disqual() | static_cast<int>(match.Type()));
        noteChanged(player);
    }
    for (const engine::FootballerPtr& footballer :
         OfThisTime(&engine::Statistics::YellowCardFootballers, stats, before))
        ++AsPlayer(footballer)->YellowCards;
}
}  // namespace

std::vector<PlayerPtr> UpdatePlayersFromStatistics(const Match& match) {
    std::vector<PlayerPtr> changed;
    const auto noteChanged = [&](const PlayerPtr& player) {
        if (IsIn(match.PlayerTeam().TeamList(), player) && !IsIn(changed, player)) changed.push_back(player);
    };
    UpdateInjuriesFromStatistics(match, noteChanged);
    UpdateCardsFromStatistics(match, noteChanged);
    if (!changed.empty()) Game::State().SchemesCombination().ClearSchemes();
    return changed;
}

vamra::PvPTimeView GetTimeResult(const Match& match, const std::vector<PlayerPtr>& changed) {
    const OpponentTeam& opponent = *match.OpponentTeam();
    const engine::TimeRecord& record = *match.CurrentTimeRecord();
    vamra::PvPTimeView view;
    view.set_match_id(match.CurrentMatchId());
    view.set_state(ToPvPState(match.CurrentTimeNumber()));
    view.set_time_length_sec(static_cast<int>(record.Frames.size()) / MatchEngine().KeyFramesByRealSecond());
    view.set_final_time(match.IsItLastTime());
    for (const PlayerPtr& player : changed) *view.add_kickers() = ReportOn(*player);

    const bool shootOut = match.CurrentTimeNumber() == TimeNumber::PENALTY_SHOOTOUT;
    const engine::Scores& goals = shootOut ? match.RecordOf(TimeNumber::EXTRA_TIME)->Stats.Scores : record.Stats.Scores;
    const auto fill = [&](vamra::TeamScore& score, engine::TeamType side) {
        score.set_profile_id(IsOpponentEvent(side, opponent.IsGuest()) ? opponent.ProfileID
                                                                       : match.PlayerTeam().ProfileID);
        score.set_score(goals.Of(side));
        score.set_penalty(shootOut ? record.Stats.Scores.Of(side) - goals.Of(side) : -1);
    };
    vamra::PvPTimeResult& result = *view.mutable_last_time_result();
    result.set_match_id(view.match_id());
    result.set_state(view.state());
    fill(*result.mutable_first_team_score(), engine::TeamType::HOME);
    fill(*result.mutable_second_team_score(), engine::TeamType::GUEST);

    const vamra::TeamScore& own = opponent.IsGuest() ? result.first_team_score() : result.second_team_score();
    const vamra::TeamScore& other = opponent.IsGuest() ? result.second_team_score() : result.first_team_score();
    Log(LogLevel::Info,
        Format("<color=red> MatchId:{0}   Player:{1} ProfileId:{2}  Opponent:{3} ProfileId:{4} FinalTime:{5}</color>",
               match.CurrentMatchId(), own.score(), own.profile_id(), other.score(), other.profile_id(),
               view.final_time()));
    return view;
}

}  // namespace client
