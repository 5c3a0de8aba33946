#pragma once

#include "app/assets/ResourceNames.h"
#include "ui/widgets/TovikUIDropDownList.h"

namespace client {

class CountrySelectionOption;

// The drop-down of the countries that a club may play for. It proposes the club's country, to a new club the
// device's, and keeps the choice for as long as its window exists.
class CountrySelectionOptions : public Component {
public:
    void Describe(Description& d) override;

    void Initialize();      // Once. The order is that of the names in the language of this moment.
    void UpdateSelected();  // At each opening of its window.

    int CountryId = -1;  // Negative: none is chosen.

private:
    CountrySelectionOption& MakeEntry();
    void DropDownOnItemClick(TovikUIButton& button, const std::any& countryId);

    Weak<TovikUIDropDownList> _list;
    std::string _element;  // The template of an entry.
    ResourceNames _clickSound = ResourceNames::NoSound;
    Weak<CountrySelectionOption> _selected;
};

}  // namespace client
