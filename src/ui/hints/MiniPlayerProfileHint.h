#pragma once

#include "model/TeamBuilderLink.h"
#include "ui/hints/HintsController.h"

namespace client {

class PlayerCell;

// A footballer's profile beside his card, with the marks that the card shows. Meanwhile the card's animation rests,
// and afterwards it glows as before.
struct MiniProfileHintData : HintDataOf<PrefabNames::MiniPlayerProfileHint> {
    Weak<client::PlayerCell> PlayerCell;
    client::BuilderType BuilderType = client::BuilderType::Team;  // Before a match and at half time: with his stamina.
};
// Beside a PlayerCell, for a card that shows this at every click.
class MiniProfileHintCreator : public HintCreatorOf<MiniProfileHintData> {
public:
    void OnPointerClick(PointerEventData&) override;
};

}  // namespace client
