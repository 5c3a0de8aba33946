/*
 * Runs the one story named on the command line, and exits with 2 after a wrong call and with 1
 * after a failed story.
 */
#include "story/Story.h"

#include <iostream>

int main(int count, char** arguments) try {
    using namespace client::story;
    const std::map<std::string, void (*)(bool)> stories = {
        {"squad", TellSquad}, {"week", TellWeek}, {"season", TellSeason}};
    const bool everyMatch = count == 3 && arguments[2] == std::string_view("--every-match");
    // The flag adds as 0 or 1: two arguments without the option, three with it.
    if (count != 2 + everyMatch || !stories.contains(arguments[1])) {
        std::cerr << "story squad|week|season [--every-match]\n";
        return 2;
    }
    stories.at(arguments[1])(everyMatch);
} catch (const std::exception& error) {
    std::cout << std::endl;
    std::cerr << error.what() << '\n';
    return 1;
}
