#include "app/Game.h"
#include "platform/input/Input.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Application.h"
#include "ui/windows/WindowsManager.h"

namespace client {
namespace {

// Cars, boats and the balloon. Whatever moves makes the whole island be drawn anew, so they move only while the player
// is about and no window is open, and come gently to rest when he is not.
class Traffic : public Component {
public:
    // Its objects' children travel along `points`, evenly spread. From the last they go on to the first, unless it is
    // open.
    struct Route {
        Weak<Object> travellers;
        std::vector<vec3> points;
        float speed = 1, corners = 5;  // Metres in a second; metres over which a corner is rounded.
        bool open = false;

        void Describe(Description& d) { d.FIELDS(travellers, points, speed, corners, open); }
        size_t Legs() const { return points.size() - (open ? 1 : 0); }
        vec3 Leg(size_t i) const { return points[(i + 1) % points.size()] - points[i]; }

        float Length() const {
            float length = 0;
            for (size_t i = 0; i < Legs(); ++i) length += glm::length(Leg(i));
            return length;
        }
        vec3 At(float metres) const {
            metres = open ? std::max(metres, 0.f) : glm::mod(metres, Length());
            for (size_t i = 0; i < Legs(); ++i) {
                const float length = glm::length(Leg(i));
                if (metres < length) return points[i] + Leg(i) * (metres / length);
                metres -= length;
            }
            return points[Legs() % points.size()];
        }
    };

    void Describe(Description& d) override { d.FIELDS(_routes); }
    void Start() override { Place(); }

    void Update() override {
        const Clock& clock = GetWorld().clock;
        const Input& input = GetWorld().Shared<Input>();
        if (input.Delta() != vec2(0) || input.WheelDelta() != vec2(0)) _lastSeen = clock.RealNow();
        const Renderer* renderer = Renderer::Of(GetWorld());
        const double patience = !renderer ? 0 : renderer->IsSoftware() ? PATIENCE_OF_PROCESSOR : PATIENCE_OF_CARD;
        const bool lives = clock.RealNow() - _lastSeen < patience;
        _pace = std::clamp(_pace + clock.Delta() * (lives ? 1 : -2), 0.f, 1.f);
        if (Game::WindowsManager().HasOpenedWindow(false)) _pace = 0;
        if (_pace == 0) return;
        GetWorld().Shared<Application>().KeepAwake();
        _seconds += _pace * clock.Delta();
        Place();
    }

private:
    static constexpr double PATIENCE_OF_PROCESSOR = 4, PATIENCE_OF_CARD = 60;  // Seconds.

    void Place() {
        for (const Route& route : _routes) {
            if (route.points.size() < 2) continue;
            const auto& travellers = route.travellers->Children();
            const double length = route.Length(), gap = length / static_cast<double>(travellers.size());
            double along = _seconds * route.speed + gap / 2;
            for (const auto& traveller : travellers) {
                const auto metres = static_cast<float>(std::fmod(along += gap, length));
                const vec3 behind = route.At(metres - route.corners), ahead = route.At(metres + route.corners);
                traveller->transform.SetLocalPosition((behind + route.At(metres) + ahead) / 3.f);
                const float heading = std::atan2(ahead.x - behind.x, ahead.z - behind.z);
                traveller->transform.SetLocalEulerAngles({0, glm::degrees(heading), 0});
            }
        }
    }

    std::vector<Route> _routes;
    double _lastSeen = -1e9, _seconds = 0;
    float _pace = 0;
};
const Registered<Traffic> registeredTraffic("Traffic");

}  // namespace
}  // namespace client
