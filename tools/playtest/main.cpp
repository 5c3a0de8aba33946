// Plays the whole game without a window, as a person would: see tests/walks/README.md.
#include "playtest/Command.h"

#include <iostream>

int main(int count, char** words) try {
    return client::playtest::RunCommand({words + 1, words + count});
} catch (const std::exception& error) {
    std::cerr << "playtest: " << error.what() << '\n';
    return 1;
}
