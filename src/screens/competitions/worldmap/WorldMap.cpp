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
// out flies back. Two fingers or the right button turn the map. One letter of it is one unit; x runs east and z north.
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
        for (int row = 0; row < std::ssize(rows); ++row)
            for (int column = 0; column < std::ssize(rows[row]); ++column)
                if (Holds(rows, {column, row})) AddTile(land, rows, {column, row});
        if (ParentZone) Get<MeshRenderer>()->SetMesh(std::make_shared<Mesh>(std::move(land)));
    }

    std::string Key;
    std::vector<Weak<WTMapZone>> SubZones;
    Weak<WTMapZone> ParentZone;
    Bounds Area;

private:
    bool Holds(const std::vector<std::string>& rows, ivec2 cell) const {
        return cell.y >= 0 && cell.y < std::ssize(rows) && cell.x >= 0 && cell.x < std::ssize(rows[cell.y]) &&
               _letters.find(rows[cell.y][cell.x]) != std::string::npos;
    }

    // Its top, and a cliff wherever the zone ends.
    void AddTile(MeshData& land, const std::vector<std::string>& rows, ivec2 cell) {
        constexpr float HALF = .5f;
        constexpr vec3 UP(0, 1, 0), TOP(0, .8f, 0);
        const vec3 middle(cell.x, 0, -cell.y);
        Area.Add(middle);
        const float shade = .92f + .08f * glm::fract(std::sin(middle.x * 12.9f + middle.z * 78.2f) * 437.5f);
        const auto corner = [&](vec3 offset, vec3 normal) {
            return Vertex{middle + offset, normal, vec4(vec3(_color.r, _color.g, _color.b) * shade, 0), vec4(0)};
        };
        land.AddQuad(corner(TOP + vec3(-HALF, 0, -HALF), UP), corner(TOP + vec3(-HALF, 0, HALF), UP),
                     corner(TOP + vec3(HALF, 0, HALF), UP), corner(TOP + vec3(HALF, 0, -HALF), UP));
        for (const ivec2 way : {ivec2(0, 1), ivec2(1, 0), ivec2(0, -1), ivec2(-1, 0)}) {
            if (Holds(rows, cell + way)) continue;
            const vec3 out = vec3(way.x, 0, -way.y) * HALF, along(-out.z, 0, out.x);
            land.AddQuad(corner(out - along, -UP), corner(out - along + TOP, -UP), corner(out + along + TOP, -UP),
                         corner(out + along, -UP));
        }
    }

    std::string _letters;
    Color _color;
};

// Covers the screen and moves the camera round a pivot on the map, which stays within the current zone.
class WTCameraShifter : public Component, public PointerClickHandler, public DragHandler, public ScrollHandler {
public:
    void Describe(Description& d) override {
        d("_camera", _camera)("focusSpeedDivider", _flightSeconds)("_useRotationGesture", _useRotationGesture);
        d("rotationSpeedPC", _rotationSpeedPC);
    }

    Event<WTMapZone&> NewZoneSelected;
    Event<> GoToParentZone;

    void GoToZone(const WTMapZone& zone, bool atOnce) {
        constexpr float WIDE = 1.05f, HIGH = 2.1f, NEAREST = 40;
        _clampZone = zone.Area;
        _zoneDistance = std::max({zone.Area.Size().x * WIDE, zone.Area.Size().z * HIGH, NEAREST});
        const auto fly = [this](vec4 pose) { SetCameraPos(vec3(pose), pose.w); };
        const vec4 from(_pivot, _distance), to(zone.Area.Center(), _zoneDistance);
        _flight = StartTween(*this, Change(from, to, _flightSeconds, fly).By(Ease::IN_OUT_CUBIC));
        if (atOnce) _flight->Complete();
    }

    void OnPointerClick(PointerEventData& data) override {
        if (_flight || data.dragging) return;
        const auto hit =
            Collider::Raycast(GetWorld(), _camera->ScreenPointToRay(data.position), _camera->lens.farPlane);
        if (auto* zone = hit ? hit->object->Get<WTMapZone>() : nullptr) NewZoneSelected.Raise(*zone);
    }
    void OnDrag(PointerEventData& data) override {
        if (_flight || _oldTouchVector != vec2(0)) return;
        data.button == PointerButton::RIGHT ? Turn(data.delta.x * _rotationSpeedPC) : DragMe(data.delta);
    }
    void OnScroll(PointerEventData& data) override { Zoom(std::pow(.88f, data.scrollDelta.y)); }
    void Update() override { MobileInput(); }

private:
    // Two fingers pinch and twist.
    void MobileInput() {
        const std::vector<vec2>& touches = GetWorld().Shared<Input>().touches;
        const vec2 now = touches.size() >= 2 ? touches[0] - touches[1] : vec2(0);
        const vec2 before = std::exchange(_oldTouchVector, now);
        if (now == vec2(0) || before == vec2(0)) return;
        Turn(glm::degrees(std::atan2(before.x * now.y - before.y * now.x, glm::dot(before, now))));
        Zoom(glm::length(before) / glm::length(now));
    }
    void DragMe(vec2 pixels) {
        const vec2 step = pixels / _camera->GetView().PixelsPerMetre(_pivot);
        const vec3 way = FromEuler({0, _yaw, 0}) * vec3(step.x, 0, step.y);
        SetCameraPos(glm::clamp(_pivot - way, _clampZone.min, _clampZone.max), _distance);
    }
    void Turn(float degrees) {
        if (!_useRotationGesture || _flight) return;
        _yaw += degrees;
        _camera->Transform().SetRotation(FromEuler({0, degrees, 0}) * _camera->Transform().Rotation());
        SetCameraPos(_pivot, _distance);
    }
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
    float _distance = 0, _zoneDistance = 0, _yaw = 0, _flightSeconds = 1;
    float _rotationSpeedPC = .2f;  // Degrees for a pixel.
    bool _useRotationGesture = false;
    vec2 _oldTouchVector{0};  // From the second finger to the first; 0 without two.
    TweenId _flight;
};

// Walks the tree of zones one level at a time. A zone that has others within it gives way to them.
class WTMapZoneController : public Component {
public:
    void Describe(Description& d) override {
        d("zones", _curZonesGroup)("_cameraShifter", _cameraShifter)("_title", _title);
        d.FIELDS(&WTMapZoneController::BackClick);
    }
    void Start() override {
        std::vector<std::string> rows(1);
        for (const char letter : ReadAsset("maps/world.txt").value_or(""))
            letter == '\n' ? void(rows.emplace_back()) : rows.back().push_back(letter);
        _curZonesGroup->Build(rows);
        _cameraShifter->NewZoneSelected.Add(this, &WTMapZoneController::SubZoneSelected);
        _cameraShifter->GoToParentZone.Add(this, &WTMapZoneController::GoToParentZone);
        Enter(*_curZonesGroup, true);
    }

private:
    void SubZoneSelected(WTMapZone& zone) {
        if (zone.ParentZone != _curZonesGroup) return;
        ShowDivided(zone, true);
        Enter(zone, false);
    }
    void GoToParentZone() {
        if (!_curZonesGroup->ParentZone) return;
        ShowDivided(*_curZonesGroup, false);
        Enter(*_curZonesGroup->ParentZone, false);
    }
    static void ShowDivided(WTMapZone& zone, bool divided) {
        zone.GetObject().SetActive(!divided || zone.SubZones.empty());
        for (const auto& part : zone.SubZones) part->GetObject().SetActive(divided);
    }
    void Enter(WTMapZone& zone, bool atOnce) {
        _curZonesGroup = &zone;
        _title->SetAlias(zone.Key);
        _cameraShifter->GoToZone(zone, atOnce);
    }
    void BackClick() { _curZonesGroup->ParentZone ? GoToParentZone() : Game::SceneLoader().LoadScene("Main", false); }

    Weak<WTMapZone> _curZonesGroup;
    Weak<WTCameraShifter> _cameraShifter;
    Weak<TovikUIText> _title;
};

const Components<WTMapZone, WTCameraShifter, WTMapZoneController> registeredMapController;

}  // namespace
}  // namespace client
