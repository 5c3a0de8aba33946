#include "ui/figures/PlayerRenderer.h"

#include "app/assets/Styles.h"
#include "base/Log.h"
#include "base/Text.h"
#include "model/GameRules.h"
#include "platform/assets/Assets.h"
#include "ui/figures/FootballerBody.h"

#include <team.pb.h>

namespace client {

namespace {
const Registered<PlayerRenderer> registeredPlayerRenderer("PlayerRenderer");

constexpr const char* LEVEL_NAMES[] = {"portrait", "near", "far"};
constexpr float PORTRAIT_FROM = 280, NEAR_FROM = 70;  // Pixels for a metre.
constexpr size_t FIRST_JAW_SHAPE = PlayerRenderer::BLEND_SHAPES_TOTAL,
                 BEARD_SHAPE = FIRST_JAW_SHAPE + tables::Looks::JAWS;

// In the order of tables::HairStyle: the mesh, and how dense the hair is that is painted on top and at the sides.
constexpr struct {
    const char* mesh;
    float top, sides;
} HAIR_CUTS[] = {{"", .93f, .7f},      {"quiff", 1, .65f}, {"crop", 1, .7f},        {"high-top", 1, .55f},
                 {"dreadlocks", 1, 1}, {"curtains", 1, 1}, {"bun", 1, .9f},         {"spikes", 1, .75f},
                 {"", .04f, .14f},     {"afro", 1, 1},     {"cornrows", .85f, .8f}, {"side-part", 1, .9f}};
constexpr float BEARD_DENSITIES[] = {0, .22f, .5f, .86f, .9f, .98f};

// Light is added up in linear colours.
vec3 Linear(const Color& color) { return vec3(color.r * color.r, color.g * color.g, color.b * color.b); }
vec3 Linear(uint32_t rgb) { return Linear(Color{(rgb >> 16) / 255.f, (rgb >> 8 & 255) / 255.f, (rgb & 255) / 255.f}); }
float Lightness(const Color& color) { return .3f * color.r + .59f * color.g + .11f * color.b; }
}  // namespace

PlayerRenderer& PlayerRenderer::CreateIn(Object& holder) {
    return *ContentTemplates().Make("InterfacePlayer", holder).Find("model")->Get<PlayerRenderer>();
}

PlayerRenderer::PlayerRenderer() {
    const Skeleton& skeleton = FootballerBody::Get().skeleton;
    _skin.SetRestPose(skeleton.rest);
    SetPose(Stance().Solve(skeleton));
    for (size_t i = 0; i < _materials.size(); ++i)
        _materials[i] = MeshMaterial("Footballer").Define("MATERIAL", static_cast<int>(i));
    SetLooks(
        {.skin = 3, .eyes = 1, .hair = tables::HairStyle::Quiff, .hairColor = 1, .beard = tables::BeardStyle::Shadow});
    SetCustomShoesColor({});
}

template <class Value>
void PlayerRenderer::Paint(std::string_view name, const Value& value) {
    for (MeshMaterial& material : _materials) material.Set(name, value);
}

void PlayerRenderer::UpdateTshirt(const vamra::Tshirt& tshirt) { UpdateTshirt(tshirt, *Styles::All().Colors("Shirt")); }

void PlayerRenderer::UpdateTshirt(const vamra::Tshirt& tshirt, const ColorStyle& style) {
    SetTshirtTexture(tshirt.type());
    SetTshirtPrimaryColor(style.GetColorByIndex(tshirt.primary_color()));
    SetTshirtSecondaryColor(style.GetColorByIndex(tshirt.secondary_color()));
    SetTshirtTernaryColor(style.GetColorByIndex(tshirt.ternary_color()));
}

void PlayerRenderer::SetTshirtTexture(int type) {
    const std::string name = Format("mask_{0:00}", type);
    if (const auto mask = FindTexture("figures/masks/" + name, Texture::Edge::CLAMP, 2))
        _materials[0].Set("_Masks", mask).Set("digits", FindTexture("figures/digits", Texture::Edge::CLAMP, 2));
    else
        Log(LogLevel::Error, "Failed to load [" + name + "]");
}

void PlayerRenderer::SetTshirtColor(size_t layer, const Color& color) {
    _kitColors[layer] = color;
    Paint("_Color_" + std::to_string(layer + 1), Linear(color));
    const Color &shirt = _kitColors[0], &trim = _kitColors[1], dark{.1f, .11f, .14f};
    Paint("shorts", Linear(trim == shirt ? dark : trim));
    const bool standsOut = std::abs(Lightness(trim) - Lightness(shirt)) > .35f;
    Paint("numberColor", Linear(standsOut ? trim : Lightness(shirt) > .55f ? dark : Color()));
}

void PlayerRenderer::UpdateAppearance(const vamra::Kicker& kicker) {
    UpdateRace(kicker);
    UpdateAppearanceInMatch(kicker);
}

void PlayerRenderer::UpdateAppearanceInMatch(const vamra::Kicker& kicker) {
    UpdateSkin(kicker);
    UpdateHair(kicker);
    SetCustomShoesColor(kicker);
    SetWear(kicker.number(), kicker.position() == vamra::GK ? Arms::SLEEVES_AND_GLOVES : Arms::BARE);
}

void PlayerRenderer::UpdateRace(const vamra::Kicker& kicker) {
    const int index = kicker.race() - 1;
    if (index < 0) return Log(LogLevel::Error, Format("Undefined blend shape index [{0}]", index));
    for (int shape = 0; shape < BLEND_SHAPES_TOTAL; ++shape)
        _skin.SetShapeWeight(static_cast<size_t>(shape), shape == index);
}

void PlayerRenderer::SetCustomShoesColor(const vamra::Kicker& kicker) {
    Paint("_Color_shoes", Linear(GameColorPalette::GetColor(GetBootsColorByRarity(kicker.rarity())).value_or(Color())));
}

void PlayerRenderer::UpdateSkin(const vamra::Kicker& kicker) { SetSkin(tables::LooksOf(kicker)); }
void PlayerRenderer::UpdateHair(const vamra::Kicker& kicker) { SetHair(tables::LooksOf(kicker)); }

void PlayerRenderer::SetLooks(const tables::Looks& looks) {
    SetSkin(looks);
    SetHair(looks);
}

// The lights make up for what is taken from the colours here and below: the portraits' are those of a lit face.
void PlayerRenderer::SetSkin(const tables::Looks& looks) {
    constexpr float EYE_HEIGHTS[] = {.0056f, .0061f, .0052f, .0058f, .0063f, .0043f};
    const bool hasLightEyes = looks.eyes == 0 || (looks.hairColor >= 3 && looks.eyes < 3);
    Paint("skin", Linear(looks.SkinRgb()) * .86f);
    _materials[1].Set("traits", vec4(EYE_HEIGHTS[looks.eyes], .04f * static_cast<float>(looks.nose % 4),
                                     .003f + .0005f * static_cast<float>(looks.lips), hasLightEyes));
    for (int jaw = 0; jaw < tables::Looks::JAWS; ++jaw)
        _skin.SetShapeWeight(FIRST_JAW_SHAPE + static_cast<size_t>(jaw), jaw == looks.jaw);
}

void PlayerRenderer::SetHair(const tables::Looks& looks) {
    const auto& cut = HAIR_CUTS[static_cast<size_t>(looks.hair)];
    if (std::exchange(_hairName, cut.mesh) != cut.mesh) _hairs = {};
    Paint("hair", Linear(looks.HairRgb()) * .85f);
    _materials[1]
        .Set("beard", Linear(looks.BeardRgb()) * .8f)
        .Set("cut", vec4(cut.top, cut.sides, BEARD_DENSITIES[static_cast<size_t>(looks.beard)],
                         looks.beard == tables::BeardStyle::Goatee));
    _skin.SetShapeWeight(BEARD_SHAPE, looks.beard == tables::BeardStyle::Full);
}

void PlayerRenderer::SetWear(int number, Arms arms) {
    Paint("wear", vec3(std::clamp(number, 0, 99), arms != Arms::BARE, arms == Arms::SLEEVES_AND_GLOVES));
}

void PlayerRenderer::SetPose(const Pose& pose) { _pose = pose; }

void PlayerRenderer::SetFace(float openMouth, float closedEyes) {
    _materials[1].Set("face", vec2(openMouth, closedEyes));
}

void PlayerRenderer::Submit(DrawQueue& queue, const mat4& toWorld) {
    constexpr float REACH = 1.4f;  // From his hips.
    const vec3 hips(toWorld * vec4(_pose[PELVIS].position, 1));
    if (!queue.GetView().Sees(hips, REACH)) return;
    const float pixels = queue.GetView().PixelsPerMetre(hips);
    const size_t level = pixels >= PORTRAIT_FROM ? 0 : pixels >= NEAR_FROM ? 1 : 2;
    if (!_bodies[level]) _bodies[level] = Mesh::Find(Format("footballer/body-{0}", LEVEL_NAMES[level]));
    if (!_hairs[level] && !_hairName.empty())
        _hairs[level] = Mesh::Find(Format("footballer/{0}-{1}", _hairName, LEVEL_NAMES[level]));
    _skin.SetPose(_pose);
    queue.Add(_skin.Bent(_bodies[level]), _materials, toWorld);
    queue.Add(_skin.Bent(_hairs[level]), _materials, toWorld);
}

}  // namespace client
