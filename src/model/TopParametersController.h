#pragma once

#include <map>

namespace client {

// How often the player may still be told that a stronger lineup exists: so many times in each league after a login.
class TopParametersController {
public:
    TopParametersController();

    int GetPopupLeftCount();  // -1 when the tables name no league.
    void OnPopupShow();

private:
    int* ViewsLeft();

    std::map<int, int> _viewsTopNonOptComp;
};

}  // namespace client
