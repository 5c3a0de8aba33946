#pragma once

#include "model/Formats.h"
#include "model/shop/ShopTabType.h"
#include "model/squad/Player.h"
#include "ui/windows/Popups.h"

#include <functional>

namespace tables {
struct ShopPack;
}

// What several screens do alike: a check of the game's state, perhaps a request, and the window that says why not.
// None of them spends anything by itself; the server's answer does.
namespace client {

// What these flows need of two windows besides opening them.
class IShopWindow {
public:
    virtual ~IShopWindow() = default;
    virtual void SelectTab(ShopTabType tab) = 0;
    virtual void SelectResourceGroup(vamra::ResourceType type) = 0;
};
class ISkipPopup {
public:
    virtual ~ISkipPopup() = default;
    virtual TovikUIText& TimerLbl() const = 0;
};

bool CheckBuyShopPack(const tables::ShopPack& pack);  // Shows why not. During the tutorial everything may be bought.
bool TryBuyShopPack(const tables::ShopPack& pack);
bool IsTeamFull();
void ShowPlayersLimitTooltip();

// `callback` hears whether to spend them. Nobody is asked during the tutorial.
enum class Confirmation { Ask, Skip };
void TryToSpendBoostersWithConfirmation(int64_t boosters, Confirmation confirmation,
                                        std::function<void(bool)> callback);

// The window's argument is the value itself.
void ShowShopWindow(ShopTabType tab);
void ShowShopWindow(vamra::ResourceType type);

Weak<PopupInfoWindow> ShowCLUnavailableWindow(std::function<void()> onClose = {});

// Asks the server; the window gets the shared vamra::ManagerProfileInfo and `inMatch`, unless a time of a match begins
// meanwhile. Without an id it is the player's own.
void ShowManagerProfile(bool inMatch);
void ShowManagerProfile(int64_t id, bool inMatch);

// In the squad's own builder an injury leads to the popup that heals it, which gets the footballer.
void ShowCanBeOnFieldProblem(CanBeOnFieldProblem problem, const PlayerPtr& player);

// Keys of its texts. The caller fills the timer line and listens to the right button.
struct SkipPopupTexts {
    std::string header, text, leftButton, rightButton, timer;
};
Weak<PopupDialogWindow> ShowBuildingSkipPopup(const SkipPopupTexts& texts);

}  // namespace client
