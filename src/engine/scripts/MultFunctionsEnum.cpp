/*
 * Builds the table of words from the same macro list as the enum, so the entry at index n belongs
 * to value n.
 */
#include "engine/scripts/MultFunctionsEnum.h"

namespace engine {

std::span<const std::pair<std::string_view, MultFunctionsEnum>> Names(MultFunctionsEnum) {
    static constexpr std::pair<std::string_view, MultFunctionsEnum> NAMES[] = {
#define ENGINE_SCRIPT_WORD(word) {#word, MultFunctionsEnum::word},
        ENGINE_SCRIPT_WORDS(ENGINE_SCRIPT_WORD)
#undef ENGINE_SCRIPT_WORD
    };
    return NAMES;
}

}  // namespace engine
