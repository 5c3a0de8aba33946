/*
 * Turns lines of "motion" and "state" into motions and states, and finds states again by the hash
 * of their names. Read remembers the motion begun last and gives it each line that starts neither
 * a motion nor a state, while a state is complete in its one line and leaves that motion current.
 * States point into _motions and _statesByHash points into _states, so both must be containers
 * whose elements stay where they are while more are added.
 */
#include "platform/animation/figure/MotionSet.h"

#include <algorithm>
#include <stdexcept>

namespace platform {

std::string_view FigureState::Note(std::string_view key, std::string_view otherwise) const {
    const auto found = notes.find(key);
    return found == notes.end() ? otherwise : found->second;
}

// Maps the value to 0..1 along the blend's range and leaves the dials of other parameters as they
// were. From atZero 2 to atOne 6, a value of 3 gives .25 and one of 9 gives 1; the range may also
// run downwards. ReadState refuses equal ends, which would divide by zero here.
void FigureState::TurnDial(Motion::Dials& turned, int32_t parameter, float value) const {
    for (const Blend& blend : blends)
        if (blend.hash == parameter)
            turned[blend.dial] = std::clamp((value - blend.atZero) / (blend.atOne - blend.atZero), 0.f, 1.f);
}

Stance FigureState::At(float seconds, Motion::Dials turned) const {
    const Stance stance = motion->At(seconds, turned);
    return mirrored ? stance.Mirrored() : stance;
}

void MotionSet::Read(const std::string& fileName, std::string_view text) {
    Motion* motion = nullptr;
    for (WordLine& line : WordLine::AllOf(fileName, text)) {
        if (line.Take("motion")) {
            const std::string name = line.Word();
            // The motion is built from the rest of the line only if the name is new.
            const auto [entry, isNew] = _motions.try_emplace(name, line);
            if (!isNew) line.Fail("a name of its own");
            motion = &entry->second;
        } else if (line.Take("state")) {
            ReadState(line);
        } else if (!motion) {
            line.Fail("\"motion\" or \"state\"");
        } else if (line.Take("like")) {
            motion->TakeOver(ReadMotionName(line), line);
        } else {
            motion->ReadLine(line);
        }
    }
}

const Motion& MotionSet::ReadMotionName(WordLine& line) const {
    const auto found = _motions.find(line.Word("a motion"));
    if (found == _motions.end()) line.Fail("a motion that stands above");
    return found->second;
}

void MotionSet::ReadState(WordLine& line) {
    FigureState state;
    state.name = line.Word();
    state.hash = FigureHash(state.name);
    // Compares hashes, so two different names that share a hash are refused as well.
    if (Find(state.hash)) line.Fail("a name of its own");
    state.motion = &ReadMotionName(line);
    state.mirrored = line.Take("mirrored");
    while (!line.AtEnd()) {
        if (line.Take("blend")) {
            const std::string parameter = line.Word("a parameter");
            const int dial = state.motion->DialOf(line.Word("a dial")[0], line);
            const float atZero = line.Number(), atOne = line.Number();
            if (atZero == atOne || state.blends.size() == 2) line.Fail("two blends at most, each over a range,");
            state.blends.push_back({parameter, FigureHash(parameter), dial, atZero, atOne});
            continue;
        }
        const std::string& word = line.Word();
        const size_t sign = word.find('=');
        if (sign == std::string::npos) line.Fail("\"blend\" or KEY=VALUE");
        // One letter before the sign sets a dial to a number, as in "h=0.5"; a longer key becomes
        // a note, and a later note of the same key replaces it.
        if (sign == 1)
            state.dials[state.motion->DialOf(word[0], line)] = line.NumberIn(word.substr(2));
        else
            state.notes[word.substr(0, sign)] = word.substr(sign + 1);
    }
    // From here on the name and hash must come from the kept state, since the local one has been
    // moved from.
    const FigureState& kept = _states.emplace_back(std::move(state));
    _statesByHash[kept.hash] = &kept;
}

const FigureState* MotionSet::Find(int32_t hash) const {
    const auto found = _statesByHash.find(hash);
    return found == _statesByHash.end() ? nullptr : found->second;
}

const FigureState& MotionSet::Get(std::string_view name) const {
    if (const FigureState* state = Find(name)) return *state;
    throw std::runtime_error("the figure has no state \"" + std::string(name) + "\"");
}

}  // namespace platform
