#include "ui/cards/PlayerCellPool.h"

#include "app/Game.h"

namespace client {

namespace {
// Lights a card under the pointer. A Selectable would take the presses away from the badges on it.
class CardHover : public Component, public PointerEnterHandler, public PointerExitHandler {
public:
    void Describe(Description& d) override { d.FIELDS(_light); }
    void OnEnable() override { _light->SetActive(false); }
    void OnPointerEnter(PointerEventData&) override { _light->SetActive(true); }
    void OnPointerExit(PointerEventData&) override { _light->SetActive(false); }

private:
    Weak<Object> _light;
};

const Components<CardHover, PlayerCellPoolComponent> registeredCellPool;
}  // namespace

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
