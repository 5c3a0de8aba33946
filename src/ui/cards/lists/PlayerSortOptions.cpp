#include "ui/cards/lists/PlayerSortOptions.h"

#include "model/Tutorial.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIDropDownList.h"

namespace client {

static const Registered<PlayerSortOptions> registeredSortOptions("PlayerSortOptions");

void PlayerSortOptions::Describe(Description& d) {
    d.FIELDS(_list, _selectedOption, &PlayerSortOptions::OnOptionClick);
}

void PlayerSortOptions::OnEnable() { _list->Interactable = IsTutorialComplete(); }

void PlayerSortOptions::Select(const std::string& alias) {
    _selectedOption->SetAlias(alias);
    _list->SetIsOpen(false);
}

PlayerOrder PlayerSortOptions::Comparison() const {
    const std::string& alias = _selectedOption->Alias();
    return alias == AGE_ALIAS ? PlayersAgeCompare : alias == TOP_ALIAS ? PlayersBest11Compare : PlayersPositionCompare;
}

void PlayerSortOptions::OnOptionClick(const std::string& alias) {
    Select(alias);
    if (_updateCells) _updateCells();
}

}  // namespace client
