#include "ui/rewards/RewardLight.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/Styles.h"
#include "base/Random.h"
#include "model/ResourceTexts.h"
#include "platform/scene/World.h"
#include "platform/time/Changes.h"
#include "platform/ui/Canvas.h"
#include "tables/Names.h"

#include <numbers>

namespace client {
namespace {
const Components<LightRays, Sparks, RewardLight> registeredLight;

constexpr float WHOLE_TURN = 2 * std::numbers::pi_v<float>;
constexpr float AIR_DRAG = 2.2f;  // Of the speed, in a second.
constexpr const char* CONFETTI_COLORS[] = {"gold", "accent", "infoLight", "dangerLight", "text", "ProPoints"};

vec2 Towards(float angle) { return {std::cos(angle), std::sin(angle)}; }
UiVertex Plain(vec2 place, const Color& color) { return {place, vec2(0), Packed(color)}; }

// As on the page of another tab: moving there would have the screen drawn anew for nothing.
bool IsBesideScreen(const Graphic& graphic) {
    const auto corners = graphic.Transform().WorldCorners();
    return corners[2].x < 0 || corners[0].x > graphic.GetWorld().Shared<Canvases>().ScreenSize().x;
}
}  // namespace

Color NamedColor(std::string_view name) { return GameColorPalette::GetColor(name).value_or(Color()); }
Color ResourceColor(vamra::ResourceType type) { return NamedColor(tables::NameOf(type)); }

Color PackColor(std::string_view style) {
    const ImageStyleHolder* holder = Styles::All().Colors("PackTitle")->FindByName(style);
    return holder ? holder->color : NamedColor("soft");
}

SpriteRef ResourcePicture(vamra::ResourceType type) {
    const SpriteRef heap =
        Game::AssetsManager().GetSprite(ResourceNames::ResourcesFolder, tables::NameOf(type) + "_resource_big.png",
                                        AssetsManager::IfMissing::SAY_NOTHING);
    return heap ? heap : GetResourceIconBig(type);
}

void LightRays::Describe(Description& d) {
    Graphic::Describe(d);
    d("count", _count)("turn", _turn);
}

void LightRays::Update() {
    if (_turn == 0 || IsBesideScreen(*this)) return;
    _angle = std::fmod(_angle + glm::radians(_turn) * GetWorld().clock.RealDelta(), WHOLE_TURN);
    SetDirty();
}

// Each beam is bright along its middle and fades to both sides, so that its edges need no smoothing.
void LightRays::Draw(UiMesh& mesh) {
    const Rect place = Transform().LocalRect();
    const Color bright = GetColor(), dark = bright.WithAlpha(0);
    const float step = WHOLE_TURN / static_cast<float>(_count);
    mesh.Use(nullptr);
    for (int i = 0; i < _count; ++i) {
        const float angle = _angle + step * static_cast<float>(i), half = step * (i % 2 ? .3f : .46f);
        const vec2 reach = place.Size() * (i % 2 ? .4f : .5f);
        const auto at = [&](float way, float part) { return place.Center() + Towards(way) * reach * part; };
        for (const float side : {-half, half}) {
            mesh.AddQuad({Plain(place.Center(), dark), Plain(at(angle + side, .4f), dark),
                          Plain(at(angle, .4f), bright), Plain(place.Center(), dark)});
            mesh.AddQuad({Plain(at(angle, .4f), bright), Plain(at(angle + side, .4f), dark),
                          Plain(at(angle + side, 1), dark), Plain(at(angle, 1), dark)});
        }
    }
}

void Sparks::Describe(Description& d) {
    Graphic::Describe(d);
    d("rate", _rate)("burst", _burst)("speed", _speed)("lifeTime", _lifeTime)("gravity", _gravity);
    d("grain", _grain)("confetti", _confetti);
}

vec2 Sparks::AnyPlace() const {
    const Rect area = Transform().LocalRect();
    return {RandomNumber(area.min.x, area.max.x), RandomNumber(area.min.y, area.max.y)};
}

void Sparks::Burst() {
    for (int i = 0; i < _burst; ++i) Emit(AnyPlace());
}

void Sparks::Emit(vec2 from) {
    const Color color = _confetti ? NamedColor(CONFETTI_COLORS[RandomInteger(0, std::size(CONFETTI_COLORS))])
                                  : Mix(GetColor(), Color(), RandomNumber(0, .8f));
    _sparks.push_back({from, Towards(RandomNumber(0, WHOLE_TURN)) * _speed * RandomNumber(.25f, 1), 0,
                       _lifeTime * RandomNumber(.6f, 1), _grain * RandomNumber(.5f, 1), RandomNumber(-9, 9), color});
}

void Sparks::Update() {
    if (IsBesideScreen(*this)) return;
    const float seconds = std::min(GetWorld().clock.RealDelta(), .1f);
    for (_due += _rate * seconds; _due >= 1; --_due) Emit(AnyPlace());
    if (_sparks.empty()) return;
    for (Spark& spark : _sparks) {
        spark.velocity += (vec2(0, _gravity) - spark.velocity * AIR_DRAG) * seconds;
        spark.place += spark.velocity * seconds;
        spark.age += seconds;
    }
    std::erase_if(_sparks, [](const Spark& spark) { return spark.age >= spark.life; });
    SetDirty();
}

void Sparks::OnDisable() {
    _sparks.clear();
    SetDirty();
    Graphic::OnDisable();
}

void Sparks::Draw(UiMesh& mesh) {
    mesh.Use(nullptr);
    for (const Spark& spark : _sparks) _confetti ? DrawScrap(mesh, spark) : DrawTwinkle(mesh, spark);
}

void Sparks::DrawScrap(UiMesh& mesh, const Spark& spark) const {
    const Color color = spark.color.WithAlpha(std::min(1.f, 4 * (1 - spark.age / spark.life)));
    const float turned = spark.spin * (spark.age + 1);
    const vec2 along = Towards(turned) * spark.size, across = vec2(-along.y, along.x) * .55f * std::cos(turned * 1.7f);
    mesh.AddQuad({Plain(spark.place - along - across, color), Plain(spark.place - along + across, color),
                  Plain(spark.place + along + across, color), Plain(spark.place + along - across, color)});
}

// A star of four points that swells and dwindles.
void Sparks::DrawTwinkle(UiMesh& mesh, const Spark& spark) const {
    const float size = spark.size * std::sin(std::sqrt(spark.age / spark.life) * WHOLE_TURN / 2);
    const Color tip = spark.color.WithAlpha(.15f), waist = spark.color.WithAlpha(.8f);
    for (const vec2 way : {vec2(1, 0), vec2(0, 1), vec2(-1, 0), vec2(0, -1)}) {
        const vec2 side(-way.y, way.x);
        mesh.AddQuad({Plain(spark.place, Color()), Plain(spark.place + (way + side) * size * .2f, waist),
                      Plain(spark.place + way * size, tip), Plain(spark.place + (way - side) * size * .2f, waist)});
    }
}

void RewardLight::Describe(Description& d) { d.FIELDS(_tinted, _shower, _confetti, _ring); }

void RewardLight::SetColor(const Color& color) {
    for (const auto& graphic : _tinted) graphic->SetColor(color.WithAlpha(graphic->GetColor().a));
}

void RewardLight::Burst() {
    _shower->Burst();
    if (_wave) _wave->Stop();
    _ring->GetObject().SetActive(true);
    _ring->Transform().SetLocalScale(vec3(.2f));
    _ring->SetColor(_ring->GetColor().WithAlpha(.9f));
    _wave = StartTween(*this, Tween().OnComplete([this] { _ring->GetObject().SetActive(false); }));
    _wave->Append(ScaleTo(_ring->Transform(), vec3(2.6f), .7).By(Ease::OUT_CUBIC)).Join(FadeTo(*_ring, 0, .7));
}

}  // namespace client
