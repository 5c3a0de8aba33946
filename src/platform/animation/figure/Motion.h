#pragma once

#include "platform/animation/figure/Stance.h"

#include <map>
#include <optional>

namespace platform {

// A figure's movement as keys for the channels of its stance. Times and values may depend on up to four dials, which
// makes one motion a whole family: every height of a dive, every speed of a run.
class Motion {
public:
    using Dials = glm::vec4;

    // The first line, after the name: "SECONDS [loop | gait STRIDE] [dials LETTERS]".
    explicit Motion(WordLine& header);
    void ReadLine(WordLine& line);                       // A channel or marks; it replaces what there was.
    void TakeOver(const Motion& other, WordLine& line);  // Its dials, channels and marks.

    bool Loops() const { return _kind != Kind::Once; }
    float Seconds() const { return _seconds; }
    float Stride(Dials dials) const { return _stride.At(dials); }  // Metres in one cycle of a gait.
    std::optional<float> Mark(std::string_view name) const;        // In seconds.
    int DialOf(char letter, const WordLine& line) const;

    Stance At(float seconds, Dials dials) const;  // On the spot. Once over, it holds its end.

private:
    enum class Kind { Once, Loop, Gait };
    struct Sum {
        float constant = 0;
        Dials factors{0};
        float At(Dials dials) const { return constant + glm::dot(factors, dials); }
    };
    struct Key {
        Sum time;
        std::array<Sum, 4> value;
        bool staysPut = false;
    };

    Sum ReadSum(const std::string& word, const WordLine& line) const;
    std::vector<Key> ReadKeys(WordLine& line) const;
    glm::vec4 Sample(int channel, float seconds, Dials dials) const;

    Kind _kind = Kind::Once;
    float _seconds = 1;
    Sum _stride;
    std::string _dials;
    std::array<std::vector<Key>, Stance::COUNT> _keys;
    std::map<std::string, float, std::less<>> _marks;
};

}  // namespace platform
