/*
 * Holds the client's table of commands against the known record types and against the server's
 * handlers, then takes a club through a gift, three days and a restart of both sides. The table
 * tests need no running game and name the row that fails.
 */
#include "rig/LocalGame.h"

#include "app/GlobalTimer.h"
#include "app/connection/ServerCmdHolder.h"
#include "model/GameState.h"

#include <gmock/gmock.h>

using testing::IsEmpty;

namespace client {
namespace {

// An empty type means that the command carries no record; any other name must be one that
// protocol::Create can make.
TEST(CommandTable, NamesCommandsAndRecordsThatExist) {
    EXPECT_EQ(ServerCmdHolder::GetCmdData(ServerCmd::SPackOpen)->Cmd, "s_pack_open");
    for (const CMDHolder& row : ServerCmdHolder::Commands())
        for (const std::string_view type : {row.RequestDataType, row.ResponseDataType})
            EXPECT_TRUE(type.empty() || protocol::Create(type)) << type;
}

// Records of another type often decode without a complaint, into nonsense.
TEST(CommandTable, AgreesWithTheServer) {
    // Checked both ways: each handler needs a row in the table, and each row that names a request
    // needs a handler. ConfirmDelivery is the one exception.
    const server::Commands commands = server::AllCommands();
    for (const auto& [name, handler] : commands.Handlers()) {
        const CMDHolder* row = ServerCmdHolder::GetCmdData(name);
        // ASSERT, since the row is read right below.
        ASSERT_TRUE(row) << name;
        if (!row->RequestDataType.empty()) { EXPECT_EQ(handler.question->GetTypeName(), row->RequestDataType) << name; }
        if (handler.answer) { EXPECT_EQ(handler.answer->GetTypeName(), row->ResponseDataType) << name; }
    }
    for (const CMDHolder& row : ServerCmdHolder::Commands())
        EXPECT_TRUE(row.RequestDataType.empty() || commands.Find(row.Cmd) || row.CmdEnum == ServerCmd::ConfirmDelivery)
            << "nobody answers " << row.Cmd;
}

TEST(LocalGame, TheClubOutlivesBothSides) {
    LocalGame game;
    const int64_t id = Game::DetailedProfile()->profile_id();
    const int64_t money = Game::State().GetResourceCount(vamra::MONEY);
    game.Give(vamra::MONEY, 70);
    EXPECT_EQ(Game::State().GetResourceCount(vamra::MONEY), money + 70);

    game.Advance(3 * LocalGame::DAY);
    EXPECT_EQ(Game::Timer().UnixTimeMs(), game.Now());
    // With both sides started anew, the id and the money can only come from what the server
    // stored.
    game.RestartServer();
    game.Restart();
    EXPECT_EQ(Game::DetailedProfile()->profile_id(), id);
    EXPECT_EQ(Game::State().GetResourceCount(vamra::MONEY), money + 70);
    // The server's clock must have followed the three days too.
    EXPECT_EQ(game.Ask<common::PingResponse>(ServerCmd::Ping, common::Timestamp())->servertimestamp().value(),
              game.Now());
    EXPECT_THAT(game.problems, IsEmpty());
}

}  // namespace
}  // namespace client
