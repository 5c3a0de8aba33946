#pragma once

#include "platform/animation/figure/Motion.h"

#include <cstdint>
#include <deque>
#include <unordered_map>

namespace platform {

// Names of states, triggers and parameters as numbers that are the same in every run; never 0.
constexpr int32_t FigureHash(std::string_view name) {
    uint32_t hash = 2166136261u;
    for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
    return hash ? static_cast<int32_t>(hash) : 1;
}

// Something that a figure's animator can be in: a motion with its dials set, or turned by parameters.
struct FigureState {
    struct Blend {
        std::string parameter;
        int32_t hash;
        int dial;
        float atZero, atOne;  // The parameter's values at the dial's two ends.
    };

    std::string name;
    int32_t hash = 0;
    const Motion* motion = nullptr;
    bool mirrored = false;
    Motion::Dials dials{0};
    std::vector<Blend> blends;                              // Two at most.
    std::map<std::string, std::string, std::less<>> notes;  // For whoever uses the set.

    std::string_view Note(std::string_view key, std::string_view otherwise = {}) const;
    void TurnDial(Motion::Dials& turned, int32_t parameter, float value) const;
    Stance At(float seconds, Motion::Dials turned) const;
};

// All that a figure can do, from files as content/figures/README.md describes them.
class MotionSet {
public:
    // What a file names must stand above, or in one read before. Throws std::runtime_error "file:line: ...".
    void Read(const std::string& fileName, std::string_view text);

    const std::deque<FigureState>& States() const { return _states; }
    const FigureState* Find(int32_t hash) const;
    const FigureState* Find(std::string_view name) const { return Find(FigureHash(name)); }
    const FigureState& Get(std::string_view name) const;  // Throws when there is none.

private:
    const Motion& ReadMotionName(WordLine& line) const;
    void ReadState(WordLine& line);

    std::map<std::string, Motion> _motions;
    std::deque<FigureState> _states;
    std::unordered_map<int32_t, const FigureState*> _statesByHash;
};

}  // namespace platform
