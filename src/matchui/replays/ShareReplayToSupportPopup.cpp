#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "app/text/LocaleString.h"
#include "base/Utf8.h"
#include "match/replays/ReplayController.h"
#include "match/replays/ReplayUpload.h"
#include "matchui/CompetitionNames.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Template.h"
#include "platform/ui/InputField.h"
#include "tables/Parameters.h"
#include "ui/cards/ShirtItem.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/widgets/TovikUIDropDownList.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// Argument: the ReplayInfo of the match that the user has something to say about.
class ShareReplayToSupportPopup : public PopupDialogWindow {
public:
    void Describe(Description& d) override {
        PopupDialogWindow::Describe(d);
        d.FIELDS(_shirt, _dropDown, _selected, _description, _placeholder, _times,
                 &ShareReplayToSupportPopup::OnSendClick, &ShareReplayToSupportPopup::OnDescriptionChange);
    }

    void Start() override {
        for (const std::string& key : _times) {
            Object& item = ContentTemplates().Make("DropDownItem", _dropDown->GetObject());
            item.Find("label")->Get<TovikUIText>()->SetAlias(key);
            _dropDown->Add(*item.Get<TovikUIButton>(), key);
        }
        _dropDown->OnItemClick.Do(this, [this](TovikUIButton&, const std::any& key) {
            _selected->SetAlias(std::any_cast<std::string>(key));
        });
    }

    using PopupDialogWindow::Open;
    void Open(const WindowArgs& args) override {
        PopupDialogWindow::Open(args);
        const tables::GlobalParams& limits = Game::Parameters().GlobalParams;
        _info = args.Get<ReplayInfo>(0);
        _description->SetCharacterLimit(limits.LengthReplayDescription);
        _description->SetText("");
        OnDescriptionChange("");
        _placeholder->Format(limits.MinLengthReplayDescription, limits.LengthReplayDescription);
        _selected->SetAlias(_times.at(0));
        DescText1().SetText(CompetitionNames(_info).InOneLine());
        DescText2().SetText(Literal(_info.OpponentTeam.Name));
        _shirt->UpdateShirt(_info.OpponentTeam.TshirtInfo.ToTshirt());
    }

    void OnDisable() override { EndWaiting(); }  // The upload ends with the popup.

private:
    void OnDescriptionChange(const std::string& text) {
        const auto least = static_cast<size_t>(Game::Parameters().GlobalParams.MinLengthReplayDescription);
        RightButton().SetButtonEnabled(CountCharacters(text) >= least);
    }

    void OnSendClick() {
        if (std::exchange(_isSending, true)) return;
        if (Game::Preloader) Game::Preloader->Show();
        StartTask(ShareReplayToSupport(_info, _selected->Alias(), std::string(Trim(_description->GetText())),
                                       [this](bool failed) { OnSendComplete(failed); }));
    }

    void OnSendComplete(bool failed) {
        EndWaiting();
        WindowsManager::OpenPopup(failed ? "replay_sharing_error"
                                         : "replay_sharing_completed");  // In this one's place.
    }

    void EndWaiting() {
        if (std::exchange(_isSending, false) && Game::Preloader) Game::Preloader->Hide();
    }

    ReplayInfo _info;
    Weak<BaseShirtItem> _shirt;
    Weak<TovikUIDropDownList> _dropDown;
    Weak<TovikUIText> _selected, _placeholder;
    Weak<InputField> _description;
    std::vector<std::string> _times;  // The keys of the list's entries; the chosen one is sent.
    bool _isSending = false;
};
const Registered<ShareReplayToSupportPopup> registeredShareReplayToSupportPopup("ShareReplayToSupportPopup");

}  // namespace
}  // namespace client
