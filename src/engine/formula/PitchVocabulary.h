#pragma once

#include "engine/formula/Formula.h"

namespace engine {

// What formulas can ask of the running match.
FormulaVocabulary pitchVocabulary();

}  // namespace engine
