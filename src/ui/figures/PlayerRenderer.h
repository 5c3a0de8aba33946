#pragma once

#include "platform/animation/figure/Skeleton.h"
#include "platform/space/Skin.h"
#include "protocol/Fwd.h"
#include "tables/Looks.h"

namespace client {

struct ColorStyle;

// The footballer's figure for windows and match: it dresses him, and draws him as finely as his size on the
// screen needs. He looks along his object's z. Whoever animates him gives him his poses.
class PlayerRenderer : public Visual {
public:
    static constexpr int BLEND_SHAPES_TOTAL = 4;

    // Fills the holder's rectangle in a window with a footballer at ease, whom a drag turns.
    static PlayerRenderer& CreateIn(Object& holder);

    PlayerRenderer();

    void UpdateTshirt(const vamra::Tshirt& tshirt, const ColorStyle& style);
    void UpdateTshirt(const vamra::Tshirt& tshirt);  // In the colours of the list "Shirt".
    void SetTshirtTexture(int type);
    void SetTshirtPrimaryColor(const Color& color) { SetTshirtColor(0, color); }
    void SetTshirtSecondaryColor(const Color& color) { SetTshirtColor(1, color); }
    void SetTshirtTernaryColor(const Color& color) { SetTshirtColor(2, color); }

    void UpdateAppearance(const vamra::Kicker& kicker);
    void UpdateAppearanceInMatch(const vamra::Kicker& kicker);  // His build stays as it is.
    void UpdateRace(const vamra::Kicker& kicker);
    void UpdateSkin(const vamra::Kicker& kicker);  // With his face.
    void UpdateHair(const vamra::Kicker& kicker);  // With his beard.
    void SetCustomShoesColor(const vamra::Kicker& kicker);
    void SetLooks(const tables::Looks& looks);  // Both, for one who has no record.
    enum class Arms { BARE, SLEEVES, SLEEVES_AND_GLOVES };
    void SetWear(int number, Arms arms);  // 0: no number.

    void SetPose(const Pose& pose);
    void SetFace(float openMouth, float closedEyes);
    const Pose& GetPose() const { return _pose; }
    float BodyShapeWeight(int index) const { return _skin.ShapeWeight(static_cast<size_t>(index)); }

    void Submit(DrawQueue& queue, const mat4& toWorld) override;

private:
    static constexpr size_t LEVELS = 3;  // Portrait, near, far.

    void SetTshirtColor(size_t layer, const Color& color);
    void SetSkin(const tables::Looks& looks);
    void SetHair(const tables::Looks& looks);
    template <class Value>
    void Paint(std::string_view name, const Value& value);

    Skin _skin;
    Pose _pose;
    std::array<MeshMaterial, 3> _materials;  // Shirt, head, the rest.
    std::array<MeshRef, LEVELS> _bodies, _hairs;
    std::string _hairName;  // Empty: it is only painted on.
    std::array<Color, 3> _kitColors;
};

}  // namespace client
