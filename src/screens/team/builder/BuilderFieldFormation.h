#pragma once

#include "screens/team/builder/DropCells.h"

namespace client {

// The pitch of the formation tab: a cell for each position, and the frames that show where a footballer belongs.
class BuilderFieldFormation : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;

    const std::vector<Weak<AvatarDropCellField>>& Cells() const { return _cells; }
    AvatarDropCellField* GetCell(engine::Positions position) const;  // nullptr for none.
    void RemoveAvatar(int playerId);
    void ClearAllCells();

    void ShowIndicatorsByPlayerPosition(const Player& player);
    void HideAllIndicators();

private:
    Weak<FieldIndicatorObject> _indicator, _indicatorMainPosition, _indicatorCombinePosition;
    std::vector<Weak<AvatarDropCellField>> _cells;
};

}  // namespace client
