#pragma once

#include "ui/hints/HintsController.h"
#include "ui/text/TextValue.h"

#include <enum.pb.h>

namespace client {

struct TextHintData : HintDataOf<PrefabNames::TextHint> {
    void Describe(Description& d) override;

    std::string Alias;
    std::vector<TextValue> Replacement;
    std::string Text;  // If there is one, in place of both.
};

class TextHintCreator : public HintCreatorOf<TextHintData> {};

// Says what a resource is for.
class ResourceHintCreator : public TextHintCreator {
public:
    void Describe(Description& d) override;
    void OnPointerClick(PointerEventData& data) override;

    vamra::ResourceType ResourceType() const { return _resourceType; }
    void SetResourceType(vamra::ResourceType type) { _resourceType = type; }

private:
    vamra::ResourceType _resourceType = vamra::UNDEFINED_RESOURCE_TYPE;
};

}  // namespace client
