/*
 * Builds the console commands that act on the running client: logs and diagnostics, windows and
 * scenes, values remembered on the device, and views of the game's state. Four functions each
 * return a list of commands, and AddClientCommands appends these lists to the caller's. A handler
 * receives the words typed after the command's name, and the string it returns is the reply.
 * Handlers look up the panel, windows, settings and state through Game when they run, not when the
 * lists are built, so registration does not tie them to one particular session.
 */
#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "app/ReinitHandler.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/Preloader.h"
#include "app/assets/SceneLoader.h"
#include "app/services/NativeBridges.h"
#include "app/services/OutsideServices.h"
#include "app/services/TovikLogger.h"
#include "app/text/Localization.h"
#include "base/Content.h"
#include "base/Files.h"
#include "base/Random.h"
#include "base/Utf8.h"
#include "devtools/console/CheatPanel.h"
#include "devtools/console/Commands.h"
#include "devtools/overlays/DebugStatsGUI.h"
#include "match/replays/ReplayController.h"
#include "model/GameState.h"
#include "model/QualityManager.h"
#include "model/SFSProfileRoster.h"
#include "model/Settings.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/Top100Manager.h"
#include "model/shop/ReferralsManager.h"
#include "model/squad/PlayerTeam.h"
#include "platform/scene/Application.h"
#include "platform/scene/Search.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Desktop.h"
#include "platform/system/Device.h"
#include "screens/main/MainBottomMenu.h"
#include "screens/main/ManagerLevel.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerAnimBtn.h"
#include "ui/sound/SoundManager.h"
#include "ui/windows/CanvasHolder.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"
#include "ui/windows/WindowsUtils.h"

#include <malloc.h>

namespace client::commands {

namespace {
constexpr auto SAMPLE_INVITATION = "Come and manage a club in Tovik!";

// Dereferences the pointer without a check, so a handler that uses it may run only while the panel
// exists.
CheatPanel& Panel() { return *Game::CheatPanel; }
void StartReinit() { Game::Reinit->StartReinit(); }

// The console and diagnostics.

std::string Help(Arguments arguments) {
    // Exactly one word asks for one definition: "? stats" explains stats. No word, or more than
    // one, lists everything instead of failing.
    return arguments.size() == 1 ? Panel().Console().GetDefinition(arguments[0])
                                 : Panel().Console().GetAllDefinitions();
}

std::string SwitchStatsGUIState(Arguments) {
    Panel().Stats().SetStatsEnable(!Panel().Stats().StatsEnable());
    // The state is read back after the flip, so the reply shows what the overlay now holds.
    return Format("DebugStatsGUI enable = {0}", Panel().Stats().StatsEnable());
}

// Has no exit of its own: it runs for as long as the task that carries it.
Task Flicker(Weak<Graphic> graphic) {
    for (;;) {
        Color color;
        for (float* part : {&color.r, &color.g, &color.b, &color.a}) *part = RandomNumber(0, 1);
        graphic->CrossFade(color, .1f);
        // The wait hands control back; without it the endless loop would block the game. Its
        // shortest length, 0.1 seconds, equals the fade's, so one fade has its time before the
        // next colour is chosen.
        co_await RealSeconds(RandomNumber(.1f, 2));
    }
}
void Useless() {
    // Buttons in hidden parts of the panel are included, and those without a Graphic are skipped.
    // The graphic is passed to Start along with the task that recolours it.
    for (Button* button : GetAllInChildren<Button>(Panel().GetObject(), Inactive::INCLUDED))
        if (Graphic* graphic = button->Get<Graphic>()) Game::World().tasks.Start(graphic, Flicker(graphic));
}

std::string DeviceLocale(Arguments) {
    const Device& device = ThisDevice();
    return Format("region: {0} lang id: {1} lang: {2}", device.region, device.language,
                  ToText(LanguageOfCode(device.language)));
}

std::string Crash(Arguments arguments) {
    // A missing word counts as 0 and so throws the runtime error, while a word that is no number
    // throws from Number itself.
    const int kind = Number(arguments, 0, 0);
    if (kind == 0) throw std::runtime_error("Test Exception, please ignore");
    if (kind == 1) throw std::logic_error("Test NullReferenceException, please ignore");
    return OK;
}

std::string SwitchLog(Arguments) {
    TovikLogger::LogToConsoleEnabled = !TovikLogger::LogToConsoleEnabled;
    // The flag is an atomic, which cannot be copied into Format, so load() takes its plain value.
    return Format("Log enabled: [{0}]", TovikLogger::LogToConsoleEnabled.load());
}

std::string FrameRate(Arguments arguments) {
    // Only a single word is read as the rate: "fps 30" sets 30, while "fps" alone, or with several
    // words, goes to 60.
    Game::World().Shared<Application>().SetFrameRate(arguments.size() == 1 ? Number(arguments, 0) : 60);
    return OK;
}

List Diagnostics() {
    using enum LogLevel;
    // Makes the action for the three log commands. They all flip the same flag, so "shower" typed
    // while "showlog" is on hides the log rather than narrowing it to errors; a second "shower"
    // then shows errors only. The types are captured by value because the action outlives this
    // call.
    const auto show = [](std::vector<LogLevel> types) {
        return [types] { Panel().ShowConsoleLogs(!Panel().ShowsLogs(), types); };
    };
    // Two entries reply without doing more: "id" answers 0 while there is no detailed profile, and
    // "lreplay" has an empty action and only says where it applies.
    return {
        {"?", "list all commands", Help},
        {"stats", "Switch Stats GUI State", SwitchStatsGUIState},
        Plain("useless", "useless command", Useless, "useless"),
        Plain(
            "gc", "malloc_trim(0)", [] { malloc_trim(0); }, "malloc_trim(0)"),
        {"locale", "print locale data", DeviceLocale},
        {"id", "show id",
         [](Arguments) { return ToText(Game::DetailedProfile() ? Game::DetailedProfile()->profile_id() : 0); }},
        {"cname", " get carrier name", [](Arguments) { return NativeUtils::CarrierName(); }},
        Plain("showlog", "show/hide console logs", show({Info, Warning, Error, Exception})),
        Plain("shower", "show/hide console errors", show({Error})),
        Plain("showex", "show/hide console exceptions", show({Exception})),
        Plain("clearlogs", "Clearing warnings, errors, asserts indicator", [] { Panel().ClearCounters(); }),
        Plain("off", "Off debug panel", [] { Panel().GetObject().SetActive(false); }),
        Plain(
            "lreplay", "Load replay by path", [] {}, "only in editor"),
        {"crash", "make crash [0-3], default - [0]", Crash},
        {"logs", "Set logs enabled (flip-flop)", SwitchLog},
        {"fps", "set [int] fps", FrameRate},
    };
}

// Windows and scenes.

std::string ShowUi(Arguments arguments) {
    // A missing word gets the argument message, but a word that is no number throws in Number.
    // Anything above 0 shows the panel; 0 and negative numbers hide it.
    if (arguments.empty()) return BAD_ARGUMENTS;
    Weak(Game::WindowsManager().CanvasHolder())->RootPanel().SetActive(Number(arguments, 0) > 0);
    return OK;
}

std::string ShowPreloader(Arguments arguments) {
    // TryNumber is used so that a missing word and an unreadable one get the same reply instead of
    // an exception.
    const auto shows = TryNumber(arguments, 0);
    if (!shows) return BAD_ARGUMENTS;
    // The comma runs Hide first and then yields the reply. Every number below 1 hides, so
    // "preloader -1" works like "preloader 0".
    if (*shows < 1) return Game::Preloader->Hide(), "Hide Preloader";
    Game::Preloader->Show(Preloader::PreloaderType::Blur, arguments.size() > 1 ? arguments[1] : "");
    return "Show Preloader";
}

// The line has lost its capitals, and a scene's name may hold a blank.
std::string LoadScene(Arguments arguments) {
    if (arguments.empty()) return BAD_ARGUMENTS;
    std::string name;
    // Joins the words again with single blanks, so "main" and "menu" become "main menu", which
    // would match a file called "Main Menu.xml".
    for (const std::string& word : arguments) name += (name.empty() ? "" : " ") + word;
    for (const auto& file : ContentFiles("templates/scenes", ".xml")) {
        if (LowerCase(file.stem().string()) != name) continue;
        // Loads by the file's own stem, not by the typed name, because the stem still has its
        // capitals. The first match ends the search.
        Game::SceneLoader().LoadScene(file.stem(), false);
        return "load - " + name;
    }
    // Reached only when no file matched; the exception carries the name as it was put together,
    // which helps to spot a typing error.
    throw std::invalid_argument("no scene " + name);
}

std::string Present(Arguments arguments) {
    // There is no default here, so a missing number throws. A number that nobody in the squad
    // wears is an ordinary reply.
    const int number = Number(arguments, 0);
    const PlayerPtr player = Wearing(number);
    if (!player) return Format("player with number {0} not found", number);
    Game::WindowsManager().OpenWindow(PrefabNames::FootballerAnimationWindow, player);
    return Format("show animation of player with number {0}", number);
}

// Queues one window for each of the first players of the team list, 3 unless told otherwise. With
// 3, indexes 0 and 1 get the continue button and index 2 the OK button. A count of 0 or less
// queues nothing and still replies Ok.
std::string PresentSeveral(Arguments arguments) {
    const int count = Number(arguments, 0, 3);
    for (int index = 0; index < count; ++index) {
        // at() throws when the count exceeds the team's size; the windows added before that stay
        // in the queue.
        const PlayerPtr player = Game::State().Team().TeamList().at(static_cast<size_t>(index));
        const auto button = index + 1 < count ? FootballerAnimBtn::ContinueButton : FootballerAnimBtn::OkButton;
        // A lone window is opened without a button argument, which leaves the choice to the
        // window's own default.
        if (count == 1)
            Game::WindowsQueue().AddWindow(PrefabNames::FootballerAnimationWindow, true, player);
        else
            Game::WindowsQueue().AddWindow(PrefabNames::FootballerAnimationWindow, true, player, button);
    }
    return OK;
}

// The pack is made up on the spot with nothing but its id set, so the animation can be watched
// without a purchase.
void ShowPackOpening() {
    vamra::ShopPack pack;
    pack.set_id(1);
    Game::WindowsManager().OpenWindow(PrefabNames::PackOpenAnimationWindow, pack);
}

std::string ShowChampionshipOpponent(Arguments) {
    const auto& opponent = Game::State().ChampionshipManager().Opponent();
    if (!opponent) return "CurrentOpponent is NULL";
    Game::WindowsManager().OpenWindow(PrefabNames::ManagerInfo, opponent, false);
    return OK;
}

List Navigation() {
    const auto open = [](PrefabNames name) { return [name] { Game::WindowsManager().OpenWindow(name); }; };
    // Targets are written in capitals, which the typed line has lost, so they are restored here. A
    // missing word makes at() throw; otherwise the reply is empty.
    const auto goTo = [](Arguments arguments) { return WindowsUtils::GoToTarget(UpperCase(arguments.at(0))), ""; };
    // Shows the popup of a lost connection without losing one. The back button does not close it,
    // and its action is a reinit, so the restart path can be tried as well.
    const auto pingError = [] {
        WindowsManager::OpenPopup("ping_error", StartReinit, {.backIsActive = false, .persistent = true});
    };
    return {
        {"ui", "Hide(0) or Show(1) UI [int]", ShowUi},
        {"preloader", "Hide(0) or Show(1) preloader [int] with alias [string]", ShowPreloader},
        {"load", "load [scene name] scene", LoadScene},
        Plain("tapjoy", "show tapjoy offerwall", TapjoyHandler::ShowOfferwall),
        Plain("helpshift", "show helpshift faq", HelpshiftHandler::ShowFAQ),
        Plain("langWnd", "show language window", open(PrefabNames::LanguageWindow)),
        Plain("openrename", "Open TeamRenameWindow", open(PrefabNames::TeamRenameWindow), "Open Team Rename Window"),
        {"anim", "show animation window for player with number [int]", Present},
        Plain("settings", "show settings window", open(PrefabNames::SettingsWindow)),
        {"fopen", "Fast GOTO", goTo},
        Plain("error", "generate ping error", pingError, ""),
        {"showpq", "Show footballer animation window queue", PresentSeveral},
        Plain("showpackopen", "Show pack open animation window", ShowPackOpening),
        {"chpshowopponent", "Show the championship's opponent", ShowChampionshipOpponent},
    };
}

// What the device remembers.

void ClearBundles() {
    // Deletes nothing itself: it leaves a flag in the preferences. Save comes before the restart
    // so that the flag is already stored when the reinit begins.
    Game::Preferences().SetInt("ClearCache", 1);
    Game::Preferences().Save();
    StartReinit();
}

std::string SetFirstStart(Arguments arguments) {
    const auto value = TryNumber(arguments, 1);
    if (!value) return BAD_ARGUMENTS;
    Game::Preferences().SetInt("FirstStart", *value);
    return "SetInt - key FirstStart, value " + arguments[1];
}

std::string SetProtocolVersion(Arguments arguments) {
    const auto version = TryNumber(arguments, 0);
    if (!version) return BAD_ARGUMENTS;
    // Only stores the number and restarts nothing, so the session that is already logged in goes
    // on as it was.
    Game::Preferences().SetInt("ProtoVersion", *version);
    return "ProtoVersion of the next login - " + ToText(*version);
}

std::string SwitchSound(Arguments arguments) {
    // at() guards against a missing word by throwing, which makes the plain index after it valid.
    // Any word but "on" and "off" is refused before the sound is touched.
    if (arguments.at(0) != "on" && arguments[0] != "off") return "wrong argument";
    Game::SoundManager->SetSoundOn(arguments[0] == "on");
    return "sound " + arguments[0];
}

// Collects the preset names while it searches, so one loop serves both outcomes: a match returns
// early and drops the list, and an unknown name or no word at all ends with the list as the reply.
std::string ChangeQualityPreset(Arguments arguments) {
    std::string available;
    for (const auto& [name, preset] : Game::Parameters().QualityParams.Quality) {
        available += name + ", ";
        if (arguments.empty() || LowerCase(name) != arguments[0]) continue;
        // The table's spelling of the name is stored, not the typed one in small letters. Both the
        // setting and the active preset are changed before the restart begins.
        Game::Settings().SetQualityPreset(name);
        Game::QualityManager().ApplyPreset(name);
        StartReinit();
        return Format("Quality preset changed to : [{0}]", name);
    }
    return "Wrong quality preset selected. Available presets : " + available;
}

std::string ShowQualityPreset(Arguments) {
    const std::string name = Game::Settings().QualityPreset();
    return Format("Current quality preset is : [{0}]", name.empty() ? "None" : name);
}

template <class Shown>
std::function<void()> ForgetShown(Shown& (Settings::*shown)(), void (Settings::*save)()) {
    // Clears the collection in place through the returned reference and saves at once; without the
    // save the marks would return with the next start. The container type is deduced, so quests,
    // cups and marathons need not share one.
    return [=] { (Game::Settings().*shown)().clear(), (Game::Settings().*save)(); };
}

List Memories() {
    return {
        Plain("clearBundle", "clear bundle and reinit game", ClearBundles),
        {"setfs", "set FirstStart to KeyPrefs [int]", SetFirstStart},
        {"proto", "Set fake Proto Version [int], or 0 for real", SetProtocolVersion},
        Plain("reinit", "Start reinit", StartReinit),
        Plain("logout", "logout from services (google play, facebook)", SFSProfileRoster::DebugShutdownAllServices),
        {"sound", "sets sound on or off, [string]", SwitchSound},
        Plain("newquests", "set state 'New' for all quests",
              ForgetShown(&Settings::ShownQuests, &Settings::SaveShownQuests)),
        Plain("newcups", "set state 'New' for all cups", ForgetShown(&Settings::ShownCups, &Settings::SaveShownCups)),
        Plain("mclrshwd", "clear showed marathons",
              ForgetShown(&Settings::ShownMarathons, &Settings::SaveShownMarathons)),
        Plain("clrr", "Clear review KeyPrefs", ClearReviewCache, "Review cache clear - ok"),
        Plain("clrn", "Clear notifications KeyPrefs", MainBottomMenu::ClearNotificationsCache,
              "Notifications cache clear - ok"),
        {"cqp", "Set quality preset", ChangeQualityPreset},
        {"sqp", "Show current quality preset", ShowQualityPreset},
        Plain(
            "rqp", "Remove current quality preset", [] { Game::Settings().SetQualityPreset(""); },
            "Current quality preset removed"),
    };
}

// The game's state.

std::string Contracts(Arguments) {
    // Gives the owned count and the cap as one pair: 3 contracts with a cap of 10 read "3/10".
    const auto state = [](vamra::ResourceType type) {
        return Format("{0}/{1}", Game::State().GetResourceCount(type),
                      Game::Parameters().PacksParameters.GetContractCap(type));
    };
    return Format("Rare:\t\t\t{0}\nUnique:\t\t{1}\nLegendary:\t{2}\nSuperior:\t{3}", state(vamra::RARE_CONTRACT),
                  state(vamra::UNIQUE_CONTRACT), state(vamra::LEGENDARY_CONTRACT), state(vamra::SUPERIOR_CONTRACT));
}

// Plays the server's part: it builds the member record and raises the update event locally, so
// listeners react as to a real message while nothing is sent.
std::string OldUserGift(Arguments arguments) {
    if (arguments.empty()) return "olduser cmd use int parameter - time left for gift (min)";
    const int64_t minutes = Number(arguments, 0);
    const auto member = std::make_shared<vamra::AncientMember>();
    member->set_linked(true);
    // Minutes become milliseconds after now: 5 adds 300,000. 0 is turned into -1, an end one
    // minute ago, so the gift has clearly expired. The 64-bit count keeps the product from
    // overflowing for any int typed.
    member->set_gift_valid_till_time(Game::Timer().UnixTimeMs() + (minutes != 0 ? minutes : -1) * 60'000);
    Game::ServerEventSystem().Raise(ServerCmd::AncientMemberUpdateEvent, member);
    return OK;
}

Task PromptToken() {
    co_await NextFrame();  // The reply clears the prompt first.
    Panel().CommandPrompt().SetText(FirebaseHandler::Token());
}
std::string PushToken(Arguments) {
    // Checked before the task starts, so a missing token is reported instead of leaving an empty
    // prompt.
    if (FirebaseHandler::Token().empty()) return "Token not received yet";
    Panel().StartTask(PromptToken());
    return OK;
}

std::string Referrals(Arguments) {
    const ReferralsManager& friends = Game::State().ReferralsManager();
    return Format("ReferralCode = {0}, CodeUsed = {1}, ReferralCount = {2}, ReferralCountCollected = {3}",
                  friends.ReferralCode(), friends.CodeUsed(), friends.ReferralCount(),
                  friends.ReferralCountCollected());
}

// A desktop shares through the clipboard, and a picture as a file in the player's folder.
void ShareImage() {
    const SpriteRef image = Sprite::Find("resources/Boosters");
    // The picture is rendered at 512 by 512, and the fixed file name means that a repeated command
    // replaces the file instead of adding another.
    ReplaceFile(Game::Preferences().Folder() / "invitevamra.png", image->Pixels({512, 512}).EncodePng());
    SetClipboardText(SAMPLE_INVITATION);
}

List Inspections() {
    // Hands the manager a drawn league match although none was played, so its reaction to a result
    // can be watched. This goes through the live manager, not a copy.
    const auto drawInLeague = [] { Game::State().Top100Manager().OnLeagueMatchPlayed(PlayerMatchResult::Draw); };
    return {
        {"contracts", "show current contracts state", Contracts},
        {"oldusergift", "Time left for gift for user from old Vamra game in [int] minutes", OldUserGift},
        {"token", "Copy fcm token to clipboard if received", PushToken},
        Plain("place100", "returns rating place", drawInLeague, "OK"),
        {"replayjson", "show replay controller json", [](Arguments) { return Game::ReplayController().ToJson(); }},
        Plain("cleanreplays", "delete all replays", [] { Game::ReplayController().Clean(); }),
        Plain("sharetext", "Share invite text", [] { SetClipboardText(SAMPLE_INVITATION); }),
        Plain("shareimage", "Share image with invite text", ShareImage),
        {"refinfo", "Show referrals info", Referrals},
    };
}
}  // namespace

// Appends at the end and keeps what the list already holds. The order here is provisional, because
// RegisterAllCommands sorts the full list afterwards.
void AddClientCommands(List& list) {
    for (const List& part : {Diagnostics(), Navigation(), Memories(), Inspections()})
        list.insert(list.end(), part.begin(), part.end());
}

}  // namespace client::commands
