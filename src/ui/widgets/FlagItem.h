#pragma once

#include "platform/ui/Image.h"

namespace client {

// A country's flag. With a TextHintCreator beside it, a tap tells the country's name.
class FlagItem : public Component {
public:
    void Describe(Description& d) override;

    int FlagID() const { return _flagID; }
    void SetFlagID(int countryId);

private:
    Weak<Image> _flagImg;  // Its own object's, unless another is named.
    int _flagID = 0;
};

}  // namespace client
