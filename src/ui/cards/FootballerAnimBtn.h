#pragma once

namespace client {

// The one button of a new footballer's presentation that is part of a series. None: who he is was known before, as with
// a purchase; the presentation is short and ends by itself.
enum class FootballerAnimBtn { ContinueButton, OkButton, None };

}  // namespace client
