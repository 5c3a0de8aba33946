/*
 * Gives each server test a game on a random temporary folder of its own, which goes when the test
 * ends.
 */
#include "tests/server/Player.h"

#include "base/Content.h"

const tables::Parameters& GameTest::Tables() {
    static const tables::Parameters tables(tables::TablesIn(base::ContentPath("tables")));
    return tables;
}

GameTest::GameTest() : folder(std::filesystem::temp_directory_path() / ("tovik-" + base::ToHex(base::SecretBytes(8)))) {
    Restart();
}

GameTest::~GameTest() {
    game.reset();
    std::filesystem::remove_all(folder);
}

void GameTest::Restart() {
    // The old game must be gone before the new one opens the same folder.
    game.reset();
    game = std::make_unique<server::Game>(folder, Tables(), base::Outlives::PROCESS);
}
