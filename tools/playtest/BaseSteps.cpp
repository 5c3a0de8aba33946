#include "playtest/Walk.h"
#include "screens/base/BuildingWorldView.h"

// The steps of a walk over the club's base.
namespace client::playtest {

namespace {
constexpr double FLIGHT_PATIENCE = 3;

// "camera point > 50", "camera yaw = 144", "camera distance < 200", "camera building = 2" (0: none). `point` is the
// metres between what it looks at and the stadium.
float CameraFigure(const std::string& name) {
    const CameraShifter* camera = CameraShifter::Current();
    if (!camera) throw std::runtime_error("the base is not shown");
    if (name == "point") return glm::length(camera->GetPose().point);
    if (name == "yaw") return camera->GetPose().yaw;
    if (name == "distance") return camera->GetPose().distance;
    if (name != "building") throw std::runtime_error("point, yaw, distance or building expected");
    return static_cast<float>(camera->FocusTarget() ? camera->FocusTarget()->BuildingId() : 0);
}

const Verb cameraVerb("camera", [](Stage& stage, const Line& line) {
    const std::string& sign = line.Word(2);
    const auto holds = [&] {
        const double above = CameraFigure(line.Word(1)) - line.Number(3);
        return sign == ">" ? above > 0 : sign == "<" ? above < 0 : std::abs(above) < .5;
    };
    if (!stage.RunUntil(holds, FLIGHT_PATIENCE))
        throw std::runtime_error(Format("it is {0}", CameraFigure(line.Word(1))));
});
}  // namespace

}  // namespace client::playtest
