#pragma once

#include "app/assets/ResourceNames.h"
#include "platform/scene/Component.h"

namespace client {

// What the builder's two buttons sound like, by what they do.
class BuilderButtonsSoundData : public Component {
public:
    void Describe(Description& d) override;

    ResourceNames AutoButtonSound = ResourceNames::NoSound, CancelButtonSound = ResourceNames::NoSound;
    ResourceNames SaveButtonSound = ResourceNames::NoSound, StartMatchButtonSound = ResourceNames::NoSound;
};

}  // namespace client
