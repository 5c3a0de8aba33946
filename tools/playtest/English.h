#pragma once

#include "base/Namespaces.h"

#include <string>
#include <vector>

// Walks quote English texts, and are played in every language.
namespace client::playtest {

void LearnEnglish();  // Call it while English is the game's language.

// What a text, without its markup, may be in English; the text itself comes first.
const std::vector<std::string>& Readings(const std::string& text);

std::string WithoutMarkup(std::string text);

}  // namespace client::playtest
