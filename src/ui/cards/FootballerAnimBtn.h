#pragma once

namespace client {

// The one button of a new footballer's presentation that is part of a series.
enum class FootballerAnimBtn { ContinueButton, OkButton };

}  // namespace client
