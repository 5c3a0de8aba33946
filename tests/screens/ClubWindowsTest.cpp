/*
 * Plays the club's windows without a screen: founding, renaming, the settings and the first start.
 * Manager holds a LocalGame and a helper for popups, while FirstStart runs a client against a
 * server process. Tests open a window, find its parts by name through Shown, which looks only in
 * the current popup, and let the game run before they check the outcome. A restart shows what was
 * really stored.
 */
#include "app/assets/Preloader.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/squad/PlayerTeam.h"
#include "platform/scene/Search.h"
#include "rig/HeadlessClient.h"
#include "rig/LocalGame.h"
#include "rig/ServerProcess.h"
#include "screens/team/CountrySelectionOptions.h"
#include "tests/app/TestWindows.h"
#include "ui/widgets/Controls.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

namespace client {
namespace {

using enum PrefabNames;

PlayerTeam& Team() { return Game::State().Team(); }
bool IsOpen(PrefabNames name) { return Game::WindowsManager().GetActiveWindow(name) != nullptr; }

// Of the popup that is open; it must be visible.
template <class T>
T& Shown(const std::string& name) {
    // A part that is missing throws with its name, so callers never get a null.
    for (T* part : GetAllInChildren<T>(Game::WindowsManager().GetCurrentPopup()->GetObject()))
        if (part->GetObject().name == name) return *part;
    throw std::runtime_error(name + " is not shown");
}
void Press(const std::string& button) { Shown<Button>(button).Press(); }
InputField& NameField() { return Shown<InputField>("newNameInput"); }

void ChooseCountry(const std::string& key) {
    // Opens the list first, as Shown finds only what is visible. The label carries the key and its
    // parent the button; a key that is not in the list chooses nothing.
    Press("chosen");
    for (TovikUIText* label : GetAllInChildren<TovikUIText>(Shown<ScrollRect>("list").GetObject()))
        if (label->Alias() == key) return label->GetObject().Parent()->Get<Button>()->Press();
}

struct Manager {
    // Gives the key of the message that refuses the name, and dismisses it.
    std::string Save(const std::string& name, const std::string& button = "save") {
        NameField().SetText(name);
        Press(button);
        // A refusal comes up while the game runs. Its key is read before Confirm dismisses the
        // popup; an empty key means that nothing was refused.
        game.Run(1);
        const std::string refusal = windows.PopupKey();
        if (!refusal.empty()) windows.Confirm();
        game.Run(1);
        return refusal;
    }
    // Each test with a Manager also fails if the client noted problems on the way.
    ~Manager() { EXPECT_THAT(game.problems, IsEmpty()); }

    LocalGame game;
    TestWindows windows = {};
};

TEST(Founding, TakesOnlyADecentNameAndACountryAndThenBringsTheSquad) {
    Manager manager{LocalGame({.named = false})};
    Game::WindowsManager().OpenWindow(GenerateTeamWindow);
    EXPECT_EQ(manager.Save("   "), "command_name_empty");
    EXPECT_EQ(NameField().GetText(), "");
    // -1 stands for no country chosen.
    Shown<CountrySelectionOptions>("countrySelection").CountryId = -1;
    EXPECT_EQ(manager.Save("Rovers"), "command_country_not_selected");
    ChooseCountry("country_brazil");
    // The blacklist ignores case. The word is cut from the field while the spaces on both sides
    // stay.
    EXPECT_EQ(manager.Save("Real ShIt FC"), "blacklist_error");
    EXPECT_EQ(NameField().GetText(), "Real  FC");
    // Going back is no way around the name: the window is still there for the next Save, and no
    // squad has come.
    Game::WindowsManager().Back();
    EXPECT_EQ(Team().PlayersCount(), 0);

    // A rude word inside a longer one is allowed, and the name gets its capital letter.
    EXPECT_EQ(manager.Save("scunthorpe"), "");
    EXPECT_FALSE(Game::WindowsManager().HasOpenedWindow(false));
    EXPECT_FALSE(Game::Preloader->IsShowed());
    manager.game.Restart();
    EXPECT_EQ(Team().Name, "Scunthorpe");
    EXPECT_EQ(Team().CountryID, 9);
    EXPECT_EQ(Team().OwnList().at(10)->CountryId(), 9);
}

TEST(Renaming, IsFreeOnceAndThenCostsWhatItsButtonSays) {
    // Prices by the number of renamings so far: free, then 50, then 150.
    Manager manager{LocalGame({.tables = {{"globalParameters", R"({"NickRenamePrices": [0, 50, 150],
        "NeedTrainingDelta": [{}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}]})"}}})};
    const auto boosters = [] { return Game::ClubInfo().boosters(); };
    const auto open = [] { Game::WindowsManager().OpenWindow(TeamRenameWindow); };
    // Without boosters the first renaming works only if it is free, and the refused tries before
    // it must not use it up.
    manager.game.Give(vamra::BOOSTERS, -boosters());
    open();
    EXPECT_EQ(Shown<CountrySelectionOptions>("countrySelection").CountryId, Team().CountryID);
    EXPECT_EQ(manager.Save(" "), "command_name_empty");
    EXPECT_EQ(manager.Save("Admin"), "blacklist_error");
    ChooseCountry("country_ghana");
    EXPECT_EQ(manager.Save("first"), "");
    EXPECT_FALSE(IsOpen(TeamRenameWindow));
    EXPECT_EQ(Team().Name, "First");
    EXPECT_EQ(Team().CountryID, 26);

    manager.game.Give(vamra::BOOSTERS, 50);
    open();
    EXPECT_THAT(Shown<TovikUIText>("price").ShownText(), testing::EndsWith("50"));
    EXPECT_EQ(manager.Save("Second", "priceHolder"), "");
    EXPECT_EQ(boosters(), 0);

    // One short of 150. "Admin" was refused for its wording before, yet here the window about
    // missing boosters must come, and the old name stays.
    manager.game.Give(vamra::BOOSTERS, 149);
    open();
    EXPECT_THAT(Shown<TovikUIText>("price").ShownText(), HasSubstr("150"));
    manager.Save("Admin", "priceHolder");
    EXPECT_THAT(manager.windows.asked, Contains(NotEnoughBoosters));
    EXPECT_EQ(Team().Name, "Second");
}

TEST(SettingsPopup, StoresAtOnceAndShowsWhatHolds) {
    Manager manager{};
    const auto flip = [](const std::string& name) { Shown<ToggleManipulator>(name).SetIsOn(false); };
    Game::WindowsManager().OpenWindow(SettingsWindow);
    flip("musicToggle");
    flip("notificationsToggle");
    // The window has not been closed, so the switches must have been stored when they were
    // flipped.
    manager.game.Restart();
    EXPECT_TRUE(Game::Settings().SoundOn());
    EXPECT_FALSE(Game::Settings().MusicOn());
    EXPECT_FALSE(Game::Settings().NotificationsOn());

    Game::WindowsManager().OpenWindow(SettingsWindow);
    EXPECT_FALSE(Shown<ToggleManipulator>("musicToggle").IsOn());
    Press("languageButton");
    Localization::SetLanguage(Language::German);
    Press("cancel");
    manager.game.Run(1);
    EXPECT_EQ(Shown<TovikUIText>("languageName").ShownText(), "Deutsch");

    Press("withdraw");
    manager.game.Run(1);
    // Leaves the question that withdraw opened without agreeing to it.
    Game::WindowsManager().Back();
    manager.game.Run(1);
    EXPECT_TRUE(IsOpen(SettingsWindow)) << "the back key withdraws nothing";
}

TEST(FirstStart, AsksForTheNameOnceAndForTheTermsAgainAfterTheirWithdrawal) {
    TemporaryFolder folder;
    ServerProcess server(folder.Path() / "server");
    HeadlessClient client(folder.Path());
    ASSERT_TRUE(client.RunUntil([] { return IsOpen(GenerateTeamWindow); }));
    NameField().SetText("Rovers");
    Press("save");
    ASSERT_TRUE(client.RunUntil([] { return !Game::WindowsManager().HasOpenedWindow(false); }));

    Game::WindowsManager().OpenWindow(SettingsWindow);
    Press("withdraw");
    // From here on the log tells only of what follows the withdrawal.
    client.log.clear();
    Press("leftButton");
    ASSERT_TRUE(client.RunUntilScene("Login") && client.RunUntilScene("Main"));
    EXPECT_THAT(client.log, Contains(HasSubstr("of name TermOfUse")));
    // A short wait for a window that must not come, so its result is ignored and the next line
    // checks that nothing is open.
    client.RunUntil([] { return IsOpen(GenerateTeamWindow); }, .1);
    EXPECT_FALSE(Game::WindowsManager().HasOpenedWindow(false));
    EXPECT_THAT(client.problems, IsEmpty());
}

}  // namespace
}  // namespace client
