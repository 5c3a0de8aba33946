#pragma once

#include "app/assets/ResourceNames.h"
#include "platform/ui/Image.h"
#include "tables/Rewards.h"

namespace vamra {
class ResourceUpdateList;
class Reward;
}  // namespace vamra

namespace client {

class ResourceHintCreator;
class RewardsHintCreator;
class TovikUIText;
class UniformHintCreator;

// One reward: an icon and an amount. Of the hints that it has, the one that explains it is enabled.
class RewardItem : public Component {
public:
    void Describe(Description& d) override;
    void Init(const tables::ResourcesParameter& reward);

    void Init(vamra::ResourceType type, int64_t value) { Init(tables::ResourcesParameter(type, value)); }
    void ShowGlow(bool shown);  // The light behind the icon, in the reward's colour.
    const Color& GlowColor() const { return _glowColor; }
    Image& Icon() const { return *_icon; }
    TovikUIText& Value() const { return *_value; }

private:
    void InitAsPack(int id, int amount);
    void SetGlow(ResourceNames shape, const Color& color);

    Weak<Image> _icon, _glowImage;
    Color _glowColor;
    Weak<TovikUIText> _value;
    Weak<ResourceHintCreator> _resourceHint;
    Weak<RewardsHintCreator> _rewardsHint;
    Weak<UniformHintCreator> _uniformHint;
};

// Adds a resource to its entry in the list, if there is one; a pack always gets an entry of its own.
void AddUp(std::vector<tables::ResourcesParameter>& list, const tables::ResourcesParameter& reward);

// A row of rewards: resources in the game's usual order, then packs by their ids. What amounts to nothing is left out.
class RewardBox : public Component {
public:
    enum class Packs { Hidden, Shown };
    enum class Order { AsGiven, Sorted };

    void Describe(Description& d) override;

    void Init(std::vector<tables::ResourcesParameter> rewards, Packs packs, Order order = Order::Sorted);
    void Init(const std::vector<tables::LeagueResourceParameter>& rewards, Packs packs);  // Those of the club's league.
    void Init(const vamra::Reward& reward);
    void Init(const vamra::ResourceUpdateList& update);
    void ForEach(const std::function<void(RewardItem&)>& action) const;
    int Count() const { return _count; }

private:
    Weak<RewardItem> _item;  // Switched off, to be cloned.
    std::vector<Weak<RewardItem>> _items;
    int _count = 0;  // The others wait for a longer row.
};

}  // namespace client
