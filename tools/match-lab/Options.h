#pragma once

#include "Match.h"

#include <filesystem>
#include <span>

namespace lab {

// The command line behind the command word.
struct Options {
    // Throws for an option or a value that it doesn't know.
    explicit Options(std::span<char*> words);

    std::filesystem::path data;
    MatchPlan plan;
    int seed = 1;

    int matches = 100;
    int threads;
    bool json = false;

    std::optional<double> minute;
    std::optional<int> frame;
    int moments = 1;
    int step = 10;  // Frames from one moment to the next.
    std::filesystem::path picture = "moment.svg";

private:
    void Read(std::string_view option, std::string_view value);
};

extern const char* const USAGE;

}  // namespace lab
