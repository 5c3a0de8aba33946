#pragma once

#include "engine/core/GameEvents.h"

#include <array>
#include <optional>
#include <vector>

namespace engine {

inline constexpr int MaxSubstitutionsInMatch = 3;

// The match so far. Each time begins with a copy of what stood before it and counts on.
struct Statistics {
    engine::Scores Scores;
    engine::Scores Shots;
    engine::Scores ShotsOnGoal;
    engine::Scores Corners;
    engine::Scores Fouls;
    engine::Scores BallPossession;  // Frames.
    engine::Scores YellowCards;
    engine::Scores RedCards;
    engine::Scores AllPasses;
    engine::Scores AccuratePasses;
    engine::Scores SubstitutionsRemains{MaxSubstitutionsInMatch, MaxSubstitutionsInMatch};

    // Those that the match's story is told from: goals, penalties, cards, injuries and substitutions.
    std::vector<std::shared_ptr<const GameEvent>> GameEvents;
    std::vector<Pair<FootballerPtr, FootballerPtr>> Substitutions;  // (off, on)
    std::vector<FootballerPtr> YellowCardFootballers;               // One entry for each card.
    std::vector<FootballerPtr> RedCardFootballers;
    std::vector<FootballerPtr> MinorInjuredFootballers;
    std::vector<FootballerPtr> SeriousInjuredFootballers;
    auto FootballerLists() {  // Every list above: a new one belongs in here too.
        return std::array{&YellowCardFootballers, &RedCardFootballers, &MinorInjuredFootballers,
                          &SeriousInjuredFootballers};
    }

    // Who kicked off the first time. Each time has an order and a seed of its own, which would draw that anew.
    std::optional<TeamType> TeamBeginsMatch;
    int FramesCount = 0;  // Kept frames; the number that the next one gets.
};

}  // namespace engine
