#pragma once

#include "platform/ui/Image.h"

namespace tables {
struct Pack;
struct ShopPack;
struct SponsorPack;
}  // namespace tables

namespace client {

struct ColorStyle;
class RewardBox;
class RewardsHintCreator;
class TalentItem;
class TovikUIText;
class UIColorStyle;

// What a pack gives for sure and by chance. Each box shares its parent with its heading, and both go when it is empty.
class UIResourceRewards : public Component {
public:
    void Describe(Description& d) override;
    void Init(const tables::Pack& pack, int leagueId);  // -1: the club's.

private:
    Weak<RewardBox> _guaranteedRewards, _possibleRewards;
};

// All that a pack holds: its footballer's rarity and talent, and its resources.
class UIPackRewards : public Component {
public:
    void Describe(Description& d) override;

    void Setup(const tables::ShopPack& pack, int leagueId, bool withMaxTalent);
    void Setup(const tables::SponsorPack& pack, int leagueId);
    void SetupManagerPack();

private:
    Weak<Object> _footballer, _rarityRange;
    Weak<TovikUIText> _playerTxt, _minRarityTxt, _maxRarityTxt;
    const ColorStyle* _playerTxtRarityStyle = nullptr;
    Weak<UIColorStyle> _minRarityStyle, _maxRarityStyle;
    Weak<TalentItem> _minTalentItem, _maxTalentItem;
    Weak<UIResourceRewards> _resourceRewards;
};

// A pack as a prize: icon, name and the least talent in it.
class TournamentShopPackRewardItem : public Component {
public:
    void Describe(Description& d) override;
    void Init(const tables::ShopPack* pack);  // None: it hides.

private:
    Weak<TovikUIText> _nameText;
    Weak<TalentItem> _talentItem;
    Weak<Image> _packIcon;
    Weak<RewardsHintCreator> _hintCreator;
};

}  // namespace client
