#include "viewer/stadium/Catalogue.h"

#include "base/Content.h"
#include "base/Files.h"
#include "base/Json.h"

namespace client {

const AnimationsListCreator& FootballerCatalogue() {
    constexpr auto FILE_NAME = "made-models/footballer-clips.json";
    static const auto catalogue = FromJson<AnimationsListCreator>(ReadFile(ContentPath(FILE_NAME)), FILE_NAME);
    return catalogue;
}

}  // namespace client
