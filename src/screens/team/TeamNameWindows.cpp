#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "app/services/OutsideServices.h"
#include "model/CurrentRows.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/squad/PlayerTeam.h"
#include "model/squad/TeamNameHelper.h"
#include "screens/team/CountrySelectionOptions.h"
#include "ui/widgets/Controls.h"
#include "ui/windows/WindowsManager.h"

// The two popups in which a club gets its name and country: at its founding, and later.
namespace client {
namespace {

// True when there were any.
bool RemoveForbiddenWords(std::string& name) {
    const std::string file = Game::AssetsManager().GetText(ResourceNames::BadNicks).value_or("");
    const std::string expression(Trim(file));  // The file's last line break is no part of its last word.
    return !expression.empty() && TeamNameHelper::RegxReplace(expression, name) > 0;
}

// A message about the input takes the popup's place, which comes back from the stack afterwards.
class TeamNamePopup : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_newNameInput, _countrySelection, &TeamNamePopup::OnSaveClick);
    }
    void Awake() override {
        _countrySelection->Initialize();
        BasePopupWindow::Awake();
    }
    void OnActivateWindow() override { _countrySelection->UpdateSelected(); }

protected:
    virtual void OnSaveClick() = 0;

    Weak<TovikUIInput> _newNameInput;
    Weak<CountrySelectionOptions> _countrySelection;
};

// For a club without footballers. There is no way past it: it closes when the server has sent the squad.
class TeamGenerateWindow : public TeamNamePopup {
public:
    void Awake() override {
        TeamNamePopup::Awake();
        Game::ServerEventSystem().Add(ServerCmd::GenerateTeam, this, &TeamGenerateWindow::OnTeamGenerated);
    }
    void OnActivateWindow() override {
        TeamNamePopup::OnActivateWindow();
        const std::string account = GamingService::IsAuthorized() ? GamingService::GetAccount() : std::string();
        _newNameInput->SetText(_validName.empty() ? TeamNameHelper::CorrectedName(account)
                                                  : std::exchange(_validName, {}));
        _newNameInput->Focus();
    }

private:
    void OnSaveClick() override {
        if (const char* refusal = CheckInput()) {
            WindowsManager::OpenPopup(refusal);
            return;
        }
        Game::State().Team().GenerateTeam(_newNameInput->GetText(), _countrySelection->CountryId);
    }

    const char* CheckInput() {
        std::string name = _newNameInput->GetText();
        if (Trim(name).empty()) return "command_name_empty";
        if (RemoveForbiddenWords(name)) {
            _validName = name;
            return "blacklist_error";
        }
        return _countrySelection->CountryId < 0 ? "command_country_not_selected" : nullptr;
    }

    void OnTeamGenerated() { Close(true); }

    std::string _validName;  // What was left of a refused name, until the popup is back.
};

// The first new name is free; the server takes boosters for each further one.
class TeamRenameWindow : public TeamNamePopup {
public:
    void Describe(Description& d) override {
        TeamNamePopup::Describe(d);
        d.FIELDS(_placeholder, _priceHolder, _priceText, _save, &TeamRenameWindow::OnCancelClick);
    }
    void OnActivateWindow() override {
        TeamNamePopup::OnActivateWindow();
        _placeholder->SetAlias("enter_new_name");
        const bool isFree = !Game::Inited() || Game::ClubInfo().nicknamecount() == 0;
        _price = isFree ? 0 : NickNameRenamePrice();  // It rises with each renaming.
        _save->SetActive(isFree);
        _priceHolder->SetActive(!isFree);
        _priceText->Format(GetResourceIconNormal(vamra::BOOSTERS), ToStringNumber(_price));
    }

private:
    void OnSaveClick() override {
        std::string name = _newNameInput->GetText();
        if (Trim(name).empty())
            WindowsManager::OpenPopup("command_name_empty");
        else if (Game::ClubInfo().boosters() < _price)
            Game::WindowsManager().OpenWindow(PrefabNames::NotEnoughBoosters);
        else if (RemoveForbiddenWords(name))
            WindowsManager::OpenPopup("blacklist_error");
        else
            Game::State().Team().PurchaseNickname(name, _countrySelection->CountryId);
        Close(true);
    }
    void OnCancelClick() { Close(true); }

    Weak<TovikUIText> _placeholder, _priceText;
    Weak<Object> _priceHolder, _save;
    int64_t _price = 0;
};

const Components<TeamGenerateWindow, TeamRenameWindow> registeredTeamRenameWindow;

}  // namespace
}  // namespace client
