#include "ui/cards/lists/PlayerSortOptions.h"

#include "model/Tutorial.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Template.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIDropDownList.h"

namespace client {

static const Registered<PlayerSortOptions> registeredSortOptions("PlayerSortOptions");

const PlayerSortOptions::Option PlayerSortOptions::OPTIONS[] = {
    {"position", PlayersPositionCompare}, {"age", PlayersAgeCompare}, {"top_level_upper", PlayersBest11Compare}};

void PlayerSortOptions::Describe(Description& d) { d.FIELDS(_list, _sheet, _selectedOption); }

void PlayerSortOptions::OnEnable() { _list->Interactable = IsTutorialComplete(); }

void PlayerSortOptions::Initialize(std::function<void()> updateCells) {
    constexpr float MARGINS = 16;
    float height = MARGINS;
    for (const Option& option : OPTIONS) {
        Object& row = ContentTemplates().Make("DropDownItem", GetObject());
        row.name = option.alias;
        row.Find("label")->Get<TovikUIText>()->SetAlias(option.alias);
        height += row.transform.Size().y;
        _list->Add(*row.Get<TovikUIButton>(), &option);
    }
    _sheet->SetSizeDelta({0, height});
    _list->OnItemClick.Do(this, [this, updateCells](TovikUIButton&, const std::any& option) {
        Select(*std::any_cast<const Option*>(option));
        updateCells();
    });
}

void PlayerSortOptions::SetDefaultSort() { Select(OPTIONS[0]); }

void PlayerSortOptions::Select(const Option& option) {
    _selectedOption->SetAlias(option.alias);
    _comparison = option.comparison;
    _list->SetIsOpen(false);
}

}  // namespace client
