// The sample sheets LookOfFigures and LookOfMotions.
#include "app/Game.h"
#include "platform/assets/Assets.h"
#include "tables/Parameters.h"
#include "ui/cards/ShirtItem.h"
#include "ui/figures/FootballerBody.h"
#include "ui/figures/PlayerRenderer.h"

#include <team.pb.h>

namespace client {
namespace {

// The man of the n-th kit: builds and hair styles take turns.
const tables::Kit* DressSample(PlayerRenderer& figure, int index) {
    // Sixteen kits take turns: 0 to 7 go by their own number, 8 to 15 become 101 to 108. Index 20
    // gives kit 4, index 26 gives kit 103.
    const tables::Kit* kit = Game::Parameters().PlayerKitsParams.GetKit(index % 16 < 8 ? index % 16 : 93 + index % 16);
    // Without a kit the figure stays as it was created, and SampleFigures leaves the flat shirt
    // alone too.
    if (!kit) return nullptr;
    vamra::Tshirt shirt;
    shirt.set_type(kit->Id);
    shirt.set_primary_color(kit->DefaultColor.at(0));
    shirt.set_secondary_color(kit->DefaultColor.at(1));
    // A kit needs two colours at least; one with exactly two shows its second again here.
    shirt.set_ternary_color(kit->DefaultColor.back());
    figure.UpdateTshirt(shirt);

    vamra::Kicker kicker;
    kicker.set_race(static_cast<vamra::RaceType>(index % PlayerRenderer::BLEND_SHAPES_TOTAL + 1));
    kicker.set_number(index * 3 + 2);
    kicker.set_rarity(index % 5);
    figure.UpdateAppearance(kicker);
    // The looks vary with the index, but hair and beard are then overwritten, so that the sheet
    // goes through the styles in order.
    tables::Looks looks = tables::AnyLooks(kicker.race(), static_cast<uint32_t>(index) + 1);
    looks.hair = static_cast<tables::HairStyle>(index % tables::Looks::HAIR_STYLES);
    looks.beard = static_cast<tables::BeardStyle>(index % tables::Looks::BEARDS);
    figure.SetLooks(looks);
    return kit;
}

// A figure in every kit, each with its flat picture; every `turned`-th shows his back.
class SampleFigures : public Component {
public:
    void Describe(Description& d) override { d("count", _count)("turned", _turned); }
    void Start() override {
        for (int i = 0; i < _count; ++i) {
            Object& cell = GetObject().AddChild("cell");
            PlayerRenderer& figure = PlayerRenderer::CreateIn(cell);
            // With `turned` at 5 these are the figures 4, 9 and 14. It is a divisor, so it must
            // not be 0.
            if (i % _turned == _turned - 1) figure.Transform().SetLocalEulerAngles({0, 15, 0});
            Object& flat = ContentTemplates().Make("ShirtItem", cell);
            // Anchors and pivot share one corner, so the picture keeps to that corner whatever the
            // cell's size.
            flat.transform.SetAnchors(vec2(0, 1), vec2(0, 1));
            flat.transform.SetPivot({0, 1});
            flat.transform.SetSize(vec2(64));
            if (const tables::Kit* kit = DressSample(figure, i)) flat.Get<BaseShirtItem>()->UpdateShirt(*kit);
        }
    }

private:
    int _count = 16, _turned = 5;
};
const Registered<SampleFigures> registeredSampleFigures("SampleFigures");

// A row for each state, from its start to its end, with the dials that parameters turn at `dial`.
class SampleMotions : public Component {
public:
    void Describe(Description& d) override {
        d("states", _states)("columns", _columns)("yaw", _yaw)("dial", _dial)("step", _step);
    }
    void Start() override {
        const FootballerBody& body = FootballerBody::Get();
        for (size_t row = 0; row < _states.size(); ++row) {
            const FigureState& state = body.motions.Get(_states[row]);
            Motion::Dials dials = state.dials;
            // Dials that no blend uses keep the state's own value.
            for (const FigureState::Blend& blend : state.blends) dials[blend.dial] = _dial;
            for (int column = 0; column < _columns; ++column) {
                Object& man = GetObject().AddChild("man");
                // Columns go to the right and rows down, as the step's y is negative: column 2 of
                // row 1 stands at (3.8, -2.5).
                man.transform.SetLocalPosition(vec3(vec2(column, row) * _step, 0));
                man.transform.SetLocalEulerAngles({0, _yaw, 0});
                PlayerRenderer& figure = man.Add<PlayerRenderer>();
                // The index depends on the row alone, so one and the same man goes through the
                // whole motion. On a sheet of several columns the first row wears kit 3, on a
                // single column kit 0.
                DressSample(figure, static_cast<int>(row) + (_columns == 1 ? 0 : 3));
                // The middle of the column's share of the time: of 12 columns the first shows
                // about 4% of the motion and the last about 96%, and a single column shows the
                // half.
                const float share = (static_cast<float>(column) + .5f) / static_cast<float>(_columns);
                const Stance stance = state.At(state.motion->Seconds() * share, dials);
                // The pose is set once and nothing here moves it on, so the sheet stands still.
                figure.SetPose(stance.Solve(body.skeleton));
                figure.SetFace(stance[Stance::MOUTH].x, 0);
            }
        }
    }

private:
    std::vector<std::string> _states;
    int _columns = 12;
    float _yaw = 110, _dial = .7f;
    vec2 _step{1.9f, -2.5f};
};
const Registered<SampleMotions> registeredSampleMotions("SampleMotions");

}  // namespace
}  // namespace client
