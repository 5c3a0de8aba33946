#pragma once

#include "base/Event.h"

namespace client {

// With each profile that is loaded: whether its player may use the developer console.
inline Event<bool> OnCheatsAllowed;

}  // namespace client
