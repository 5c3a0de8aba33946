/*
 * Copies the leagues' popup allowances from the tables and counts them down in memory, so a new
 * controller starts with full counts.
 */
#include "model/TopParametersController.h"

#include "app/Game.h"
#include "model/GameRules.h"
#include "tables/Parameters.h"

namespace client {

TopParametersController::TopParametersController() {
    for (const auto& row : Game::Parameters().GlobalParams.ViewsTopNonOptComp)
        _viewsTopNonOptComp[row.League] = row.Views;
}

int TopParametersController::GetPopupLeftCount() { return ViewsLeft() ? *ViewsLeft() : -1; }

void TopParametersController::OnPopupShow() {
    if (ViewsLeft()) --*ViewsLeft();
}

// Leagues without a row share that of the highest one.
int* TopParametersController::ViewsLeft() {
    if (_viewsTopNonOptComp.empty()) return nullptr;
    const auto own = _viewsTopNonOptComp.find(CurrentLeague());
    // The pointer leads into the map, so leagues without a row use up the highest league's own
    // counter.
    return own == _viewsTopNonOptComp.end() ? &_viewsTopNonOptComp.rbegin()->second : &own->second;
}

}  // namespace client
