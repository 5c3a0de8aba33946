#pragma once

#include "platform/animation/figure/FigureAnimator.h"
#include "platform/space/Skin.h"
#include "platform/space/Visual.h"

namespace client {

// The club's assistant in three dimensions: content/figures/guide.figure. She breathes, blinks and gestures.
class GuideFigure : public Visual {
public:
    GuideFigure();
    void Update() override;
    void Submit(DrawQueue& queue, const mat4& toWorld) override;

    void Perform(int girlAnimationState);  // Once.

private:
    FigureAnimator _animator;
    Skin _skin;
    std::array<MeshMaterial, 3> _materials;  // Jacket, head, the rest.
    MeshRef _body, _hair;
};

}  // namespace client
