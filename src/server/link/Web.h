#pragma once

#include "server/link/Door.h"

#include <chrono>
#include <optional>
#include <string>

namespace server {

// From "/path", what follows the "?", and the posted form, to the body; nullopt: there is no such thing.
using PageSource = std::function<std::optional<std::string>(const std::string& path, const std::string& query,
                                                            const std::string& form)>;

// The web side: answers GET and POST requests, one for each connection. It takes no form from a page in a browser.
Door::Welcome WebRequests(PageSource pages, std::chrono::milliseconds patience);

}  // namespace server
