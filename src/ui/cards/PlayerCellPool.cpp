#include "ui/cards/PlayerCellPool.h"

#include "app/Game.h"

namespace client {

static const Registered<PlayerCellPoolComponent> registeredCellPool("PlayerCellPoolComponent");

void PlayerCellPoolComponent::SetCellType(PlayerCellType type) {
    _cellType = type;
    for (const auto& component : GetObject().Components())
        if (auto* cell = dynamic_cast<PlayerCell*>(component.get()); cell && cell->CellType() == type) {
            cell->SetEnabled(true);
            curCell = cell;
            return;
        }
}

void PlayerCellPoolComponent::BeforePush() {
    _cellType = PlayerCellType::Undefined;
    if (!curCell) return;
    curCell->ClearPlayer();
    curCell->SetEnabled(false);
}

PlayerCellPoolComponent* PlayerCellBuilder::CreatePlayerCell(PlayerCellType type, Object& parent) {
    if (type == PlayerCellType::Undefined) return nullptr;
    const bool forBuilder = type == PlayerCellType::TeamBuilder;
    auto* card = Game::GOPool->PopOrCreate<PlayerCellPoolComponent>(
        forBuilder ? PrefabNames::BuilderPlayerCell : PrefabNames::PlayerCell, parent);
    if (!card) return nullptr;
    if (forBuilder)
        card->curCell = card->Get<PlayerCell>();
    else
        card->SetCellType(type);
    return card;
}

}  // namespace client
