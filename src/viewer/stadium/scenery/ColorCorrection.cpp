#include "platform/space/Space.h"

namespace client {
namespace {

// Grades the stadium: its shaders read these values.
class ColorCorrection : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_saturation, _contrast, _reflectionStrength, _updateGlobalValuesInRealtime);
    }
    void Start() override { UpdateGlobalValues(); }
    void Update() override {
        if (_updateGlobalValuesInRealtime) UpdateGlobalValues();
    }

private:
    void UpdateGlobalValues() {
        MeshMaterial& globals = GetWorld().Shared<Space>().globals;
        globals.Set("_Saturation", _saturation)
            .Set("_Contrast", _contrast)
            .Set("_ReflectionStrength", _reflectionStrength);
    }

    float _saturation = 1, _contrast = 1, _reflectionStrength = 1;
    bool _updateGlobalValuesInRealtime = false;
};
const Registered<ColorCorrection> registeredColorCorrection("ColorCorrection");

}  // namespace
}  // namespace client
