#pragma once

namespace client {

void ClearReviewCache();  // The next of the early levels asks again whether the player likes the game.

}  // namespace client
