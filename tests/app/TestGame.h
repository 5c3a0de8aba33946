#pragma once

#include "app/Game.h"
#include "base/Log.h"
#include "platform/scene/World.h"
#include "platform/storage/Preferences.h"
#include "rig/TemporaryFolder.h"
#include "tables/Parameters.h"
#include "tests/app/TestWindows.h"

#include <gtest/gtest.h>
#include <pvp.pb.h>
#include <tournament.pb.h>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace client {

// What is logged while it lives.
struct KeptLog : std::vector<std::string> {
    ~KeptLog() { SetLogSink(oldSink); }
    LogSink oldSink = SetLogSink([this](LogLevel level, std::string_view text) {
        push_back("[" + std::string(Name(level)) + "] " + std::string(text));
    });
};

// A game without a window, on a new device: what it stores is gone with it.
class TestGame {
    TemporaryFolder _folder;

public:
    // Tables by the names of their files; all others are empty.
    void SetTables(std::map<std::string, std::string> tables) {
        Game::SetParameters(
            std::make_unique<tables::Parameters>([&](const std::string& name) { return tables[name]; }));
    }
    void Run(double seconds, double frame = 0.1) {
        for (const double end = world.clock.RealNow() + seconds - frame / 2; world.clock.RealNow() < end;)
            world.Frame(frame);
    }

    KeptLog log;
    World world;
    Preferences preferences{_folder.Path() / "preferences.json"};
    Game game{world, preferences};
    TestWindows windows;
};

}  // namespace client
