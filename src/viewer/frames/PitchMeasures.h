#pragma once

#include "engine/math/PitchMeasures.h"

namespace client {

using Pitch = engine::PitchMeasures<float>;  // The scene's numbers.

}  // namespace client
