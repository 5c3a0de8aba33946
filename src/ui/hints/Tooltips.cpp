#include "ui/hints/Tooltips.h"

#include "app/Game.h"
#include "platform/animation/Animator.h"
#include "platform/input/PointerEvents.h"
#include "platform/scene/Scenes.h"
#include "ui/text/TovikUIText.h"

namespace client {

namespace {
// Shows a tooltip when its object is clicked.
class TooltipCreator : public Component, public PointerClickHandler {
public:
    void Describe(Description& d) override { d.FIELDS(Alias); }
    void OnPointerClick(PointerEventData&) override { ShowTooltip(Alias); }

    std::string Alias;
};

const Components<TooltipCreator, InfoTooltip, TooltipsController> registeredTooltipsController;
}  // namespace

void ShowTooltip(const std::string& alias, const std::vector<FormatValue>& replacement) {
    if (Game::TooltipsController) Game::TooltipsController->ShowTooltip(alias, replacement);
}

void InfoTooltip::Describe(Description& d) { d.FIELDS(_label, &InfoTooltip::OnAnimationEnd); }

void InfoTooltip::SetText(const std::string& alias, const std::vector<FormatValue>& replacement) {
    _label->SetAlias(alias);
    if (!replacement.empty()) _label->FormatWith({replacement.begin(), replacement.end()});
}
void InfoTooltip::SetSpeed(float speed) { Weak(Get<Animator>())->SetSpeed(speed); }
void InfoTooltip::OnAnimationEnd() { Game::TooltipsController->OnTooltipRemove(*this); }

void TooltipsController::Awake() {
    Game::TooltipsController = this;
    GetWorld().Shared<Scenes>().OnLoaded.Add(this, &TooltipsController::RemoveAll);
}

void TooltipsController::ShowTooltip(const std::string& alias, const std::vector<FormatValue>& replacement) {
    if (!_tooltips.empty() && std::ssize(_tooltips) >= maxTooltipsCount) OnTooltipRemove(*_tooltips.front());
    for (const auto& older : _tooltips) older->SetSpeed(_speedCoef);
    if (auto* made = Game::GOPool->PopOrCreate<InfoTooltip>(PrefabNames::InfoTooltip, GetObject())) {
        made->SetText(alias, replacement);
        _tooltips.emplace_back(made);
    }
}

void TooltipsController::OnTooltipRemove(InfoTooltip& tooltip) {
    std::erase(_tooltips, Weak(&tooltip));
    if (!Game::GOPool->Push(tooltip)) Log(LogLevel::Info, "InfoTooltip FailedPush");
}

void TooltipsController::RemoveAll() {
    while (!_tooltips.empty()) OnTooltipRemove(*_tooltips.back());
}

}  // namespace client
