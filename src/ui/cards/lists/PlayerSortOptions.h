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
    static constexpr const char *POSITION_ALIAS = "position", *AGE_ALIAS = "age", *TOP_ALIAS = "top_level_upper";

    void Describe(Description& d) override;
    void OnEnable() override;

    void Initialize(std::function<void()> updateCells) { _updateCells = std::move(updateCells); }
    void SetDefaultSort() { Select(POSITION_ALIAS); }
    void Select(const std::string& alias);
    PlayerOrder Comparison() const;

private:
    void OnOptionClick(const std::string& alias);

    Weak<TovikUIDropDownList> _list;
    Weak<TovikUIText> _selectedOption;
    std::function<void()> _updateCells;
};

}  // namespace client
