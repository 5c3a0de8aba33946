/*
 * Drives a game client through founding a club, matches, replays and lost connections, and checks
 * that a half never changes once it has been seen. Most methods send a request or make the user
 * act, then let Await run the client until a condition holds, a popup stops it or patience runs
 * out. StartClient has to come first, and FindBots before a match is created, since it picks the
 * opponent. The digests of the halves outlast a restart of the client, whereas the user and the
 * count of noted halves start anew with each scene start.
 */
#include "Journey.h"

#include "app/assets/SceneLoader.h"
#include "app/connection/NextAnswer.h"
#include "app/connection/SFSVamraConnection.h"
#include "base/Files.h"
#include "base/Random.h"
#include "match/MatchSurroundings.h"
#include "match/replays/ReplayController.h"
#include "match/replays/ReplayUpload.h"
#include "model/GameState.h"
#include "model/shop/SponsorPacksManager.h"
#include "model/squad/AutoSchemesCombination.h"
#include "model/squad/PlayerTeam.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"

#include <pvp.pb.h>

namespace client {

using surroundings::MAIN_SCENE;
using surroundings::VIEWER_SCENE;

namespace {
Match& TheMatch() { return Game::Match(); }
// Only an active persistent popup counts as a failure; one that exists but is inactive does not.
bool HasFailed() {
    const auto popup = Game::WindowsManager().GetPersistentPopup();
    return popup && popup->IsActive();
}
}  // namespace

// A phase can occur twice, so the number of halves tells the steps apart: AwaitingOpponent with 0
// comes before the first half, with 1 before the second. The table is static because the span only
// points to it. PlayToTheEnd relies on the reward being the last entry.
std::span<const MatchStep> MatchSteps() {
    using enum MatchPhase;
    static constexpr MatchStep steps[] = {
        {"match asked for", AwaitingOrder, 0, "start_match"},
        {"match ordered", LineUp, 0, nullptr},
        {"first lineup sent", AwaitingOpponent, 0, "start_pvp_time"},
        {"first half begun", Generating, 0, nullptr},
        {"first half generated", AwaitingView, 1, "ready_to_view_pvp_time"},
        {"first half shown", Playing, 1, nullptr},
        {"first half watched", AwaitingBreak, 1, "end_view_pvp_time"},
        {"break", Break, 1, nullptr},
        {"second lineup sent", AwaitingOpponent, 1, "start_pvp_time"},
        {"second half begun", Generating, 1, nullptr},
        {"second half generated", AwaitingView, 2, "ready_to_view_pvp_time"},
        {"second half shown", Playing, 2, nullptr},
        {"second half watched", Finishing, 2, "finish_pvp_match"},
        {"reward", Result, 2, nullptr},
    };
    return steps;
}

Journey::Journey(std::filesystem::path folder, Server kind) : _folder(std::move(folder)) {
    // The parameter has been moved from by now, so the path must come from the member.
    if (kind == Server::OWN) server.emplace(_folder / "server");
}

// The condition is asked again and again while the client runs, and callers use it to act as well
// as to look. It is asked before the popup check, so a condition met together with a popup is a
// success. A popup alone throws StoppedByPopup, and a timeout throws a runtime_error with the last
// problem or, without problems, the last log line.
void Journey::Await(const std::string& what, const std::function<bool()>& done) {
    constexpr double PATIENCE = 60;
    bool isDone = false;
    const bool goesOn = _client->RunUntil([&] { return (isDone = done()) || HasFailed(); }, PATIENCE);
    if (isDone) return;
    if (goesOn) throw StoppedByPopup(Game::WindowsManager().GetPersistentPopup()->UiText().Alias());
    const auto& lines = _client->problems.empty() ? _client->log : _client->problems;
    throw std::runtime_error("waited in vain for " + what + "; last in the log: " + lines.back());
}

void Journey::StartClient() {
    // The old client has to be gone before another one opens the same folder.
    _client.reset();
    _client.emplace(_folder);
    AwaitScene();
}

// Starts a new user with no halves noted, but leaves _digests alone, so halves shown after a
// restart are compared with those seen before it. The start-up may end in either the main scene or
// the viewer.
void Journey::AwaitScene() {
    _user.emplace().changesAtBreak = true;
    _timesNoted = 0;
    _loadsViewer = false;
    _client->RunUntilScene("Login");
    Await("the start-up's end", [&] { return _client->Scene() == MAIN_SCENE || _client->Scene() == VIEWER_SCENE; });
}

void Journey::FoundClub() {
    // Set up before the request is made, so that the answer cannot come unnoticed.
    NextAnswer named(ServerCmd::GenerateTeam);
    Game::State().Team().GenerateTeam("Journeymen", Game::ClubInfo().country_id());
    Await("the club", [&] { return named.hasCome; });
}

// Works on a copy of the lineup and hands the result over for both formations.
void Journey::SaveBestLineup() {
    Formation lineup(*Game::State().Team().BeforeMatchFormation());
    Game::State().SchemesCombination().AutoSetupTeamScheme(lineup);
    NextAnswer saved(ServerCmd::UpdateTeamFormation);
    Game::State().Team().SaveFormations(&lineup, &lineup);
    Await("the lineup", [&] { return saved.hasCome; });
}

void Journey::FindBots() {
    NextAnswer<vamra::PvpBotsResponse> offer(ServerCmd::PvpLeagueFindBot);
    TheMatch().FindBots();
    Await("opponents", [&] { return offer.hasCome; });
    // Takes the second bot offered; at() throws if there are fewer than two.
    _opponent = offer.record->bots().at(1).id();
}

// The match's scene is loaded as the lineup builder does it, and has the viewer.
void Journey::Act() {
    if (TheMatch().Phase() == MatchPhase::AwaitingOpponent && _client->Scene() != VIEWER_SCENE) {
        // The exchange lets only the first call load the scene; later calls return here until the
        // viewer is there. Then the flag is cleared for the next time.
        if (!TheMatch().OpponentReady() || std::exchange(_loadsViewer, true)) return;
        return Game::SceneLoader().LoadScene(VIEWER_SCENE, true);
    }
    _loadsViewer = false;
    _user->Step();
    NoteTimes();
}

// Looks only at halves not yet noted. try_emplace keeps the digest stored first, so a new half is
// compared with itself and passes, while one seen before must match what it was then. The score is
// that of the half noted last.
void Journey::NoteTimes() {
    for (; _timesNoted < _user->times.size(); ++_timesNoted) {
        const Match::TimeRecordPtr& time = _user->times[_timesNoted];
        const std::string digest = DigestOf({&time, 1});
        if (_digests.try_emplace(time->TimeNumber(), digest).first->second != digest)
            throw std::runtime_error("generated again, " + ToText(time->TimeNumber()) + " is another one");
        _score = time->Stats.Scores;
    }
}

// Creates a match only from Idle; otherwise it goes on with the one under way, so steps must be
// asked for in their order.
void Journey::PlayUntil(const MatchStep& step) {
    if (TheMatch().Phase() == MatchPhase::Idle && !TheMatch().CreateMatch(_opponent, MatchType::PvPLeague))
        throw std::runtime_error("no match could be asked for");
    const auto isThere = [&] {
        return TheMatch().Phase() == step.phase && TheMatch().TimeRecords().size() == step.times;
    };
    // Looked at before acting, so that a step already reached is not played past, and once more
    // afterwards, because Act may just have reached it.
    Await(step.name, [&] { return isThere() || (Act(), isThere()); });
    NoteTimes();
}

void Journey::PlayToTheEnd() {
    // Idle with two digests means that both halves were seen and the match is over. Without this
    // check PlayUntil would create another match.
    const bool isOver = TheMatch().Phase() == MatchPhase::Idle && _digests.size() == 2;
    if (!isOver) PlayUntil(MatchSteps().back());
    Await("the main scene", [&] { return _user->Step() && _client->Scene() == MAIN_SCENE; });
}

// The replay goes through NoteTimes like the match itself, so its halves must have the digests
// already stored for them.
void Journey::WatchReplay() {
    ReplayController& store = Game::ReplayController();
    _user.emplace();
    _timesNoted = 0;
    TheMatch().LoadReplay(store.LoadReplayById(OnlyReplay().Id));
    Game::SceneLoader().LoadScene(VIEWER_SCENE, true);
    // Without this wait the next one could end at once, as the client may still be in the main
    // scene.
    Await("the replay's scene", [&] { return _client->Scene() == VIEWER_SCENE; });
    Await("the replay's end", [&] { return _user->Step() && _client->Scene() == MAIN_SCENE; });
    NoteTimes();
    if (_timesNoted != 2) throw std::runtime_error("the replay did not show both halves");
}

// Returns false if the report failed. After a success the server's copy must equal the local file
// byte for byte. The fixed name 1.replay means that this has to be the first report in the folder.
bool Journey::ReportReplay() {
    ReplayController& store = Game::ReplayController();
    const ReplayInfo info = store.Replays().front();
    std::optional<bool> failed;
    Target sender;
    Game::World().tasks.Start(&sender, ShareReplayToSupport(info, "replay_time_any", "Offside?",
                                                            [&failed](bool result) { failed = result; }));
    Await("the report's answer", [&] { return failed.has_value(); });
    if (!*failed && ReadFile(_folder / "server" / "reports" / "1.replay") != ReadFile(store.PathById(info.Id)))
        throw std::runtime_error("the server keeps another replay than was sent");
    return !*failed;
}

void Journey::GoOnAfterFailure() {
    if (TheMatch().Phase() == MatchPhase::Idle) TheMatch().CreateMatch(_opponent, MatchType::PvPLeague);
    Await("the connection's end", [&] {
        // Here a popup is what is hoped for. Returning true for it keeps Await from throwing
        // StoppedByPopup.
        if (HasFailed() || !Game::SFSVamraConnection->IsConnected()) return true;
        // At the reward the user stops acting and just waits for the connection to end.
        if (TheMatch().Phase() != MatchPhase::Result) Act();
        return false;
    });
    constexpr double PACE = 100;  // The watchdog looks only every few seconds.
    if (_client->RunUntilPopup(PACE).empty()) throw std::runtime_error("no popup tells of the lost connection");
    // Has to come before ConfirmPopup, which replaces the user and with him the halves not yet
    // noted.
    NoteTimes();
    ConfirmPopup();
}

void Journey::ConfirmPopup() {
    // Forgets the problems that led to the popup, so that RequireNoProblems tells only of later
    // ones.
    _client->problems.clear();
    _client->ConfirmPopup();
    AwaitScene();
}

void Journey::LookAround(int windows) {
    using enum PrefabNames;
    static constexpr PrefabNames PLACES[] = {
        Shop,         QuestsWindow,  TeamWindow,      TransferWindow,  MatchCentre,
        Top100Window, ReplaysWindow, ReferralsWindow, PvpLeagueWindow, SettingsWindow};
    for (; windows > 0; --windows) {
        Game::WindowsManager().OpenWindow(PLACES[RandomInteger(0, std::size(PLACES))]);
        const int frames = RandomInteger(1, 100);
        int frame = 0;
        // Keeps the window open for a while: with frames at 3 the condition is false three times
        // and true at the fourth. Going through Await lets a popup still stop the tour.
        Await("a window", [&] { return ++frame > frames; });
    }
    Game::WindowsManager().CloseWindows(true);
}

std::string Journey::Score() const { return Format("{0}:{1}", _score.Home, _score.Guest); }

std::string Journey::Digest() const {
    std::string all;
    for (const auto& [time, digest] : _digests) all += digest;
    return all;
}

// Puts the club's state into one line of text; level 3 with 40 experience reads "manager 3+40".
// Footballers are named only if injured or suspended, and one who is both appears twice.
std::string Journey::Holdings() const {
    GameState& state = Game::State();
    const auto count = [&](vamra::ResourceType type) { return state.GetResourceCount(type); };
    std::string text = Format(
        "money {0}, boosters {1}, experience {2}, pro points {3}, rating {4}, manager {5}+{6}, "
        "{7} sponsor packs, {8} footballers",
        count(vamra::MONEY), count(vamra::BOOSTERS), count(vamra::XP), count(vamra::PRO_POINTS),
        Game::DetailedProfile()->pvp_league().elo(), Game::ClubInfo().manager_level(), Game::ClubInfo().manager_xp(),
        state.SponsorPacksManager().SponsorPacks().size(), state.Team().PlayersCount());
    for (const PlayerPtr& player : state.Team().OwnList()) {
        if (player->IsInjured())
            text += Format(", no. {0} {1}", player->Number(), vamra::InjuryType_Name(player->Injury()));
        if (player->IsDisqualified(MatchType::PvPLeague)) text += Format(", no. {0} suspended", player->Number());
    }
    return text;
}

// None would mean that the match was not recorded, several that it was recorded more than once.
// After the check front() has an element to return.
const ReplayInfo& Journey::OnlyReplay() const {
    const auto& replays = Game::ReplayController().Replays();
    if (replays.size() != 1) throw std::runtime_error(Format("{0} replays of one match", replays.size()));
    return replays.front();
}

// Throws the earliest problem, whereas Await reports the latest.
void Journey::RequireNoProblems() const {
    if (!_client->problems.empty()) throw std::runtime_error(_client->problems.front());
}

}  // namespace client
