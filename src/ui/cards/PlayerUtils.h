#pragma once

#include "model/ShopProblems.h"
#include "model/squad/TransferManager.h"

#include <functional>

namespace client {

class TovikUIText;

// What happens when the player acts on a footballer: a check, and then the request or the window that says why not.
// True: the request went out. The answer is for the team and the windows to hear.
class PlayerUtils {
public:
    static bool TryBuyPlayer(const std::shared_ptr<TransferSlot>& player);
    static bool TrySellPlayer(const PlayerPtr& player);  // True: he is asked to confirm.
    static bool TryTrainPlayer(const PlayerPtr& player);
    static bool TryStartMasterClassPlayer(const PlayerPtr& player, vamra::MasterClassType mcType);
    // `callback` hears whether boosters were spent.
    static void TryFinishTraining(const PlayerPtr& player, std::function<void(bool)> callback);
    static void TryFinishMasterClass(const PlayerPtr& player, std::function<void(bool)> callback);
    // Without the window, boosters pay for missing medical kits unasked.
    static bool TryHealPlayer(const PlayerPtr& player, bool showHealWindow = true);
    static void ShowInjuryPopup(const PlayerPtr& player);
    static bool TryGetContractedPlayer(vamra::ResourceType contractType);
    // False, with a message, while a match of a division is being prepared: nobody may grow then.
    static bool CompleteTrainingCheck(const Player& player);

    // What selling him brings: contracts of his rarity, or else pro points.
    struct Proceeds {
        vamra::ResourceType type;
        int64_t amount;
    };
    static Proceeds SellPrice(const Player& player);

    // On a button that ends a wait: `key` with the icon and the amount. The tutorial asks for nothing.
    static void ShowSkipPrice(TovikUIText& label, const char* key, vamra::ResourceType type, int64_t price);
    static void ShowContractsTooltip(int rarity);  // Where contracts of this rarity come from.
    static void ShowArrival(int playerId);
    static void GoToBuilding(int id);  // Closes all windows.

private:
    static void ShowSellDialog(const PlayerPtr& player);
    static void ShowTrainProblemDialog(const PlayerPtr& player, ShopProblems problems);
};

}  // namespace client
