#include "app/Game.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/squad/PlayerTeam.h"
#include "ui/cards/PlayerCell.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/Popups.h"

namespace client {
namespace {

// Asks before a sale, and says what it brings. Argument: the PlayerPtr.
class SellPlayerPopup : public PopupDialogWindow {
public:
    void Describe(Description& d) override {
        PopupDialogWindow::Describe(d);
        d.FIELDS(_card, _resourceIcon, _resourceText, _warning);
    }

    using PopupDialogWindow::Open;
    void Open(const WindowArgs& args) override {
        PopupDialogWindow::Open(args);
        _player = args.Get<PlayerPtr>(0);
        const PlayerTeam& team = Game::State().Team();
        const auto [type, amount] = PlayerUtils::SellPrice(*_player);
        UiText().Format(Literal(_player->FullName()));
        _card->Setup(*_player, team.GetTshirt(_player.get()), team.TeamList());
        _resourceIcon->SetSprite(GetResourceIconBig(type));
        _resourceText->SetText(ToStringNumber(amount));
        _warning->SetActive(ContainInBest11(_player->PlayerId(), team.TeamList()));
    }

    void RightButtonClick() override {
        if (Game::State().Team().SellPlayer(*_player)) PlaySound(ResourceNames::CollectXpProSound, &GetObject());
        PopupDialogWindow::RightButtonClick();
    }

private:
    Weak<PlayerCellShort> _card;
    Weak<platform::Image> _resourceIcon;
    Weak<TovikUIText> _resourceText;
    Weak<Object> _warning;
    PlayerPtr _player;
};

const Registered<SellPlayerPopup> registeredSellPopup("SellPlayerPopup");

}  // namespace
}  // namespace client
