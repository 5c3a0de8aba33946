#pragma once

#include "engine/core/Frame.h"
#include "match/Match.h"
#include "match/OpponentTeam.h"
#include "model/squad/PlayerTeam.h"
#include "platform/render/Sprite.h"

// The current match as the user sees it: his side first, and its moments in words and pictures.
namespace client {

struct Frame2d;

Match& CurrentMatch();
engine::TeamType UserSide();
engine::TeamType OpponentSide();
const BaseTeam& TeamOf(engine::TeamType side);

struct SidePair {
    int user = 0, opponent = 0;
    bool operator==(const SidePair&) const = default;
};
SidePair FromUserSide(const engine::Scores& pair);

// A frame's score counts the kicks of a shoot-out too; a board does not.
struct ShownScore {
    SidePair goals;
    std::optional<SidePair> shootOut;
};
ShownScore ScoreOf(const engine::Frame& frame);

std::string ClockText(int seconds, int additionalTime);        // "45:00", and the added minutes in grey.
std::string MinuteOf(const engine::GameEvent& event);          // Empty in a shoot-out.
engine::GameEventType KindOf(const engine::GameEvent& event);  // Tells own goals and penalties from other goals.
SpriteRef EventIcon(const engine::GameEvent& event);           // nullptr: it is no part of the match's story.

}  // namespace client
