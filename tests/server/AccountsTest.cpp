#include "base/Files.h"
#include "tests/server/Player.h"

TEST_F(GameTest, APlayerComesBackToTheSameClub) {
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

    Player elsewhere(*game, login);
    EXPECT_EQ(player.Last<common::KickEvent>("kick").reason(), common::ANOTHER_SESSION_LOGIN);
    EXPECT_TRUE(player.closed);
}

TEST_F(GameTest, AnEmptyFileAndACopyAreNobodysClub) {
    const std::string login = Player(*game).Profile().account().login();
    std::filesystem::rename(folder / "1.club", folder / "1 (copy).club");
    base::ReplaceFile(folder / "1.club", "");
    Restart();
    for (const std::string& device : {std::string(), login})
        EXPECT_FALSE(Player(*game, device).Last<vamra::SocialAccounts>("join_zone_event").profile_exists());
    EXPECT_EQ(Player(*game).Profile().detailed_profile().profile_id(), 2) << "the first may still be mended";
}

TEST_F(GameTest, ALoginNeedsItsPassword) {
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
