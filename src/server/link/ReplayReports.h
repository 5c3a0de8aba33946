#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace server {

inline constexpr std::string_view REPLAY_REPORT_PATH = "/support/post.php";

// Takes the form with which a player reports a match, and keeps it in "reports" below the server's folder: the replay
// as it was sent, and beside it a text with the other fields. The files are numbered, whatever the form calls them, and
// only the latest are kept. The answer begins with "OK" when both are written.
std::string TakeReplayReport(const std::filesystem::path& serverFolder, std::string_view form);

}  // namespace server
