/*
 * Checks that accounts and stored clubs outlast restarts, damaged files and wrong logins. A Player
 * made without a login gets a new club, and its login is the way back to that club later. The
 * tests change the files in the fixture's folder, mostly restart the game, and then read the
 * outcome from the refusal, the answer code or the profile of another Player.
 */
#include "base/KeptFiles.h"
#include "tests/server/Player.h"

TEST_F(GameTest, APlayerComesBackToTheSameClub) {
    // Only the login outlives the block: the first player is gone before the restart.
    std::string login;
    {
        Player player(*game);
        const vamra::Profile profile = player.Profile();
        EXPECT_GT(profile.detailed_profile().profile_id(), 0);
        login = player.login;
        server::BoolValue yes;
        yes.set_value(true);
        player.Ask("accept_terms_of_use", yes);
    }
    Restart();
    Player player(*game, login);
    EXPECT_TRUE(player.Profile().detailed_profile().terms_of_use_accepted());
    EXPECT_EQ(player.login, login);

    // A second session with the same login pushes out the first, which is told why before it is
    // closed.
    Player elsewhere(*game, login);
    EXPECT_EQ(player.Last<common::KickEvent>("kick").reason(), common::ANOTHER_SESSION_LOGIN);
    EXPECT_TRUE(player.closed);
}

TEST_F(GameTest, AClubThatCannotBeReadIsNeitherReplacedNorTouched) {
    const std::string login = Player(*game).Profile().account().login();
    const std::string good = base::ReadFile(folder / "1.club");
    // A file with a foreign name must not count as a club: the next new one still gets number 2.
    base::ReplaceFile(folder / "1 (copy).club", good);
    base::ReplaceFile(folder / "1.club", "");
    // The copy loses its first byte, so that it cannot stand in for the emptied file.
    base::ReplaceFile(folder / "1.club.copy", good.substr(1));
    // Even with good content, a leftover of an unfinished write is not used for a repair. It is
    // gone after the restart.
    base::ReplaceFile(folder / "1.club.unfinished-abcdef", good);
    Restart();
    EXPECT_EQ(Player(*game, login).refusal, "9002_" + (folder / "1.club").string() + ": damaged");
    EXPECT_EQ(Player(*game).Profile().detailed_profile().profile_id(), 2) << "the first may still be mended";
    EXPECT_EQ(base::ReadFile(folder / "1.club"), "");
    EXPECT_FALSE(exists(folder / "1.club.unfinished-abcdef"));

    base::ReplaceFile(folder / "1.club", good);
    EXPECT_EQ(Player(*game, login).Profile().detailed_profile().profile_id(), 1) << "without a restart";
    EXPECT_EQ(Player(*game, "stranger").refusal, "9001_" + folder.string());
}

// Tries each of the first 100 bytes and then every 97th, which keeps the number of writes small
// for a long file.
TEST_F(GameTest, NoFlippedBitAndNoCutGoesUnnoticed) {
    const std::string login = Player(*game).Profile().account().login();
    const std::string good = base::ReadFile(folder / "1.club");
    // Without this the copy could stand in for the damaged file.
    std::filesystem::remove(folder / "1.club.copy");
    for (size_t at = 0; at < good.size(); at += at < 100 ? 1 : 97) {
        std::string flipped = good;
        // The bit moves along with the position: byte 10 has bit 2 flipped, since 10 % 8 is 2. The
        // cut at the same position keeps the bytes before it, so the first cut leaves an empty
        // file.
        flipped[at] ^= static_cast<char>(1 << at % 8);
        for (const std::string& bytes : {flipped, good.substr(0, at)}) {
            base::ReplaceFile(folder / "1.club", bytes, base::Outlives::PROCESS);
            ASSERT_EQ(server::ClubStore(folder, base::Outlives::PROCESS).Damaged().size(), 1u) << at;
        }
    }
}

TEST_F(GameTest, AFileWithoutASealIsReadAndOneOfALaterFormatIsLeftAlone) {
    const std::string login = Player(*game).Profile().account().login();
    const std::string content = base::Unseal("tovik-club", base::ReadFile(folder / "1.club"))->content;
    std::filesystem::remove(folder / "1.club.copy");
    // The bare content is still accepted, and the copy removed above is there again after the
    // login.
    base::ReplaceFile(folder / "1.club", content);
    Restart();
    EXPECT_EQ(Player(*game, login).refusal, "");
    EXPECT_TRUE(exists(folder / "1.club.copy"));

    // Format 2 is refused although a readable copy lies beside it, because falling back would lose
    // what the newer file holds.
    base::ReplaceFile(folder / "1.club", base::Seal("tovik-club", {2, content}));
    Restart();
    EXPECT_TRUE(Player(*game, login).refusal.ends_with("a newer version of the game")) << "the copy is older";
}

TEST_F(GameTest, ALoginNeedsItsPassword) {
    // An unknown login, broken JSON and an empty token all get the same answer.
    struct Case {
        const char *token, *refusal;
    } const cases[] = {
        {R"({"login":"a","password":"b"})", "203_wrong login or password"},
        {"{", "203_wrong login or password"},
        {"", "203_wrong login or password"},
    };
    Player player(*game);
    for (const Case& c : cases) {
        common::LoginRequest request;
        request.set_version(vamra::VERSION);
        request.mutable_primary_auth_token()->set_type(common::DEVICE);
        request.mutable_primary_auth_token()->set_data(c.token);
        protocol::SocketObject parameters;
        parameters.Set("b", protocol::Bytes{request.SerializeAsString()});
        EXPECT_EQ(game->Login(player, parameters), c.refusal) << c.token;
    }
}

TEST_F(GameTest, FaultsHappenOnceToTheRequestTheyName) {
    Player player(*game);
    player.Profile();
    // The fault waits through get_profile, hits the first ping and is used up by the second.
    game->faults.Set("error=ping");
    player.Ask("get_profile");
    EXPECT_EQ(player.code, 0);
    player.Ask("ping");
    EXPECT_EQ(player.code, common::ERROR);
    player.Ask("ping");
    EXPECT_EQ(player.code, 0);
    player.Ask("no_such_command");
    EXPECT_EQ(player.code, common::INVALID_REQUEST);
}
