#pragma once

#include "engine/scripts/Mult.h"
#include "engine/scripts/Trigger.h"

#include <map>
#include <string>

namespace engine {

// Scripts by name.
using MultsDict = std::map<std::string, Mult, std::less<>>;

// Reads the text of triggers.xml: <Triggers> with one element for each top-level trigger, and theirs below them.
// The triggers point at the scripts.
TriggersDict parseTriggers(const std::string& triggersText, const MultsDict& mults,
                           const FormulaVocabulary& vocabulary);

// Throws when one of the names that the engine starts is missing at the top level.
CommonTriggers findCommonTriggers(const TriggersDict& triggers);

}  // namespace engine
