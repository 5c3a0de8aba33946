/*
 * Turns the engine's texts into the finished object in order of dependence. The scripts must all
 * be in _mults before the triggers are parsed, because parseTriggers gets that map, and the common
 * triggers come from the finished tree.
 */
#include "engine/config/Configuration.h"

#include "engine/scripts/TriggerParser.h"

#include <stdexcept>

namespace engine {

Configuration::Configuration(const std::string& configText, const std::string& triggersText,
                             const std::vector<MultText>& multsTexts, const ScriptLanguage& language) {
    parseConfig(configText);
    for (const auto& [name, text] : multsTexts)
        if (!_mults.emplace(name, parseMult(name, text, language.commands)).second)
            throw std::runtime_error("A second script of this name. File: " + name);
    _triggers = parseTriggers(triggersText, _mults, language.formulas);
    _commonTriggers = findCommonTriggers(_triggers);
}

const PositionsCoords& Configuration::getPositionsCoordsByPosition(Positions position) const {
    const auto found = _tacticPositions.find(position);
    if (found != _tacticPositions.end()) return found->second;

    // The bare number remains for a value that Names doesn't list.
    std::string name = std::to_string(static_cast<int>(position));
    for (const auto& [candidateName, candidate] : Names(position))
        if (candidate == position) name = candidateName;
    throw std::runtime_error("Position " + name +
                             " not found. Total positions in dictionary: " + std::to_string(_tacticPositions.size()));
}

}  // namespace engine
