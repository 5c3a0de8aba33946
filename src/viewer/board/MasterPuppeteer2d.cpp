#include "app/assets/Styles.h"
#include "platform/assets/Assets.h"
#include "platform/space/Visual.h"
#include "platform/ui/MeshEffects.h"
#include "ui/cards/ShirtItem.h"
#include "ui/text/TovikUIText.h"
#include "viewer/playback/CameraManager.h"
#include "viewer/playback/FootballerPuppet.h"
#include "viewer/playback/MasterPuppeteer.h"

#include <team.pb.h>

// The 2D view: shirts and a ball on a board.
namespace client {
namespace {

constexpr float BALL_LIFT = .35f;

vec3 OnBoard(vec3 ball) { return {ball.x, ball.z + BALL_LIFT, ball.y}; }

class FootballerPuppet2d : public FootballerPuppet {
public:
    void Describe(Description& d) override {
        FootballerPuppet::Describe(d);
        d.FIELDS(_figure, _shirt, _shirtNumber);
    }

    void SetPlayer(const Player* player) override {
        FootballerPuppet::SetPlayer(player);
        const vamra::Tshirt kit = GetTShirt(player);
        _shirt->UpdateShirt(kit);
        if (IsReferee()) _figure->SetLocalScale(vec3(.78f));
        const Color cloth = Styles::All().Colors("Shirt")->GetColorByIndex(kit.primary_color());
        const bool isLight = .3f * cloth.r + .59f * cloth.g + .11f * cloth.b > .6f;
        _shirtNumber->SetColor(*GameColorPalette::GetColor(isLight ? "night" : "text"));
        _shirtNumber->SetOutline(vec2(1.5f), cloth, true);  // Clears its ground of the kit's pattern.
    }

private:
    Weak<RectTransform> _figure;
    Weak<ShirtItem> _shirt;
    Weak<TovikUIText> _shirtNumber;
};

// It grows as it rises and leaves its shadow on the grass; a fast one draws a tail.
class Ball2D : public Visual {
public:
    void Describe(Description& d) override {
        d.FIELDS(_shadow, _plate, _picture, _tailMaterial, _minScale, _maxScale, _maxHeight, _shiftY);
    }

    // `way`: where it is, and where it was a moment ago, and before that.
    void Place(std::vector<vec3> way, const CameraManager& camera) {
        constexpr float DEGREES_PER_METRE = 55;
        const vec3 place = way.front(), step = place - Transform().Position();
        _turn -= std::copysign(glm::length(step), step.x) * DEGREES_PER_METRE;
        _picture->SetLocalEulerAngles({0, 0, _turn = std::fmod(_turn, 360.f)});
        Transform().SetPosition(place);
        _height = std::clamp((place.y - BALL_LIFT) / _maxHeight, 0.f, 1.f);
        _shadow->SetPosition({place.x + .12f, _shiftY, place.z - .2f});
        _shadow->SetLocalScale(vec3(std::lerp(_minScale, _maxScale, _height)));
        _camera = &camera;
        _way = std::move(way);
    }

    void LateUpdate() override {
        if (_camera) _plate->SetLocalScale(vec3(_camera->PlateScale(_plate->Position()) * (1 + .6f * _height)));
    }

    void Submit(DrawQueue& queue, const mat4&) override {
        constexpr float SLOW = 3.2f, FAST = 7, HALF_WIDTH = .36f;
        if (_way.size() < 2) return;
        const vec3 along = _way.front() - _way.back();
        const float strength = glm::smoothstep(SLOW, FAST, glm::length(along));
        if (strength <= 0) return;
        const vec3 across = glm::normalize(glm::cross(along, queue.GetView().forward)) * HALF_WIDTH;
        const auto edge = [&](size_t i, float side) {
            const float left = 1 - static_cast<float>(i) / static_cast<float>(_way.size() - 1);
            return Vertex{_way[i] + across * side * left, {}, {1, 1, 1, .6f * strength * left}, {side, 0, 0, 0}};
        };
        MeshData tail;
        for (size_t i = 0; i + 1 < _way.size(); ++i)
            tail.AddQuad(edge(i, -1), edge(i, 1), edge(i + 1, 1), edge(i + 1, -1));
        _tail->Set(std::move(tail));
        queue.Add(_tail, _tailMaterial);
    }

private:
    Weak<RectTransform> _shadow, _plate, _picture;
    MeshMaterial _tailMaterial;
    float _minScale = 1, _maxScale = 2, _maxHeight = 8, _shiftY = .02f;

    Weak<const CameraManager> _camera;
    std::shared_ptr<Mesh> _tail = std::make_shared<Mesh>();
    std::vector<vec3> _way;
    float _height = 0, _turn = 0;
};

class MasterPuppeteer2d : public MasterPuppeteer {
    Object& AddBall() override { return ContentTemplates().Make("Ball2d", GetObject()); }

    FootballerPuppet& AddPuppet() override {
        return *ContentTemplates().Make("Footballer2d", GetObject()).Get<FootballerPuppet>();
    }

    void MoveFootballer(FootballerPuppet& puppet, const engine::Footballer* footballer, const Playhead& at) override {
        const Frame2d &from = at.From(), &to = at.To();
        const vec2 place = glm::mix(from.FootballersInfo.Find(footballer)->Coords,
                                    to.FootballersInfo.Find(footballer)->Coords, IsCut(from, to) ? 0 : at.bias);
        puppet.Transform().SetLocalPosition({place.x, 0, place.y});
    }

    void MoveBall(const Playhead& at) override {
        constexpr int TAIL_POINTS = 7;
        constexpr float FRAMES_BETWEEN = .5f;
        std::vector<vec3> way;
        for (int i = 0; i < TAIL_POINTS; ++i) {
            const Playhead then = Earlier(at, static_cast<float>(i) * FRAMES_BETWEEN);
            way.push_back(OnBoard(BallBetween(then.From(), then.To(), then.bias)));
        }
        Ball()->GetObject().Get<Ball2D>()->Place(std::move(way), GetCamera());
    }

    // Not beyond the last cut.
    static Playhead Earlier(Playhead at, float frames) {
        for (at.bias -= frames; at.bias < 0; at.bias += 1, --at.frameIndex)
            if (at.frameIndex == 0 || at.From().IsFadeOut) return {at.frames, at.frameIndex};
        return at;
    }
};

const Components<FootballerPuppet2d, Ball2D, MasterPuppeteer2d> registeredMasterPuppeteer2d;

}  // namespace
}  // namespace client
