#include "base/Text.h"
#include "platform/space/Camera.h"
#include "platform/ui/Image.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"
#include "platform/ui/Toggle.h"
#include "viewer/playback/FootballerPuppet.h"
#include "viewer/playback/MasterPuppeteer.h"
#include "viewer/playback/ViewerController.h"

namespace client {
namespace {

// For those who watch a match to find its faults: the game's speed, steps of one frame, and switches for MatchMarks.
class DebugPanel : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_speedScale, _text, _debugPanel, _controls, _button100Label, _debugLbl, _debugLblBack, _zoomLbl,
                 _rootMotion, _modelsDirections, _debugBall, _drawSegments, _drawSights, _drawSightsLerped,
                 _drawSegmentGraph, _drawAngleGraph, &DebugPanel::OnClick, &DebugPanel::OnClick100,
                 &DebugPanel::OnClickNext, &DebugPanel::OnSlider);
    }
    void Awake() override { ShowPanel(false); }
    void OnDisable() override { SetDefaultSpeed(); }

    void LateUpdate() override {
        const ViewerController* viewer = ViewerController::Current();
        if (_debugPanel->IsActive() != (viewer != nullptr)) SetDefaultSpeed();
        _debugPanel->SetActive(viewer);
        if (!viewer) return;
        UpdateStepDebug(viewer->CurrentFrame());
        SetInfo(Format("frame {0} of {1}", viewer->CurrentFrame(), viewer->CurrentCountFrames()), _isStepDebug);
        _zoomLbl->SetText(Format("Current: {0:F2}", viewer->Puppeteer().GetCamera().ForwardCoff));
    }

    bool IsFixRootMotion() const { return _rootMotion->IsOn(); }
    bool IsDebugBall() const { return _debugBall->IsOn(); }
    bool IsDrawDirections() const { return _modelsDirections->IsOn(); }
    bool IsDrawSegments() const { return _drawSegments->IsOn(); }
    bool IsDrawSights() const { return _drawSights->IsOn(); }
    bool IsDrawSightsLerped() const { return _drawSightsLerped->IsOn(); }
    bool IsDrawSegmentGraph() const { return _drawSegmentGraph->IsOn(); }
    bool IsDrawAngleGraphOnly() const { return _drawAngleGraph->IsOn(); }

private:
    void ShowPanel(bool enable) { _controls->SetActive(enable); }

    void OnClick() {
        ShowPanel(!_controls->IsActive());
        if (!_controls->IsActive()) LeaveStepMode();
    }
    void OnSlider(float value) {
        GetWorld().clock.SetScale(_speedHistory = value / 100);
        _text->SetText(ToText(std::floor(value * 10) / 10) + "%");
    }
    void OnClick100() { _isStepDebug ? LeaveStepMode() : SetDefaultSpeed(); }
    void OnClickNext() {
        _isStepDebug = true;
        _prevFrame = _cachedFrame;
        _button100Label->SetText("NFoff");
    }

    void LeaveStepMode() {
        _isStepDebug = false;
        GetWorld().clock.SetScale(_speedHistory);
        _button100Label->SetText("100%");
    }
    void SetDefaultSpeed() {
        _speedScale->SetSilently(100);
        OnSlider(100);
        LeaveStepMode();
    }
    void UpdateStepDebug(int frame) {
        _cachedFrame = frame;
        if (_isStepDebug) GetWorld().clock.SetScale(frame == _prevFrame ? _speedHistory : 0);
    }
    void SetInfo(std::string text, bool back) {
        _debugLbl->SetText(std::move(text));
        _debugLblBack->SetActive(back);
    }

    Weak<Slider> _speedScale;
    Weak<Text> _text, _button100Label, _debugLbl, _zoomLbl;
    Weak<Object> _debugPanel, _controls, _debugLblBack;
    Weak<Toggle> _rootMotion, _modelsDirections, _debugBall, _drawSegments;
    Weak<Toggle> _drawSights, _drawSightsLerped, _drawSegmentGraph, _drawAngleGraph;
    float _speedHistory = 1;
    bool _isStepDebug = false;
    int _prevFrame = 0, _cachedFrame = 0;
};

// Lines over the match for the panel's switches: what the frames say, to hold against what the figures do.
class MatchMarks : public Graphic {
public:
    void Describe(Description& d) override {
        Graphic::Describe(d);
        d.FIELDS(_panel);
    }
    void LateUpdate() override {
        if (std::exchange(_lines, {}).size() + Collect() > 0) SetDirty();
    }

    void Draw(UiMesh& mesh) override {
        mesh.Use(nullptr);
        for (const auto& [from, to, color] : _lines) {
            const vec2 side = glm::normalize(vec2(from.y - to.y, to.x - from.x)) * 1.5f;
            const uint32_t bytes = Packed(color);
            mesh.AddQuad(
                {{from - side, {}, bytes}, {from + side, {}, bytes}, {to + side, {}, bytes}, {to - side, {}, bytes}});
        }
    }

private:
    struct Mark {
        vec2 from, to;
        Color color;
    };
    static constexpr Color RED{1, .2f, .2f}, YELLOW{1, .9f, .1f}, CYAN{.1f, .9f, 1}, VIOLET{1, .3f, 1}, WHITE{};
    static constexpr int FRAMES_AHEAD = 15;

    static vec3 OnGrass(vec2 place) { return {place.x, 0, place.y}; }
    static vec3 Towards(float degrees) { return {std::cos(glm::radians(degrees)), 0, std::sin(glm::radians(degrees))}; }
    static vec3 InAir(vec3 ball) { return {ball.x, ball.z, ball.y}; }
    static const Frame3d* FrameIn(int frames) {
        return ViewerController::Current()->GetFrame(ViewerController::Current()->CurrentFrame() + frames);
    }

    size_t Collect() {
        const Frame3d* frame = ViewerController::Current() && Camera::Main(GetWorld()) ? FrameIn(0) : nullptr;
        if (!frame) return 0;
        for (const auto& [unit, info] : frame->FootballersInfo) MarkUnit(*frame, unit, info);
        for (int ahead = 0; _panel->IsDebugBall() && ahead < FRAMES_AHEAD && FrameIn(ahead + 1); ++ahead)
            Line(InAir(FrameIn(ahead)->BallCoords3d), InAir(FrameIn(ahead + 1)->BallCoords3d), YELLOW);
        return _lines.size();
    }

    void MarkUnit(const Frame3d& frame, const engine::Footballer* unit, const UnitInfo3d& info) {
        const vec3 feet = OnGrass(info.Coords), head = feet + vec3(0, 1.7f, 0);
        if (const UnitInfo2d* raw = frame.Frame2d::FootballersInfo.Find(unit); raw && _panel->IsFixRootMotion())
            Line(OnGrass(raw->Coords), feet, RED);
        if (_panel->IsDrawDirections()) Line(feet, feet + Towards(info.MoveAngle) * info.Velocity * .4f, CYAN);
        if (_panel->IsDrawSights()) Line(head, head + Towards(info.ViewAngle) * 2.f, YELLOW);
        const auto* puppet = ViewerController::Current()->Puppeteer().Puppets().Find(unit);
        if (puppet && *puppet && _panel->IsDrawSightsLerped())
            Line(head, head + (*puppet)->Transform().Forward() * 2.f, VIOLET);
        if (_panel->IsDrawSegments() || _panel->IsDrawSegmentGraph() || _panel->IsDrawAngleGraphOnly()) MarkWay(unit);
    }

    // Along his way: the way itself, and above it his speed and the angle of his body.
    void MarkWay(const engine::Footballer* unit) {
        for (int ahead = 0; ahead < FRAMES_AHEAD && FrameIn(ahead + 1); ++ahead) {
            const UnitInfo3d *from = FrameIn(ahead)->FootballersInfo.Find(unit),
                             *to = FrameIn(ahead + 1)->FootballersInfo.Find(unit);
            if (!from || !to) return;
            const auto graph = [&](float fromHeight, float toHeight, const Color& color) {
                Line(OnGrass(from->Coords) + vec3(0, fromHeight, 0), OnGrass(to->Coords) + vec3(0, toHeight, 0), color);
            };
            if (_panel->IsDrawSegments()) graph(0, 0, from->Deed() ? RED : WHITE);
            if (_panel->IsDrawAngleGraphOnly())
                graph(glm::mod(from->ViewAngle, 360.f) / 120, glm::mod(to->ViewAngle, 360.f) / 120, VIOLET);
            else if (_panel->IsDrawSegmentGraph())
                graph(from->Velocity / 3, to->Velocity / 3, CYAN);
        }
    }

    void Line(vec3 from, vec3 to, const Color& color) {
        const Camera& camera = *Camera::Main(GetWorld());
        const vec3 start = camera.WorldToScreenPoint(from), end = camera.WorldToScreenPoint(to);
        if (start.z <= 0 || end.z <= 0 || vec2(start) == vec2(end)) return;
        _lines.push_back({Transform().ToLocal({start.x, start.y, 0}), Transform().ToLocal({end.x, end.y, 0}), color});
    }

    Weak<DebugPanel> _panel;
    std::vector<Mark> _lines;
};

const Components<DebugPanel, MatchMarks> registeredMatchMarks;

}  // namespace
}  // namespace client
