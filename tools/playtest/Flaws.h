#pragma once

#include <set>
#include <string>

namespace client::playtest {

// What a player would see to be wrong on the screen in this frame: a text without its key or values, one that is cut
// off or lies over another, a missing picture, a button that is out of reach or leads nowhere.
std::set<std::string> FindFlaws();

}  // namespace client::playtest
