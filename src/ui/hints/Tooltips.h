#pragma once

#include "app/assets/GObjectPoolManager.h"

namespace client {

class TovikUIText;

// A line that floats up and fades: why something cannot be done, or that it was. Nothing where there is no controller.
void ShowTooltip(const std::string& alias, const std::vector<FormatValue>& replacement = {});

class InfoTooltip : public Component, public IPoolObject {
public:
    void Describe(Description& d) override;
    PrefabNames Group() const override { return PrefabNames::InfoTooltip; }
    void Create() override { SetSpeed(1); }

    void SetText(const std::string& alias, const std::vector<FormatValue>& replacement);
    void SetSpeed(float speed);
    TovikUIText& Label() const { return *_label; }

private:
    void OnAnimationEnd();

    Weak<TovikUIText> _label;
};

// Each new tooltip hurries the older ones, and beyond a limit the oldest goes at once. All go with their scene.
class TooltipsController : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_speedCoef, maxTooltipsCount); }
    void Awake() override;

    void ShowTooltip(const std::string& alias, const std::vector<FormatValue>& replacement = {});
    void OnTooltipRemove(InfoTooltip& tooltip);                                   // It goes back to the pool.
    const std::vector<Weak<InfoTooltip>>& Tooltips() const { return _tooltips; }  // Oldest first.

    int maxTooltipsCount = 6;

private:
    void RemoveAll();

    float _speedCoef = 1.5f;
    std::vector<Weak<InfoTooltip>> _tooltips;
};

}  // namespace client
