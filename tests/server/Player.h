#pragma once

#include "base/Hash.h"
#include "server/Game.h"

#include <gtest/gtest.h>

// A client without a socket, for the rules of the server.
class Player : public server::Session {
public:
    explicit Player(server::Game& game, std::string login = {}) : _game(game), login(std::move(login)) {
        token = "token";
        LogIn();
    }
    ~Player() override { _game.Leave(*this); }

    // What was answered; its code is in `code`.
    template <class Answer = server::Empty>
    Answer Ask(const std::string& command, const server::Record& question = server::Empty()) {
        protocol::SocketObject parameters;
        parameters.Set("b", protocol::Bytes{question.SerializeAsString()});
        replies.clear();
        _game.Answer(*this, command, parameters);
        return Last<Answer>(command);
    }

    // The last reply or event of this name.
    template <class Answer>
    Answer Last(const std::string& command) {
        Answer answer;
        code = -1;
        for (const server::Reply& reply : replies) {
            if (reply.command != command) continue;
            code = static_cast<int>(reply.parameters.Number("c").value_or(-1));
            const std::string* bytes = reply.parameters.Data("b");
            answer.ParseFromString(bytes ? *bytes : std::string());
        }
        return answer;
    }

    // The profile of a returning player, or of a new one.
    vamra::Profile Profile() {
        const bool known = Last<vamra::SocialAccounts>("join_zone_event").profile_exists();
        auto profile = known ? Ask<vamra::Profile>("get_profile") : Ask<vamra::Profile>("create_profile");
        login = profile.account().login();
        return profile;
    }

    void Send(server::Reply reply) override { replies.push_back(std::move(reply)); }
    void Close() override { closed = true; }
    void Cut() override { closed = true; }

private:
    void LogIn() {
        common::LoginRequest request;
        request.set_version(vamra::VERSION);
        common::AuthToken& primary = *request.mutable_primary_auth_token();
        primary.set_type(common::DEVICE);
        primary.set_data(R"({"login":")" + login + R"(","password":")" + base::Md5(token + login) + R"("})");
        protocol::SocketObject parameters;
        parameters.Set("b", protocol::Bytes{request.SerializeAsString()});
        refusal = _game.Login(*this, parameters).value_or("");
        if (refusal.empty()) _game.Welcome(*this);
    }

    server::Game& _game;

public:
    std::string login;
    std::string refusal;  // Of the log-in.
    std::vector<server::Reply> replies;
    int code = -1;
    bool closed = false;
};

// A server with the game's own tables and no clubs yet.
class GameTest : public testing::Test {
protected:
    static const tables::Parameters& Tables();
    GameTest();
    ~GameTest() override;

    std::filesystem::path folder;
    std::unique_ptr<server::Game> game;
    void Restart();  // Of the server; clubs stay.
};
