#include "app/Game.h"
#include "app/assets/SceneLoader.h"
#include "platform/assets/Assets.h"
#include "platform/input/PointerEvents.h"
#include "platform/space/Camera.h"
#include "platform/space/Collider.h"
#include "platform/space/Visual.h"
#include "platform/time/Tween.h"
#include "ui/text/TovikUIText.h"

// The scene "WorldMap": the world, its continents and the regions of Europe. A click flies down into a zone, zooming
// out flies back. One letter of the map is one unit; x runs east and z north.
namespace client {
namespace {

// A clickable part of the map, made of the letters of its own and of the zones within it.
class WTMapZone : public Component {
public:
    void Describe(Description& d) override {
        d("key", Key)("letters", _letters)("color", _color)("subZones", SubZones);
    }

    void Build(const std::vector<std::string>& rows) {
        for (const auto& zone : SubZones) {
            zone->ParentZone = this;
            zone->Build(rows);
            zone->GetObject().SetActive(!ParentZone);
            _letters += zone->_letters;
        }
        MeshData land;
        for (size_t row = 0; row < rows.size(); ++row)
            for (size_t column = 0; column < rows[row].size(); ++column)
                if (_letters.find(rows[row][column]) != std::string::npos) {
                    const vec3 place(static_cast<float>(column), 0, -static_cast<float>(row));
                    Area.Add(place);
                    AddTile(land, place);
                }
        if (ParentZone) Get<MeshRenderer>()->SetMesh(std::make_shared<Mesh>(std::move(land)));
    }

    std::string Key;
    std::vector<Weak<WTMapZone>> SubZones;
    Weak<WTMapZone> ParentZone;
    Bounds Area;

private:
    // Its top and its southern side, which is all that the camera sees.
    void AddTile(MeshData& land, vec3 middle) const {
        constexpr float HALF = .5f, HEIGHT = .8f;
        const float shade = .92f + .08f * glm::fract(std::sin(middle.x * 12.9f + middle.z * 78.2f) * 437.5f);
        const auto corner = [&](float x, float y, float z, vec3 normal) {
            return Vertex{middle + vec3(x, y, z), normal, vec4(vec3(_color.r, _color.g, _color.b) * shade, 0), vec4(0)};
        };
        const vec3 up(0, 1, 0), south(0, -1, 0);
        land.AddQuad(corner(-HALF, HEIGHT, -HALF, up), corner(-HALF, HEIGHT, HALF, up), corner(HALF, HEIGHT, HALF, up),
                     corner(HALF, HEIGHT, -HALF, up));
        land.AddQuad(corner(-HALF, 0, -HALF, south), corner(-HALF, HEIGHT, -HALF, south),
                     corner(HALF, HEIGHT, -HALF, south), corner(HALF, 0, -HALF, south));
    }

    std::string _letters;
    Color _color;
};

// Covers the screen and moves the camera round a pivot on the map, which stays within the current zone.
class WTCameraShifter : public Component, public PointerClickHandler, public DragHandler, public ScrollHandler {
public:
    void Describe(Description& d) override { d("_camera", _camera)("focusSpeedDevider", _flightSeconds); }

    Event<WTMapZone&> NewZoneSelected;
    Event<> GoToParentZone;

    void GoToZone(const WTMapZone& zone, bool atOnce) {
        constexpr float WIDE = 1.05f, HIGH = 2.1f, NEAREST = 40;
        _clampZone = zone.Area;
        _zoneDistance = std::max({zone.Area.Size().x * WIDE, zone.Area.Size().z * HIGH, NEAREST});
        _flight = StartTween(
            *this,
            Change(vec4(_pivot, _distance), vec4(zone.Area.Center(), _zoneDistance), _flightSeconds, [this](vec4 pose) {
                SetCameraPos(vec3(pose), pose.w);
            }).By(Ease::IN_OUT_CUBIC));
        if (atOnce) _flight->Complete();
    }

    void OnPointerClick(PointerEventData& data) override {
        if (_flight || data.dragging) return;
        const auto hit =
            Collider::Raycast(GetWorld(), _camera->ScreenPointToRay(data.position), _camera->lens.farPlane);
        if (auto* zone = hit ? hit->object->Get<WTMapZone>() : nullptr) NewZoneSelected.Raise(*zone);
    }
    void OnDrag(PointerEventData& data) override {
        if (_flight || _oldTouchDistance > 0) return;
        const vec2 step = data.delta / _camera->GetView().PixelsPerMetre(_pivot);
        SetCameraPos(glm::clamp(_pivot - vec3(step.x, 0, step.y), _clampZone.min, _clampZone.max), _distance);
    }
    void OnScroll(PointerEventData& data) override { Zoom(std::pow(.88f, data.scrollDelta.y)); }
    void Update() override {
        const std::vector<vec2>& touches = GetWorld().Shared<Input>().touches;
        const float apart = touches.size() >= 2 ? glm::distance(touches[0], touches[1]) : 0;
        if (const float before = std::exchange(_oldTouchDistance, apart); before > 0 && apart > 0) Zoom(before / apart);
    }

private:
    void Zoom(float factor) {
        constexpr float NEAREST = .4f, FARTHEST = 1.25f;  // Of the distance at which the whole zone is seen.
        if (_flight) return;
        if (_distance * factor > _zoneDistance * FARTHEST) return GoToParentZone.Raise();
        SetCameraPos(_pivot, std::max(_distance * factor, _zoneDistance * NEAREST));
    }
    void SetCameraPos(vec3 pivot, float distance) {
        _pivot = pivot;
        _distance = distance;
        _camera->Transform().SetPosition(pivot - _camera->Transform().Forward() * distance);
    }

    Weak<Camera> _camera;
    Bounds _clampZone;
    vec3 _pivot{0};
    float _distance = 0, _zoneDistance = 0, _flightSeconds = 1, _oldTouchDistance = 0;
    TweenId _flight;
};

// Walks the tree of zones one level at a time. A zone that has others within it gives way to them.
class WTMapZoneController : public Component {
public:
    void Describe(Description& d) override {
        d("zones", _curZone)("_cameraShifter", _cameraShifter)("_title", _title);
        d("BackClick", &WTMapZoneController::BackClick);
    }
    void Start() override {
        std::vector<std::string> rows(1);
        for (const char letter : ReadAsset("maps/world.txt").value_or(""))
            letter == '\n' ? void(rows.emplace_back()) : rows.back().push_back(letter);
        _curZone->Build(rows);
        _cameraShifter->NewZoneSelected.Add(this, &WTMapZoneController::SubZoneSelected);
        _cameraShifter->GoToParentZone.Add(this, &WTMapZoneController::GoToParentZone);
        Enter(*_curZone, true);
    }

private:
    void SubZoneSelected(WTMapZone& zone) {
        if (zone.ParentZone != _curZone) return;
        ShowDivided(zone, true);
        Enter(zone, false);
    }
    void GoToParentZone() {
        if (!_curZone->ParentZone) return;
        ShowDivided(*_curZone, false);
        Enter(*_curZone->ParentZone, false);
    }
    static void ShowDivided(WTMapZone& zone, bool divided) {
        zone.GetObject().SetActive(!divided || zone.SubZones.empty());
        for (const auto& part : zone.SubZones) part->GetObject().SetActive(divided);
    }
    void Enter(WTMapZone& zone, bool atOnce) {
        _curZone = &zone;
        _title->SetAlias(zone.Key);
        _cameraShifter->GoToZone(zone, atOnce);
    }
    void BackClick() { _curZone->ParentZone ? GoToParentZone() : Game::SceneLoader().LoadScene("Main", false); }

    Weak<WTMapZone> _curZone;
    Weak<WTCameraShifter> _cameraShifter;
    Weak<TovikUIText> _title;
};

const Registered<WTMapZone> registeredMapZone("WTMapZone");
const Registered<WTCameraShifter> registeredMapShifter("WTCameraShifter");
const Registered<WTMapZoneController> registeredMapController("WTMapZoneController");

}  // namespace
}  // namespace client
