#include "screens/team/CountrySelectionOptions.h"

#include "app/Game.h"
#include "app/text/Localization.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/assets/Assets.h"
#include "platform/system/Device.h"
#include "tables/Parameters.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/FlagItem.h"

#include <map>

namespace client {

// One line of the list, or what the closed list shows.
class CountrySelectionOption : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(Separator, Background, Image, Text, Button); }
    void Show(int countryId) {
        const tables::Country* country = Game::Parameters().CountriesParams.GetCountryById(countryId);
        Text->SetAlias(country ? country->alias : "choose_country");
        Image->SetFlagID(countryId);
    }

    Weak<Object> Separator;
    Weak<Graphic> Background;
    Weak<FlagItem> Image;
    Weak<TovikUIText> Text;
    Weak<TovikUIButton> Button;
};

namespace {
const Components<CountrySelectionOption, CountrySelectionOptions> registeredCountrySelectionOptions;

int DefaultCountry() {
    const tables::CountriesParams& table = Game::Parameters().CountriesParams;
    const int devices = table.GetCountryIdByRegionCode(ThisDevice().region, true);
    // Once the player has chosen a country, a new name alone must not move his club.
    const bool isFounded = Game::Inited() && Game::State().Team().PlayersCount() > 0;
    if (devices >= 0 && !isFounded) return devices;
    const int clubs = Game::Inited() ? Game::ClubInfo().country_id() : -1;
    return table.GetCountryById(clubs) ? clubs : -1;
}
}  // namespace

void CountrySelectionOptions::Describe(Description& d) { d.FIELDS(_list, _element, _clickSound); }

void CountrySelectionOptions::Initialize() {
    std::multimap<std::string, int> byName;
    for (const tables::Country& country : Game::Parameters().CountriesParams.Countries)
        if (country.UserCanSelect) byName.emplace(Localization::Get(country.alias).String, country.id);

    CountryId = DefaultCountry();
    for (const auto& [name, id] : byName) {
        CountrySelectionOption& entry = MakeEntry();
        entry.Show(id);
        _list->Add(*entry.Button, id);
        if (id == CountryId) _list->FocusOnItem(entry.Button.Get());
    }
    _list->OnItemClick.Add(this, &CountrySelectionOptions::DropDownOnItemClick);

    _selected = &MakeEntry();
    _selected->Background->SetEnabled(false);
    _selected->Separator->SetActive(false);
    _list->SetDefault(*_selected->Button);
}

CountrySelectionOption& CountrySelectionOptions::MakeEntry() {
    return *Weak(ContentTemplates().Make(_element, GetObject()).Get<CountrySelectionOption>());
}

void CountrySelectionOptions::UpdateSelected() {
    _list->SetIsOpen(false);
    _selected->Show(CountryId);
}

void CountrySelectionOptions::DropDownOnItemClick(TovikUIButton&, const std::any& countryId) {
    CountryId = std::any_cast<int>(countryId);
    UpdateSelected();
    PlaySound(_clickSound, &GetObject());
}

}  // namespace client
