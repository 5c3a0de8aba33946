// make-sound RECIPE.xml FILE.wav: synthesises a sound; the same recipe always gives the same one.
//
//   <sound seconds="1.5" peak="0.6" room="0.3" loop="false">       a loop's tails wrap around to its start
//     <voice wave="sine" pitch="440" glide="0.5" start="0" seconds="0.2" volume="1"/>
//   </sound>
//
// A voice is one note, or many:
//   wave       sine, triangle, saw, or noise in a band around the pitch, as narrow as `narrow` says
//   pitch      hertz or a note such as C#5; `glide` multiplies it by the note's end
//   attack, release   seconds of fading in and out; in between it dies away by `decay` (1/seconds)
//   vibrato, tremolo  "rate depth": pitch and loudness waver
//   notes      in place of the pitch, one for each `step` seconds: "C4 E4+G4 . C5" (+ together, . a rest), `repeat`
//   times copies     a crowd of them, each up to `scatter` seconds later and `spread` octaves higher or lower
#include "base/Files.h"
#include "base/XmlValues.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <random>

using namespace base;

namespace {
constexpr int RATE = 44100;
constexpr double TURN = 2 * std::numbers::pi;

enum class Wave { SINE, TRIANGLE, SAW, NOISE };
std::array<std::pair<std::string_view, Wave>, 4> Names(Wave) {
    return {{{"sine", Wave::SINE}, {"triangle", Wave::TRIANGLE}, {"saw", Wave::SAW}, {"noise", Wave::NOISE}}};
}

struct Waver {
    double rate = 0, depth = 0;
    double At(double seconds) const { return depth == 0 ? 1 : 1 + depth * std::sin(TURN * rate * seconds); }
};
bool FromText(std::string_view text, Waver& waver) {
    const auto parts = Split(text, ' ');
    return parts.size() == 2 && base::FromText(parts[0], waver.rate) && base::FromText(parts[1], waver.depth);
}

bool ReadPitch(std::string_view text, double& hertz) {
    const size_t letter = text.empty() ? text.npos : std::string_view("C D EF G A B").find(text[0]);
    if (letter == text.npos) return base::FromText(text, hertz) && hertz > 0;
    const bool sharp = text.substr(1).starts_with('#');
    int octave = 0;
    if (!base::FromText(text.substr(1 + sharp), octave)) return false;
    hertz = 440 * std::exp2(octave - 4 + (static_cast<double>(letter + sharp) - 9) / 12);
    return true;
}

struct Voice {
    Wave wave = Wave::SINE;
    double start = 0, seconds = .2, volume = 1, glide = 1, narrow = 1;
    double attack = .003, release = .02, decay = 0;
    double step = .1, scatter = 0, spread = 0;
    int repeat = 1, copies = 1;
    Waver vibrato, tremolo;
    std::vector<std::vector<double>> chords;

    Voice(const XmlFile& file, pugi::xml_node node) {
        const auto read = [&](const char* name, auto& value) { ReadAttribute(file, node, name, value); };
        read("wave", wave), read("start", start), read("seconds", seconds), read("volume", volume);
        read("glide", glide), read("narrow", narrow), read("attack", attack), read("release", release);
        read("decay", decay), read("step", step), read("scatter", scatter), read("spread", spread);
        read("repeat", repeat), read("copies", copies), read("vibrato", vibrato), read("tremolo", tremolo);
        for (const auto chord : Split(node.attribute(node.attribute("notes") ? "notes" : "pitch").value(), ' ')) {
            if (chord.empty()) continue;
            chords.emplace_back();
            if (chord == ".") continue;
            for (const auto note : Split(chord, '+'))
                if (!ReadPitch(note, chords.back().emplace_back())) file.Fail(node, "no pitch: " + std::string(note));
        }
        if (chords.empty() || start < 0 || step < 0 || scatter < 0) file.Fail(node, "a pitch, and no time below 0");
    }

    double Loudness(double at) const {
        const double edges = std::min({1., at / attack, (seconds - at) / release});
        return volume * edges * edges * (3 - 2 * edges) * std::exp(-decay * at) * tremolo.At(at);
    }
};

class Track {
public:
    Track(double seconds, bool loops) : _samples(static_cast<size_t>(seconds * RATE)), _loops(loops) {}

    void Add(const Voice& voice) {
        for (size_t i = 0; i < voice.chords.size() * static_cast<size_t>(voice.repeat); ++i)
            for (const double pitch : voice.chords[i % voice.chords.size()])
                for (int copy = 0; copy < voice.copies; ++copy) {
                    const double start = voice.start + static_cast<double>(i) * voice.step + Unit() * voice.scatter;
                    AddNote(voice, start, pitch * std::exp2((Unit() * 2 - 1) * voice.spread));
                }
    }

    // Echoes whose delays share no divisor, so that they blend.
    void AddRoom(double amount) {
        const std::vector<double> dry = _samples;
        for (const size_t delay : {1559, 2089, 2687, 3343}) {
            std::vector<double> line(delay);
            double soft = 0;
            for (size_t i = 0; i < dry.size() * (_loops ? 2 : 1); ++i) {
                double& heard = line[i % delay];
                soft += (heard - soft) * .4;
                if (!_loops || i >= dry.size()) _samples[i % dry.size()] += soft * amount * .5;
                heard = dry[i % dry.size()] + soft * .72;
            }
        }
    }

    std::string Wav(double peak) const {
        double loudest = 1e-9;
        for (const double sample : _samples) loudest = std::max(loudest, std::abs(sample));
        std::string file;
        const auto put = [&file](size_t value, int bytes) {
            for (int i = 0; i < bytes; ++i) file += static_cast<char>(value >> 8 * i);
        };
        file += "RIFF", put(36 + _samples.size() * 2, 4);
        file += "WAVEfmt ", put(16, 4), put(1, 2), put(1, 2), put(RATE, 4), put(RATE * 2, 4), put(2, 2), put(16, 2);
        file += "data", put(_samples.size() * 2, 4);
        for (size_t i = 0; i < _samples.size(); ++i) {
            const double fade = _loops ? 1 : std::min(1., static_cast<double>(_samples.size() - i) / (RATE * .02));
            put(static_cast<size_t>(std::lround(_samples[i] / loudest * std::min(peak, 1.) * fade * 32767)), 2);
        }
        return file;
    }

private:
    double Unit() { return static_cast<double>(_chance()) / std::minstd_rand::max(); }

    void AddNote(const Voice& voice, double start, double pitch) {
        double phase = 0, low = 0, band = 0, hertz = 0, loudness = 0, change = 0;
        constexpr size_t BLOCK = 16;  // Pitch and loudness are worked out only so often.
        const auto first = static_cast<size_t>(start * RATE);
        for (size_t i = 0; i < static_cast<size_t>(voice.seconds * RATE); ++i) {
            if (!_loops && first + i >= _samples.size()) return;
            if (const double at = static_cast<double>(i) / RATE; i % BLOCK == 0) {
                hertz = pitch * std::pow(voice.glide, at / voice.seconds) * voice.vibrato.At(at + start);
                change = (voice.Loudness(std::min(voice.seconds, at + 1. * BLOCK / RATE)) - loudness) / BLOCK;
            }
            phase += hertz / RATE;
            phase -= static_cast<int>(phase);
            double value = 0;
            if (voice.wave == Wave::SINE) {
                value = std::sin(TURN * phase);
            } else if (voice.wave == Wave::TRIANGLE) {
                value = 4 * std::abs(phase - .5) - 1;
            } else if (voice.wave == Wave::SAW) {  // Its sharp edge is taken off.
                value = low += (2 * phase - 1 - low) * std::min(1., 3 * TURN * hertz / RATE);
            } else {  // A resonant filter, which is stable up to a sixth of the rate.
                const double width = std::min(.9, TURN * hertz / RATE), damping = std::min(1., 1 / voice.narrow);
                low += width * band;
                band += width * (Unit() * 2 - 1 - low - damping * band);
                value = band * std::sqrt(damping / width) * 2;
            }
            _samples[(first + i) % _samples.size()] += value * (loudness += change);
        }
    }

    std::vector<double> _samples;
    bool _loops;
    std::minstd_rand _chance;
};
}  // namespace

int main(int count, char** arguments) try {
    if (count != 3) throw std::runtime_error("make-sound RECIPE.xml FILE.wav");
    const XmlFile recipe(arguments[1], ReadFile(arguments[1]));
    double seconds = 0, peak = .6, room = 0;
    bool loops = false;
    const auto read = [&](const char* name, auto& value) { ReadAttribute(recipe, recipe.Root(), name, value); };
    read("seconds", seconds), read("peak", peak), read("room", room), read("loop", loops);
    if (seconds < .01 || seconds > 600) recipe.Fail(recipe.Root(), "seconds: from 0.01 to 600");
    Track track(seconds, loops);
    for (const pugi::xml_node node : recipe.Root().children()) track.Add(Voice(recipe, node));
    if (room > 0) track.AddRoom(room);
    const std::filesystem::path to = std::filesystem::absolute(arguments[2]);
    create_directories(to.parent_path());
    if (!(std::ofstream(to, std::ios::binary) << track.Wav(peak) << std::flush))
        throw std::runtime_error(to.string() + ": can't be written");
} catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
}
