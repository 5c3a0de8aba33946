/*
 * Reads motions written as lines of words and samples them at a time and a setting of the dials.
 * The header comes first, because its length, dials and kind decide how later lines are read and
 * sampled. Numbers in keys are kept as sums of a constant and dial factors until Sample turns them
 * into knots for SplineThrough. In a gait the left foot and hand are taken from the right ones,
 * half a cycle apart.
 */
#include "platform/animation/figure/Motion.h"

#include <algorithm>
#include <charconv>
#include <span>

namespace platform {

namespace {
constexpr std::string_view CHANNEL_NAMES[] = {"hips",  "lean",  "footR",  "footL", "knees", "twist", "look",
                                              "handR", "handL", "elbows", "prop",  "palm",  "mouth", "turn"};
constexpr size_t MOST_KEYS = 20, KEYS_AROUND_A_LOOP = 2;

struct Knot {
    float time;
    glm::vec4 value;
};

// A cubic that never overshoots a key: equal keys hold still, and nothing sinks into the ground.
glm::vec4 SplineThrough(std::span<const Knot> knots, float time) {
    const int last = static_cast<int>(knots.size()) - 1;
    if (last == 0) return knots[0].value;
    const auto knot = [&](int index) -> const Knot& { return knots[static_cast<size_t>(index)]; };
    // Stops at the last pair of knots, so a later time is clamped to the final value.
    int i = 0;
    while (i < last - 1 && time > knot(i + 1).time) ++i;
    const auto slope = [&](int k) {
        if (k < 0 || k >= last) return glm::vec4(0);
        return (knot(k + 1).value - knot(k).value) / std::max(knot(k + 1).time - knot(k).time, 1e-4f);
    };
    const auto tangent = [](glm::vec4 a, glm::vec4 b) {
        // Slopes of the same sign give their harmonic mean and opposite ones 0, so the curve lies
        // flat at a peak: 1 and 3 give 1.5, 2 and -2 give 0.
        return (a * glm::abs(b) + b * glm::abs(a)) / (glm::abs(a) + glm::abs(b) + 1e-6f);
    };
    const float span = std::max(knot(i + 1).time - knot(i).time, 1e-4f);
    const float u = std::clamp((time - knot(i).time) / span, 0.f, 1.f);
    const glm::vec4 bulge = tangent(slope(i - 1), slope(i)) * (1 - u) - tangent(slope(i), slope(i + 1)) * u;
    return glm::mix(knot(i).value, knot(i + 1).value, u * u * (3 - 2 * u)) + bulge * span * u * (1 - u);
}
}  // namespace

Motion::Motion(WordLine& header) : _seconds(header.Number()) {
    if (_seconds <= 0) header.Fail("a length above 0");
    if (header.Take("dials")) _dials = header.Word("letters");
    if (std::ssize(_dials) > Dials::length()) header.Fail("four dials at most");
    if (header.Take("loop")) _kind = Kind::Loop;
    // The stride may contain dial letters, so the dials have to be known by now.
    if (header.Take("gait")) _kind = Kind::Gait, _stride = ReadSum(header.Word("a stride"), header);
    header.ExpectEnd();
}

void Motion::TakeOver(const Motion& other, WordLine& line) {
    // Factors are stored by a dial's position, not its letter, so the other's dials must be the
    // first of these.
    if (!_dials.starts_with(other._dials)) line.Fail("a motion with the same dials");
    _keys = other._keys;
    _marks = other._marks;
}

int Motion::DialOf(char letter, const WordLine& line) const {
    const size_t index = _dials.find(letter);
    if (index == std::string::npos) line.Fail("one of the dials \"" + _dials + "\"");
    return static_cast<int>(index);
}

Motion::Sum Motion::ReadSum(const std::string& word, const WordLine& line) const {
    Sum sum;
    for (const char *at = word.data(), *end = at + word.size(); at != end;) {
        float term = 0;
        // from_chars takes a minus but no plus, so a plus is skipped; fixed keeps an "e" after a
        // number from being read as an exponent. ".4+1.2h" gives the constant .4 and the factor
        // 1.2 for h, which makes 1 when h is .5.
        const auto read = std::from_chars(at + (*at == '+'), end, term, std::chars_format::fixed);
        if (read.ec != std::errc()) line.Fail("a sum such as .4+1.2h in place of \"" + word + "\"");
        at = read.ptr;
        if (at != end && *at != '+' && *at != '-')
            sum.factors[DialOf(*at++, line)] += term;
        else
            sum.constant += term;
    }
    return sum;
}

std::vector<Motion::Key> Motion::ReadKeys(WordLine& line) const {
    std::vector<Key> keys;
    do {
        Key& key = keys.emplace_back();
        key.time = ReadSum(line.Word("a time"), line);
        if (keys.size() > 1 && key.time.constant <= keys.rbegin()[1].time.constant) line.Fail("rising times");
        key.staysPut = keys.size() > 1 && line.Take("=");
        // After "=" the first three values come from the key before, so the next number is the
        // fourth.
        for (size_t i = key.staysPut ? 3 : 0; !line.AtEnd() && !line.Take("|"); ++i) {
            if (i == key.value.size()) line.Fail("\"|\" after four values");
            key.value[i] = ReadSum(line.Word(), line);
        }
    } while (!line.AtEnd());
    // Sample's array has room for no more.
    if (keys.size() > MOST_KEYS) line.Fail("fewer keys");
    return keys;
}

void Motion::ReadLine(WordLine& line) {
    if (line.Take("marks")) {
        while (!line.AtEnd()) {
            const std::string name = line.Word();
            _marks[name] = line.Number();
        }
    } else if (line.Take("hands")) {
        _keys[Stance::HAND_R] = _keys[Stance::HAND_L] = ReadKeys(line);
    } else if (line.Take("feet")) {
        _keys[Stance::FOOT_R] = _keys[Stance::FOOT_L] = ReadKeys(line);
        // The left foot is mirrored sideways, in the dial factors as well.
        for (Key& key : _keys[Stance::FOOT_L]) key.value[0] = {-key.value[0].constant, -key.value[0].factors};
    } else {
        const auto channel = std::ranges::find(CHANNEL_NAMES, line.Word());
        if (channel == std::end(CHANNEL_NAMES)) line.Fail("a channel");
        _keys[static_cast<size_t>(channel - CHANNEL_NAMES)] = ReadKeys(line);
    }
}

std::optional<float> Motion::Mark(std::string_view name) const {
    const auto found = _marks.find(name);
    return found == _marks.end() ? std::nullopt : std::optional(found->second);
}

// A gait's foot is written relative to the body but followed relative to the ground, where "=" lets it stand still.
glm::vec4 Motion::Sample(int channel, float seconds, Dials dials) const {
    // The way of the body is added to the foot's z. With a stride of 1.2 in 1 second, a foot that
    // stays put at .3 from 0 to .5 is still at .3 on the ground, and the last line turns this into
    // .3 - .6 = -.3 relative to the body.
    const glm::vec4 speed(0, 0, channel == Stance::FOOT_R ? Stride(dials) / _seconds : 0, 0);
    // Room for 20 keys doubled by a gait, and for two more on either side: 44. knots begins at the
    // third, so that -1 and -2 are valid indices.
    std::array<Knot, 2 * (MOST_KEYS + KEYS_AROUND_A_LOOP)> room;
    Knot* const knots = room.data() + KEYS_AROUND_A_LOOP;
    int count = 0;
    for (const Key& key : _keys[static_cast<size_t>(channel)]) {
        Knot& knot = knots[count++];
        knot.time = key.time.At(dials);
        for (int i = 0; i < 4; ++i) knot.value[i] = key.value[static_cast<size_t>(i)].At(dials);
        knot.value =
            key.staysPut ? glm::vec4(glm::vec3(knots[count - 2].value), knot.value.w) : knot.value + speed * knot.time;
    }
    if (!Loops()) return SplineThrough({knots, static_cast<size_t>(count)}, seconds);

    if (_kind == Kind::Gait && channel != Stance::FOOT_R && channel != Stance::HAND_R) {
        // These channels are written for half a cycle; the other half repeats them mirrored.
        for (int i = 0; i < count; ++i)
            knots[count + i] = {knots[i].time + _seconds / 2, Stance::Mirrored(channel, knots[i].value)};
        count *= 2;
    }
    const auto lapsOn = [&](const Knot& knot, float laps) {
        return Knot{knot.time + laps * _seconds, knot.value + speed * laps * _seconds};
    };
    // Knots from the laps before and after carry the curve smoothly across the seam. The order
    // lets a single key work as well: its second copy is made from its first.
    for (int i = 0; i < static_cast<int>(KEYS_AROUND_A_LOOP); ++i) {
        knots[count + i] = lapsOn(knots[i], 1);
        knots[-1 - i] = lapsOn(knots[count - 1 - i], -1);
    }
    seconds = glm::mod(seconds, _seconds);
    return SplineThrough({room.data(), static_cast<size_t>(count) + 2 * KEYS_AROUND_A_LOOP}, seconds) - speed * seconds;
}

Stance Motion::At(float seconds, Dials dials) const {
    Stance stance;
    for (int channel = 0; channel < Stance::COUNT; ++channel) {
        const bool followsRight = _kind == Kind::Gait && (channel == Stance::FOOT_L || channel == Stance::HAND_L);
        const int written = channel - followsRight;
        // A channel without keys keeps the value of a fresh Stance.
        if (_keys[static_cast<size_t>(written)].empty()) continue;
        stance[channel] = followsRight ? Stance::Mirrored(channel, Sample(written, seconds + _seconds / 2, dials))
                                       : Sample(channel, seconds, dials);
    }
    return stance;
}

}  // namespace platform
