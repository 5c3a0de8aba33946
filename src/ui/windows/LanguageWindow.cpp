#include "app/text/Localization.h"
#include "platform/assets/Assets.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/FlagItem.h"
#include "ui/windows/Window.h"

namespace client {
namespace {

// One language in the list.
class LanguageBox : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_languageText, _flag, _iconCheck, &LanguageBox::OnClick); }
    void SetData(const LanguageParams& params) {
        _flag->SetFlagID(params.FlagId);
        _languageText->SetText(params.Name);
        Language = params.Language;
    }
    void SetIconCheckIsActive(bool active) { _iconCheck->SetActive(active); }
    void OnClick() { OnLanguageClick.Raise(Language); }

    client::Language Language = Language::English;
    Event<client::Language> OnLanguageClick;

private:
    Weak<TovikUIText> _languageText;
    Weak<FlagItem> _flag;
    Weak<Object> _iconCheck;
};

// The player marks a language; only OK makes it the game's.
class LanguageWindow : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_grid, &LanguageWindow::OkClick, &LanguageWindow::CancelClick);
    }
    void Awake() override {
        for (const LanguageParams& params : Localization::GetLanguagesParams()) {
            LanguageBox* box = ContentTemplates().Make(ToText(PrefabNames::LanguageBox), *_grid).Get<LanguageBox>();
            box->SetData(params);
            box->OnLanguageClick.Add(this, &LanguageWindow::SelectLanguage);
            _languageBoxes.emplace_back(box);
        }
        BasePopupWindow::Awake();
    }
    void OnActivateWindow() override { SelectLanguage(Localization::Language()); }

private:
    void SelectLanguage(Language language) {
        _chosenLanguage = language;
        for (const auto& box : _languageBoxes) box->SetIconCheckIsActive(box->Language == language);
    }
    void OkClick() {
        Localization::SetLanguage(_chosenLanguage);
        Close(true);
    }
    void CancelClick() { Close(true); }

    Weak<Object> _grid;
    Language _chosenLanguage = Language::English;
    std::vector<Weak<LanguageBox>> _languageBoxes;
};

const Components<LanguageBox, LanguageWindow> registeredLanguageWindow;

}  // namespace
}  // namespace client
