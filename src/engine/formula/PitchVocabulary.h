#pragma once

#include "engine/formula/Formula.h"

namespace engine {

// What formulas can ask of the running match: 38 variables and 24 functions.
FormulaVocabulary pitchVocabulary();

}  // namespace engine
