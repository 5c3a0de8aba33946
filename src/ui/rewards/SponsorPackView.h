#pragma once

#include "platform/ui/Image.h"

namespace vamra {
class SponsorPack;
}

namespace client {

class UIColorStyle;

std::string SponsorAlias(const vamra::SponsorPack& pack);      // The firm's name; empty if the tables don't know it.
std::string SponsorRankAlias(const vamra::SponsorPack& pack);  // From local to global.
Color SponsorColor(const vamra::SponsorPack& pack);

// The picture of a sponsor's pack.
class SponsorPackView : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_picture); }
    void Init(const vamra::SponsorPack& pack);

private:
    Weak<Image> _picture;
};

// A mark for each step of a sponsor's rarity; the highest has a single one, in its colour.
class PackRarity : public Component {
public:
    void Describe(Description& d) override;
    void SetRarity(int rarity);

private:
    std::vector<Weak<UIColorStyle>> _rarityImages;
};

// PrefabNames::SponsorPackWindow, which is opened with the vamra::SponsorPack.
class ISponsorPackWindow {
public:
    virtual ~ISponsorPackWindow() = default;
    Event<> OnPackBoost;  // Just before the request. Closing drops the listeners.
};

}  // namespace client
