#pragma once

#include <glm/vec3.hpp>

#include <string>
#include <string_view>
#include <vector>

namespace platform {

// One line of a figure's files, read word by word. "#" begins a remark, quotes make one word of several.
// Every mistake throws std::runtime_error "file:line: what was expected".
class WordLine {
public:
    static std::vector<WordLine> AllOf(const std::string& fileName, std::string_view text);  // Without empty ones.

    bool AtEnd() const { return _next == _words.size(); }
    bool Take(std::string_view word);  // Only if that is the next one.
    const std::string& Word(std::string_view expected = "a name");
    float Number() { return NumberIn(Word("a number")); }
    float NumberIn(std::string_view word) const;
    glm::vec3 Vector();
    void ExpectEnd() const;
    [[noreturn]] void Fail(std::string_view expected) const;

private:
    std::string _place;
    std::vector<std::string> _words;
    size_t _next = 0;
};

}  // namespace platform
