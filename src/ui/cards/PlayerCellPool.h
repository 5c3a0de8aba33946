#pragma once

#include "app/assets/GObjectPoolManager.h"
#include "ui/cards/PlayerCell.h"

namespace client {

// One card object carries all variants of PlayerCell; this switches on the one that a list asks for.
class PlayerCellPoolComponent : public Component, public IPoolObject {
public:
    PrefabNames Group() const override { return PrefabNames::PlayerCell; }
    void BeforePush() override;
    virtual PlayerCellType CellType() const { return _cellType; }
    virtual void SetCellType(PlayerCellType type);

    Weak<PlayerCell> curCell;

private:
    PlayerCellType _cellType = PlayerCellType::Undefined;
};

struct PlayerCellBuilder {
    // From the pool, and to go back there; fill its `curCell`. nullptr for Undefined.
    static PlayerCellPoolComponent* CreatePlayerCell(PlayerCellType type, Object& parent);
};

}  // namespace client
