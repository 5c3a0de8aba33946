#include "matchui/MatchSides.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "engine/core/TimeRecord.h"
#include "model/Formats.h"
#include "model/GameState.h"

namespace client {

using engine::GameEventType;
using engine::TeamType;

Match& CurrentMatch() { return Game::Match(); }

TeamType UserSide() {
    const auto& opponent = CurrentMatch().OpponentTeam();
    return !opponent || opponent->IsGuest() ? TeamType::HOME : TeamType::GUEST;
}

TeamType OpponentSide() { return UserSide() == TeamType::HOME ? TeamType::GUEST : TeamType::HOME; }

const BaseTeam& TeamOf(TeamType side) {
    if (side == UserSide()) return CurrentMatch().PlayerTeam();
    return *Weak(CurrentMatch().OpponentTeam().get());
}

SidePair FromUserSide(const engine::Scores& pair) { return {pair.Of(UserSide()), pair.Of(OpponentSide())}; }

ShownScore ScoreOf(const engine::Frame& frame) {
    const SidePair all = FromUserSide(frame.scores);
    const auto* shootOut = dynamic_cast<const engine::PenaltyShootoutFrame*>(&frame);
    if (!shootOut) return {all, {}};
    const SidePair kicks = FromUserSide(shootOut->penaltyScores);
    return {{all.user - kicks.user, all.opponent - kicks.opponent}, kicks};
}

std::string ClockText(int seconds, int additionalTime) {
    const std::string clock = Format("{0:00}:{1:00}", seconds / 60, seconds % 60);
    return additionalTime > 0 ? clock + Format("<color=grey> +{0}</color>", additionalTime / 60) : clock;
}

static std::optional<engine::TimeNumber> TimeOf(const engine::GameEvent& event) {
    for (const auto& time : CurrentMatch().TimeRecords())
        if (event.FrameNumber < time->Stats.FramesCount || time == CurrentMatch().CurrentTimeRecord())
            return time->TimeNumber();
    return {};
}

std::string MinuteOf(const engine::GameEvent& event) {
    const auto time = TimeOf(event);
    if (!time || !event.GameEventParams || time == engine::TimeNumber::PENALTY_SHOOTOUT) return {};
    return FormatEventTime(event.GameEventParams->Second, *time);
}

GameEventType KindOf(const engine::GameEvent& event) {
    const auto* goal = event.As<engine::GoalEventParams>();
    return goal && event.EventType == GameEventType::GOAL ? goal->GoalType : event.EventType;
}

SpriteRef EventIcon(const engine::GameEvent& event) {
    using enum ResourceNames;
    constexpr std::pair<GameEventType, ResourceNames> ICONS[] = {
        {GameEventType::GOAL, TimelineEventGoal},
        {GameEventType::AUTOGOAL, TimelineEventAutoGoal},
        {GameEventType::PENALTY_GOAL, TimelineEventPenalty},
        {GameEventType::PENALTY_FAIL, TimelineEventPenaltyX},
        {GameEventType::YELLOW_CARD, TimelineEventYellowCard},
        {GameEventType::SECOND_YELLOW_CARD, TimelineEventRedYellowCard},
        {GameEventType::RED_CARD, TimelineEventRedCard},
        {GameEventType::SERIUOS_INJURY, TimelineEventHeavyTrauma},
        {GameEventType::MINOR_INJURY, TimelineEventLightTrauma},
        {GameEventType::SUBSTITUTION, TimelineEventSubstitution},
    };
    if (!event.As<engine::TeamEventParams>()) return nullptr;
    for (const auto& [kind, icon] : ICONS)
        if (kind == KindOf(event)) return Game::AssetsManager().GetSprite(icon);
    return nullptr;
}

}  // namespace client
