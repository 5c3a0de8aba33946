/*
 * Brings a club's name into the form that is sent, and strips regular expression matches from a
 * text.
 */
#include "model/squad/TeamNameHelper.h"

#include "base/Text.h"
#include "base/Utf8.h"

#include <regex>
#include <vector>

namespace client::TeamNameHelper {

std::string CorrectedName(std::string_view name) {
    constexpr int MOST_UNITS = 16;  // Of UTF-16, as the server counts.
    name = Trim(name);
    std::string corrected;
    int units = 0;
    for (size_t index = 0; index < name.size();) {
        const char32_t character = NextCharacter(name, index);
        // A character above 0xffff takes two units and is never split: after 15 plain letters an
        // emoji would make 17, so the name ends at 15.
        units += character > 0xffff ? 2 : 1;
        if (units > MOST_UNITS) break;
        const bool first = corrected.empty();
        AppendCharacter(corrected, character);
        if (first) corrected = UpperCase(corrected);
    }
    return corrected;
}

int RegxReplace(const std::string& expression, std::string& text) {
    const std::regex pattern(expression, std::regex::ECMAScript | std::regex::multiline);
    std::vector<std::string> found;
    for (std::sregex_iterator match(text.begin(), text.end(), pattern), end; match != end; ++match)
        found.push_back(match->str());
    // Erasing waits until the search is over, as the iterators point into the text. For "^ab" in
    // "abcab" both "ab" go, leaving "c", yet the result is 1.
    for (const std::string& word : found)
        for (size_t at = 0; !word.empty() && (at = text.find(word, at)) != std::string::npos;)
            text.erase(at, word.size());
    return static_cast<int>(found.size());
}

}  // namespace client::TeamNameHelper
