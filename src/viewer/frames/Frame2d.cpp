#include "viewer/frames/Frame2d.h"

#include "model/squad/Player.h"

namespace client {

const engine::Footballer* RefereePlayer() {
    static const Player referee([] {
        auto kicker = std::make_shared<vamra::Kicker>();
        kicker->mutable_skill();
        kicker->set_race(static_cast<vamra::RaceType>(1));
        for (const int part : {1, 4, 28, 3, 19, 1}) kicker->add_head_parts(part);
        return kicker;
    }());
    return &referee;
}

UnitInfo2d::UnitInfo2d(const engine::UnitInfo& source)
    : Coords(ToVector(source.Coords)), State(source.State), Stamina(static_cast<float>(source.Stamina)),
      Sight(ToVector(source.Sight)) {}

Frame2d::Frame2d(std::shared_ptr<const engine::Frame> source)
    : FrameSource(std::move(source)), BallCoords2d(ToVector(FrameSource->ballCoords)),
      BallSpin(ToVector(FrameSource->ballSpin)), Focus(BallCoords2d) {
    FootballersInfo.Reserve(FrameSource->FootballersInfo.size() + 1);
    for (const auto& [footballer, info] : FrameSource->FootballersInfo)
        FootballersInfo.Add(footballer, UnitInfo2d(info));
    FootballersInfo.Add(RefereePlayer(), UnitInfo2d(FrameSource->refereeInfo));
}

}  // namespace client
