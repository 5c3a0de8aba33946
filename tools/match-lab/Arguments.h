#pragma once

#include "engine/scripts/Mult.h"

#include <set>
#include <string>

namespace lab {

// The roles and figures that a script has named so far.
using ScriptNames = std::set<std::string, std::less<>>;

// Throws when an argument is missing, too many, or not what its command reads there. The engine would throw too, but
// only in a match that gets there, or would pass over a wrong word in silence. Adds what the line names.
void CheckArguments(const engine::MultFunction& line, ScriptNames& names);

}  // namespace lab
