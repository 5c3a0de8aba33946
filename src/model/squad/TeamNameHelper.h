#pragma once

#include <string>
#include <string_view>

namespace client::TeamNameHelper {

// A club's name as it is sent: without spaces around it, with a capital first letter, and cut between characters to the
// server's 16 units.
std::string CorrectedName(std::string_view name);

// Takes out of the text whatever the regular expression finds in it, wherever it stands; tells how often it matched.
int RegxReplace(const std::string& expression, std::string& text);

}  // namespace client::TeamNameHelper
