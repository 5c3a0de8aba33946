#pragma once

#include "model/squad/PlayerList.h"
#include "platform/scene/Component.h"

#include <functional>

namespace client {

class TovikUIDropDownList;
class TovikUIText;

// The drop-down that chooses the order of a list of footballers; the list sorts itself by it.
class PlayerSortOptions : public Component {
public:
    void Describe(Description& d) override;
    void OnEnable() override;

    void Initialize(std::function<void()> updateCells);  // Once; it hears of each choice.
    void SetDefaultSort();
    PlayerOrder Comparison() const { return _comparison; }

private:
    struct Option {
        const char* alias;
        PlayerOrder comparison;
    };
    static const Option OPTIONS[];
    void Select(const Option& option);

    Weak<TovikUIDropDownList> _list;
    Weak<RectTransform> _sheet;
    Weak<TovikUIText> _selectedOption;
    PlayerOrder _comparison = PlayersPositionCompare;
};

}  // namespace client
