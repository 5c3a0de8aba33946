#include "ui/widgets/FlagItem.h"

#include "app/Game.h"
#include "base/Utf8.h"
#include "tables/Parameters.h"
#include "ui/hints/TextHint.h"

namespace client {

static const Registered<FlagItem> registeredFlagItem("FlagItem");

void FlagItem::Describe(Description& d) { d.Optional("_flagImg", _flagImg); }

void FlagItem::SetFlagID(int countryId) {
    _flagID = countryId;
    if (!_flagImg) _flagImg = Get<Image>();
    const tables::Country* country = Game::Parameters().CountriesParams.GetCountryById(countryId);
    _flagImg->SetSprite(country ? Sprite::Find("flags/" + LowerCase(country->region_code)) : nullptr);
    _flagImg->SetEnabled(_flagImg->GetSprite() != nullptr);
    if (auto* hint = Get<TextHintCreator>()) {
        _flagImg->SetTakesHits(country);
        if (country) hint->Data.Alias = country->alias;
    }
}

}  // namespace client
