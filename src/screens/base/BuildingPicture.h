#pragma once

#include "model/base/Complex.h"
#include "platform/space/Camera.h"
#include "platform/space/Visual.h"

namespace client {

// A building, or a part of a complex, on a piece of lawn in a window: the template BuildingPicture, at any size.
class BuildingPicture : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_camera, _model, _lawn); }

    void Show(const Building& building, int level);
    void Show(const ComplexPart& part) { ShowModel("works/" + part.UpgradeParamList().Name); }

private:
    void ShowModel(const std::string& model);
    void Frame(std::span<const vec3> points);

    Weak<Camera> _camera;
    Weak<MeshRenderer> _model, _lawn;
    std::string _shown;
};

}  // namespace client
