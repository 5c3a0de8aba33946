#pragma once

#include "server/link/Door.h"

#include <chrono>
#include <optional>
#include <string>

namespace server {

// From "/path" and what follows the "?", or the posted form, to the body; nullopt: there is no such thing.
using PageSource = std::function<std::optional<std::string>(const std::string& path, const std::string& query)>;

// The web side: answers GET and POST requests, one for each connection.
Door::Welcome WebRequests(PageSource pages, std::chrono::milliseconds patience);

}  // namespace server
