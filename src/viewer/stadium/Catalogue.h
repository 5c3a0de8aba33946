#pragma once

#include "viewer/frames/AnimationsListCreator.h"

namespace client {

// An entry for each of the footballer's states, as the build has measured them (tools/make-catalogue). Read once.
const AnimationsListCreator& FootballerCatalogue();

}  // namespace client
