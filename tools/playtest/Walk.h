#pragma once

#include "playtest/Stage.h"

namespace client::playtest {

// One line of a walk: a verb and its words. Spaces within quotes and braces part no words.
class Line {
public:
    explicit Line(std::string_view text);

    size_t Count() const { return _words.size() - 1; }
    const std::string& Verb() const { return _words[0]; }
    // Counted from 1. These throw when the word is missing or doesn't fit.
    const std::string& Word(size_t place) const;
    std::string Text(size_t place) const;  // Without its quotes or braces.
    double Number(size_t place) const;
    double Number(size_t place, double otherwise) const { return place <= Count() ? Number(place) : otherwise; }

private:
    std::vector<std::string> _words;
};

// Makes a verb of the walks known. A step that fails throws.
struct Verb {
    Verb(const std::string& name, void (*step)(Stage&, const Line&));
};
void TakeStep(Stage& stage, const Line& line);

// Waits until the named thing is there, stands still and can be pressed, scrolling to it where needed.
vec2 Reach(Stage& stage, const std::string& name);

}  // namespace client::playtest
