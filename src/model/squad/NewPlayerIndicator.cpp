/*
 * Stores the mark as the mere presence of a key in the preferences; the 1 written there is not
 * read here.
 */
#include "model/squad/NewPlayerIndicator.h"

#include "app/Game.h"
#include "model/squad/Player.h"
#include "platform/storage/Preferences.h"

namespace client {

namespace {
// Id 7 gives "new_player_7" and the two names. The English ones keep the key the same in whatever
// language the game runs.
std::string FormKey(const Player& player) {
    return "new_player_" + std::to_string(player.PlayerId()) + player.FirstNameEng() + player.LastNameEng();
}
}  // namespace

bool NewPlayerIndicatorController::GetNewPlayerIndicatorState(const Player& player) {
    return Game::Preferences().Has(FormKey(player));
}

void NewPlayerIndicatorController::MarkAsNew(const Player& player) { Game::Preferences().SetInt(FormKey(player), 1); }

void NewPlayerIndicatorController::MarkAsSeen(const Player& player) { Game::Preferences().Remove(FormKey(player)); }

}  // namespace client
