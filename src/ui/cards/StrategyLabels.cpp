#include "ui/cards/StrategyLabels.h"

#include "app/text/LocaleString.h"
#include "model/GameRules.h"
#include "ui/text/TovikUIText.h"

#include <team.pb.h>

namespace client {

static const Registered<StrategyLabels> registeredStrategyLabels("StrategyLabels");

void StrategyLabels::Describe(Description& d) { d.FIELDS(_formation, _tactics, _passes, _gameStyle, _pressing); }

void StrategyLabels::Show(const std::string& scheme, const vamra::Strategy& strategy) {
    const auto show = [](TovikUIText& label, const std::string& key) {
        key.empty() ? label.SetText("-") : label.SetAlias(key);
    };
    _formation->SetText(Literal(scheme));
    show(*_tactics, GetGeneralTacticAlias(static_cast<float>(strategy.general_tactic())));
    show(*_passes, GetPassesStyleAlias(strategy.pass_style()));
    show(*_gameStyle, GetTacticStyleAlias(strategy.play_style()));
    show(*_pressing, strategy.pressing() ? "on" : "off");
}

void StrategyLabels::ShowUnknown() {
    for (const auto& label : {_formation, _tactics, _passes, _gameStyle, _pressing}) label->SetText("-");
}

}  // namespace client
