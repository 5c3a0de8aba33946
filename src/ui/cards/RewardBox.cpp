#include "ui/cards/RewardBox.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "model/Formats.h"
#include "model/GameRules.h"
#include "model/ResourceTexts.h"
#include "protocol/ClubResources.h"
#include "tables/Parameters.h"
#include "ui/hints/RewardHints.h"
#include "ui/hints/TextHint.h"
#include "ui/rewards/RewardLight.h"
#include "ui/text/TovikUIText.h"

#include <vamra.pb.h>

namespace client {

namespace {
const Components<RewardItem, RewardBox> registeredRewardBox;

bool ComesBefore(const tables::ResourcesParameter& a, const tables::ResourcesParameter& b) {
    if (a.IsResourceType() != b.IsResourceType()) return a.IsResourceType();
    return a.IsResourceType() ? ResourceTypeCompare(a.ResourceType(), b.ResourceType()) < 0 : a.Amount < b.Amount;
}
}  // namespace

void RewardItem::Describe(Description& d) {
    d("_icon", _icon)("_value", _value).Optional("_glowImage", _glowImage).Optional("_resourceHint", _resourceHint);
    d.Optional("_rewardsHint", _rewardsHint).Optional("_uniformHint", _uniformHint);
}

void RewardItem::Init(const tables::ResourcesParameter& reward) {
    for (HintCreator* hint : std::array<HintCreator*, 3>{_resourceHint.Get(), _rewardsHint.Get(), _uniformHint.Get()})
        if (hint) hint->HintEnabled = false;
    if (!reward.IsResourceType()) return InitAsPack(static_cast<int>(reward.Amount), reward.PackAmount);

    const tables::Range range = reward.ResourceRange();
    _value->SetText(range.IsEmpty() ? ToStringNumber(reward.Amount)
                                    : ToStringNumber(range.Min) + "-" + ToStringNumber(range.Max));
    _icon->SetSprite(GetResourceIconBig(reward.ResourceType()));
    SetGlow(IsContract(reward.ResourceType()) ? ResourceNames::GlowSquare : ResourceNames::GlowRound,
            ResourceColor(reward.ResourceType()));
    if (!_resourceHint) return;
    _resourceHint->SetResourceType(reward.ResourceType());
    _resourceHint->HintEnabled = true;
}

void RewardItem::InitAsPack(int id, int amount) {
    const tables::ShopPack* pack = Game::Parameters().PacksParameters.GetShopPack(id);
    if (!pack) {
        Log(LogLevel::Error, Format("ShopPack id:{0} == null", id));
        return GetObject().SetActive(false);
    }
    _icon->SetSprite(Game::AssetsManager().GetSprite(ResourceNames::ShopPackDir, pack->PackIconSprite()));
    _value->SetText(ToText(amount));
    SetGlow(ResourceNames::GlowSquare, PackColor(pack->PackIcon));
    if (pack->Prize.AdditionalKit > 0 && _uniformHint) {
        _uniformHint->Data.KitId = pack->Prize.AdditionalKit;
        _uniformHint->HintEnabled = true;
    } else if (_rewardsHint) {
        _rewardsHint->Data.PackID = id;
        _rewardsHint->Data.LeagueID = CurrentLeague();
        _rewardsHint->HintEnabled = true;
    }
}

void RewardItem::SetGlow(ResourceNames shape, const Color& color) {
    _glowColor = color;
    if (!_glowImage) return;
    _glowImage->SetSprite(Game::AssetsManager().GetSprite(shape));
    _glowImage->SetColor(color.WithAlpha(_glowImage->GetColor().a));
}

void RewardItem::ShowGlow(bool shown) {
    if (_glowImage) _glowImage->GetObject().SetActive(shown);
}

void AddUp(std::vector<tables::ResourcesParameter>& list, const tables::ResourcesParameter& reward) {
    const auto same = std::ranges::find(list, reward.Type, &tables::ResourcesParameter::Type);
    if (reward.IsResourceType() && same != list.end())
        same->Amount += reward.Amount;
    else
        list.push_back(reward);
}

void RewardBox::Describe(Description& d) { d.FIELDS(_item); }

void RewardBox::Init(std::vector<tables::ResourcesParameter> rewards, Packs packs, Order order) {
    std::erase_if(rewards, [packs](const tables::ResourcesParameter& reward) {
        return reward.IsResourceType() ? reward.ResourceRange().IsEmpty() && reward.Amount < 1 : packs == Packs::Hidden;
    });
    if (order == Order::Sorted) std::ranges::stable_sort(rewards, ComesBefore);
    _count = static_cast<int>(rewards.size());
    while (_items.size() < rewards.size())
        _items.emplace_back(_item->GetObject().CloneInto(GetObject()).Get<RewardItem>());
    for (size_t i = 0; i < _items.size(); ++i) {
        _items[i]->GetObject().SetActive(i < rewards.size());
        if (i < rewards.size()) _items[i]->Init(rewards[i]);
    }
}

void RewardBox::Init(const vamra::Reward& reward) {
    vamra::Reward given = reward;
    std::vector<tables::ResourcesParameter> gains;
    for (const protocol::ResourceFields& fields : protocol::AllResources())
        if (fields.inReward) gains.emplace_back(fields.type, fields.inReward(given)->delta());
    Init(std::move(gains), Packs::Hidden, Order::Sorted);
}

void RewardBox::Init(const vamra::ResourceUpdateList& update) {
    std::vector<tables::ResourcesParameter> gains;
    for (const vamra::ResourceUpdate& one : update.resource_updates()) gains.emplace_back(one.type(), one.delta());
    Init(std::move(gains), Packs::Hidden);
}

void RewardBox::ForEach(const std::function<void(RewardItem&)>& action) const {
    for (int i = 0; i < _count; ++i) action(*_items[static_cast<size_t>(i)]);
}

void RewardBox::Init(const std::vector<tables::LeagueResourceParameter>& rewards, Packs packs) {
    std::vector<tables::ResourcesParameter> own;
    for (const auto& reward : rewards)
        if (reward.League == CurrentLeague() || reward.League == tables::EVERY_LEAGUE) own.push_back(reward);
    Init(std::move(own), packs);
}

}  // namespace client
