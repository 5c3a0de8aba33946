#include "platform/scene/Scenes.h"
#include "playtest/Sight.h"
#include "playtest/Walk.h"

// Steps for walks in which many matches are only a way to a prize.
namespace client::playtest {
namespace {

// From the kick-off back to the main scene: skips each time, or watches it, and takes whatever leads on.
const Verb playOutVerb("play-out", [](Stage& stage, const Line& line) {
    constexpr double PATIENCE = 1200;
    const bool watches = line.Count() > 0 && line.Word(1) == "watching";
    const auto isInMain = [] { return Game::World().Shared<Scenes>().ActiveName() == "Main"; };
    if (!stage.RunUntil([&] { return !isInMain(); }, 10)) throw std::runtime_error("no match begins");
    for (const double end = stage.Seconds() + PATIENCE; !isInMain(); stage.Run(1, watches ? .25 : Stage::FRAME)) {
        if (stage.Seconds() > end) throw std::runtime_error("the match doesn't end");
        for (const char* name : {"rightButton", "TeamBuilder/btnSecond", "continue", "skipButton"}) {
            if (watches && name == std::string_view("skipButton")) break;
            const std::vector<Object*> found = FindNamed(name);
            const auto point = found.empty() || IsDisabled(*found[0]) ? std::nullopt : ReachablePoint(*found[0]);
            if (!point) continue;
            stage.Click(*point);
            break;
        }
    }
    stage.Run(1);
});

// Presses on through a series of reward windows, until the named thing can be pressed.
const Verb collectVerb("collect", [](Stage& stage, const Line& line) {
    constexpr double PATIENCE = 90;
    const auto reachable = [](const std::string& name) {
        const std::vector<Object*> found = FindNamed(name);
        return found.empty() ? std::nullopt : ReachablePoint(*found[0]);
    };
    stage.Run(1);
    for (const double end = stage.Seconds() + PATIENCE; !reachable(line.Word(1)); stage.Run(1)) {
        if (stage.Seconds() > end) throw std::runtime_error(line.Word(1) + " doesn't come back");
        if (!CutPack(stage))
            stage.Click(reachable("rightButton").value_or(reachable("done").value_or(stage.Size() * .5f)));
    }
});

// "strength 200": every footballer gets this level, and skills to match. Then a restart.
const Verb strengthVerb("strength", [](Stage& stage, const Line& line) {
    const int level = static_cast<int>(line.Number(1));
    const auto scale = [level](vamra::Skill& skill, int formerLevel) {
        const auto& fields = *skill.GetReflection();
        for (int i = 0; i < skill.GetDescriptor()->field_count(); ++i)
            if (const auto* field = skill.GetDescriptor()->field(i); field->cpp_type() == field->CPPTYPE_INT32)
                fields.SetInt32(&skill, field, std::max(1, fields.GetInt32(skill, field) * level / formerLevel));
    };
    stage.game.Change([&](server::Request& request) {
        for (vamra::Kicker& kicker : *request.details.mutable_kickers()) {
            for (vamra::Skill* skill : {kicker.mutable_skill(), kicker.mutable_base_skill()})
                scale(*skill, kicker.level());
            kicker.set_level(level);
        }
    });
    stage.Restart();
});

// "fit 10": all but the last so many are injured for a day. Then a restart.
const Verb fitVerb("fit", [](Stage& stage, const Line& line) {
    stage.game.Change([fit = line.Number(1)](server::Request& request) {
        for (int i = 0; i < request.details.kickers_size() - fit; ++i) {
            request.details.mutable_kickers(i)->set_injury(vamra::HEAVY);
            request.details.mutable_kickers(i)->set_injury_update_time(request.now + 24 * 3600 * 1000);
        }
    });
    stage.Restart();
});

}  // namespace
}  // namespace client::playtest
