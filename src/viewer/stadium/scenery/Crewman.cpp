#include "base/Random.h"
#include "ui/figures/FootballerBody.h"
#include "ui/figures/PlayerRenderer.h"

namespace client {
namespace {

// Makes the figure beside it one of the television crew, in a bib and at his camera.
class Crewman : public Component {
public:
    void Start() override {
        const FootballerBody& body = FootballerBody::Get();
        PlayerRenderer& figure = *Get<PlayerRenderer>();
        figure.SetLooks(tables::AnyLooks(RandomInteger(1, 8), static_cast<uint32_t>(RandomInteger(0, 1000))));
        figure.SetTshirtTexture(5);
        figure.SetTshirtPrimaryColor({.2f, .5f, .62f});
        figure.SetTshirtSecondaryColor({.12f, .13f, .17f});
        figure.SetPose(body.motions.Get("Filming").At(0, {}).Solve(body.skeleton));
    }
};
const Registered<Crewman> registeredCrewman("Crewman");

}  // namespace
}  // namespace client
