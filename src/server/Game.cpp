#include "server/Game.h"
#include "protocol/Values.h"
#include "server/ClubDates.h"
#include "server/Tutorial.h"

#include "base/Date.h"
#include "base/Hash.h"
#include "base/Json.h"
#include "base/Log.h"
#include "protocol/StorageCodes.h"
#include "server/matches/Matches.h"
#include "server/squad/Lineups.h"

namespace server {

using protocol::Bytes;
using protocol::SocketObject;

namespace {
struct DeviceToken {
    std::string login, password;
    void Describe(Description& d) { d.FIELDS(login, password); }
};

// The login within a device's token; nullopt when the token doesn't fit this connection.
std::optional<std::string> LoginOf(const common::AuthToken& token, const std::string& session) {
    if (token.type() != common::DEVICE) return std::nullopt;
    try {
        const auto device = FromJson<DeviceToken>(token.data(), "device token");
        if (device.password == Md5(session + device.login)) return device.login;
    } catch (const std::runtime_error&) {
        // Said below: whatever it is, it's no token.
    }
    return std::nullopt;
}

vamra::AuthTypeProfileLink LinkTo(const Club& club, int type, const tables::Parameters& tables) {
    const vamra::DetailedProfile& details = club.profile().detailed_profile();
    vamra::AuthTypeProfileLink link;
    link.set_auth_type(static_cast<common::AuthType>(type));
    vamra::ShortProfile& profile = *link.mutable_short_profile();
    profile.set_profile_id(details.profile_id());
    profile.set_display_name(details.display_name());
    *profile.mutable_tshirt() = details.tshirt();
    profile.set_manager_level(details.club_info().manager_level());
    profile.set_best11(Best11(tables, details.kickers()));
    profile.set_last_active_date(details.last_active_date());
    return link;
}

Reply ReplyTo(const std::string& command, std::string bytes) {
    SocketObject parameters;
    parameters.Set("c", int32_t{0});
    if (!bytes.empty()) parameters.Set("b", Bytes{std::move(bytes)});
    return {command, std::move(parameters)};
}
Reply RefusalOf(const std::string& command, int code, const std::string& text) {
    SocketObject parameters;
    parameters.Set("c", int32_t{code}).Set("m", text);
    return {command, std::move(parameters)};
}
}  // namespace

Game::Game(std::filesystem::path folder, const tables::Parameters& tables, Outlives saved)
    : _tables(tables), _clubs(std::move(folder), saved), _commands(AllCommands()) {}

int64_t Game::Now() const { return base::Now() + _ahead; }

// As the client does: a club's A/B group may have files of its own.
const tables::Parameters& Game::TablesFor(const Club& club) {
    const std::string& group = club.profile().detailed_profile().ab_group();
    if (group.empty() || !groupTables) return _tables;
    return _groupTables.try_emplace(group, groupTables(group)).first->second;  // Read when first asked for.
}

std::optional<std::string> Game::Login(Session& session, const SocketObject& parameters) {
    const std::string* bytes = parameters.Data("b");
    const auto request = bytes ? protocol::Decode<common::LoginRequest>(*bytes) : nullptr;
    if (!request) return std::to_string(common::INVALID_REQUEST) + "_broken log-in";
    if (const std::string* code = faults.Find("refuse-login")) {
        const std::string refusal = *code + "_refused for a test";
        faults.Drop("refuse-login");
        return refusal;
    }
    if (request->version() != vamra::VERSION)
        return std::to_string(common::INVALID_CLIENT_SERVER_PROTOCOL_VERSION) + "_another version";
    const auto login = LoginOf(request->primary_auth_token(), session.token);
    if (!login) return std::to_string(common::INVALID_LOGIN_OR_PASSWORD) + "_wrong login or password";

    // "No profile" would make the client found a new club in place of the one that it has.
    StoredClub* club = _clubs.Find(*login);
    if (!club && !login->empty())
        return _clubs.Damaged().empty() ? std::to_string(protocol::UNKNOWN_KEY) + "_" + _clubs.Folder().string()
                                        : std::to_string(protocol::CLUB_DAMAGED) + "_" + _clubs.Damaged().back();

    // No service can be asked from here whose a token is: the same token is the same account.
    session.accounts.clear();
    for (const common::AuthToken& token : request->secondary_auth_token()) {
        const bool isOfService = token.type() > common::DEVICE && common::AuthType_IsValid(token.type());
        if (!isOfService || token.data().empty() ||
            std::ranges::count(session.accounts, token.type(), &LinkedAccount::type))
            continue;
        session.accounts.emplace_back().set_type(token.type());
        session.accounts.back().set_digest(Sha256(token.data()));
    }
    session.loggedIn = true;
    Enter(session, club);
    _sessions.insert(&session);
    return std::nullopt;
}

void Game::Enter(Session& session, StoredClub* club) {
    session.club = club;
    for (Session* other : std::set(_sessions))
        if (club && other != &session && other->club == club) Kick(*other, common::ANOTHER_SESSION_LOGIN);
}

void Game::Welcome(Session& session) {
    vamra::SocialAccounts accounts;
    if (session.club)
        *accounts.mutable_primary() = LinkTo(session.club->club, common::DEVICE, TablesFor(session.club->club));
    for (const LinkedAccount& account : session.accounts)
        if (const StoredClub* linked = _clubs.FindByAccount(account); linked && linked != session.club)
            *accounts.add_secondary() = LinkTo(linked->club, account.type(), TablesFor(linked->club));
    accounts.set_profile_exists(session.club || !accounts.secondary().empty());
    session.Send(ReplyTo("join_zone_event", accounts.SerializeAsString()));
}

void Game::Answer(Session& session, const std::string& command, const SocketObject& parameters) {
    if (!session.loggedIn) return session.Close();
    if (command == "confirm_delivery") return;
    if (faults.Take("cut-before", command)) return session.Cut();
    if (faults.Find("silent") && (faults.Find("silent")->empty() || faults.Take("silent", command))) return;
    if (const std::string* reason = faults.Find("kick")) {
        const int number = std::atoi(reason->c_str());
        faults.Drop("kick");
        return Kick(session, static_cast<common::KickReason>(number));
    }
    if (faults.Take("error", command)) return session.Send(RefusalOf(command, common::ERROR, "an error for a test"));
    if (faults.Take("paused", command)) return session.Send(RefusalOf(command, vamra::PVP_DISABLED, "maintenance"));

    const std::string* bytes = parameters.Data("b");
    const std::string nothing;
    try {
        if (command == "create_profile" && !session.club) session.club = &CreateClub();
        if (command == "link_account") Enter(session, &LinkedClub(session, bytes ? *bytes : nothing));
    } catch (const Refusal& refusal) {
        return session.Send(RefusalOf(command, refusal.code, refusal.what()));
    } catch (const std::exception&) {
        LogException("a new club");
        return session.Send(RefusalOf(command, common::ERROR, "the server failed"));
    }
    Work(session, command, bytes ? *bytes : nothing);
}

void Game::Work(Session& session, const std::string& command, const std::string& bytes) {
    const Commands::Handler* handler = _commands.Find(command);
    if (!handler || (!session.club && command != "ping")) {
        Log(LogLevel::Warning, "nobody answers " + command);
        return session.Send(RefusalOf(command, common::INVALID_REQUEST, "unknown request"));
    }
    const bool isLogin = command == "get_profile" || command == "create_profile" || command == "link_account";
    if (isLogin) session.hasProfile = false;  // The profile will tell all that has happened.
    if (session.club) CatchUp(session);
    if (!session.loggedIn) return;
    StoredClub nobody;  // A ping may come before there is a club.
    StoredClub& stored = session.club ? *session.club : nobody;
    try {
        Request request(stored.club, TablesFor(stored.club), Now(), &_clubs);
        if (isLogin) {
            for (const LinkedAccount& account : session.accounts)
                if (!_clubs.FindByAccount(account)) *stored.club.add_accounts() = account;
            request.details.set_permissions(admitsTesters ? vamra::TESTER : vamra::USER);
            Run(_commands.atLogin, request);
        }
        Reply reply = ReplyTo(command, handler->handle(request, bytes));
        StoreLessonEndedBy(request, command);
        if (stored.club.matches().has_running() && faults.Take("tech-win", command)) AwardTechWin(request);
        if (session.club) Run(_commands.afterEach, request);
        stored.club.set_dice(request._dice);
        if (request.successor) stored.club = *request.successor;
        if (session.club) _clubs.Save(stored, Now());
        if (faults.Take("cut-after", command)) return session.Cut();
        session.Send(std::move(reply));
        if (request.successor) return session.Close(), Leave(session);
        session.hasProfile |= isLogin;
        SendPushes(session, request, faults.Take("repeat", command));
    } catch (const Refusal& refusal) {
        Log(LogLevel::Info, command + " refused: " + refusal.what());
        _clubs.Undo(stored);
        session.Send(RefusalOf(command, refusal.code, refusal.what()));
    } catch (const std::exception&) {
        LogException(command.c_str());
        _clubs.Undo(stored);
        session.Send(RefusalOf(command, common::ERROR, "the server failed"));
    }
}

StoredClub& Game::CreateClub() {
    StoredClub& stored = _clubs.Create();
    const int64_t now = Now();
    stored.club.set_create_date(now);
    stored.club.set_dice(FixedDice(now, stored.club.profile().detailed_profile().profile_id()).Next());
    try {
        Request request(stored.club, TablesFor(stored.club), now, &_clubs);
        Run(_commands.newClub, request);
        if (!teachesNewClubs) SkipTutorial(request, protocol::Bool(true));
        stored.club.set_dice(request._dice);
        _clubs.Save(stored, Now());
    } catch (...) {
        _clubs.Forget(std::string(stored.club.profile().account().login()));
        throw;
    }
    return stored;
}

StoredClub& Game::LinkedClub(const Session& session, const std::string& bytes) {
    const auto request = protocol::Decode<vamra::AccountRequest>(bytes);
    for (const LinkedAccount& account : session.accounts)
        if (StoredClub* linked = _clubs.FindByAccount(account);
            linked && request && account.type() == request->auth_type())
            return *linked;
    throw Refusal(common::INVALID_REQUEST, "no such account leads to a club");
}

void Game::PassTime() {
    for (Session* session : std::set(_sessions))
        if (_sessions.count(session) && session->hasProfile) CatchUp(*session);
}

// Apart from the request that it precedes: the client hears of both in the order in which they happened, and a refusal
// doesn't undo it.
void Game::CatchUp(Session& session) {
    try {
        bool wasAhead = false;
        Change(session, [&](Request& request) {
            wasAhead = FollowClockBack(request);
            Run(_commands.asTimePasses, request);
        });
        if (wasAhead && session.hasProfile) session.Close(), Leave(session);  // The client has the old dates.
    } catch (const std::exception&) { LogException("as time passes"); }
}

void Game::Change(Session& session, const std::function<void(Request&)>& change) {
    StoredClub& stored = *session.club;
    Request request(stored.club, TablesFor(stored.club), Now(), &_clubs);
    try {
        change(request);
        Run(_commands.afterEach, request);
        stored.club.set_dice(request._dice);
        _clubs.Save(stored, Now());
    } catch (...) {
        _clubs.Undo(stored);
        throw;
    }
    if (session.hasProfile) SendPushes(session, request);
}

void Game::Run(const std::vector<Commands::Step>& steps, Request& request) {
    for (const Commands::Step step : steps) step(request);
}

void Game::SendPushes(Session& session, const Request& request, bool twice) {
    for (const Push& push : request.pushes) {
        Reply reply = ReplyTo(push.command, push.bytes);
        reply.parameters.Set("ack", push.number);
        if (twice) session.Send(reply);
        session.Send(std::move(reply));
    }
}

void Game::Kick(Session& session, common::KickReason reason) {
    common::KickEvent event;
    event.set_reason(reason);
    session.Send(ReplyTo("kick", event.SerializeAsString()));
    session.Close();
    Leave(session);
}

void Game::Leave(Session& session) {
    _sessions.erase(&session);
    session.club = nullptr;
    session.loggedIn = session.hasProfile = false;
}

}  // namespace server
