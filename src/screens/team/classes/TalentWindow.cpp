#include "app/Game.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/time/Changes.h"
#include "tables/Parameters.h"
#include "tables/Rows.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerHead.h"
#include "ui/cards/ShirtItem.h"
#include "ui/rewards/RewardLight.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/Popups.h"

namespace client {
namespace {

// What a talent or rarity master class has made of him. Arguments: the PlayerPtr, the vamra::MasterClassType.
class TalentWindow : public PopupInfoWindow {
public:
    void Describe(Description& d) override {
        PopupInfoWindow::Describe(d);
        d.FIELDS(_talentStars, _rarityItem, _topPointsText, _descriptionText, _avatar, _head, _shirt, _light);
    }

    using PopupInfoWindow::Open;
    void Open(const WindowArgs& args) override {
        PopupInfoWindow::Open(args);
        const Player& player = *args.Get<PlayerPtr>(0);
        const bool isTalent = args.Get<vamra::MasterClassType>(1) == vamra::TALENT_TRAINING;
        if (_arrival) _arrival->Complete();
        _avatar->SetSprite(RarityBackground(player.RarityId(), RarityGround::Avatar));
        _head->Setup(player.Kicker());
        _shirt->UpdateShirt(Game::State().Team().GetTshirt(&player));
        _talentStars->GetObject().SetActive(isTalent);
        _rarityItem->GetObject().SetActive(!isTalent);
        _topPointsText->GetObject().SetActive(false);
        isTalent ? InitTalent(player) : InitRarity(player);
    }

    void ReOpen(const WindowArgs& args) override { Open(args); }

private:
    void InitTalent(const Player& player) {
        PopupHeader->SetAlias("new_talent_title");
        _descriptionText->SetAlias("new_talent_descr");
        _descriptionText->Format(Literal(player.LastName()), player.MaxLevelCurrent());
        _talentStars->SetTalent(player.Talent());
        _light->SetColor(NamedColor("gold"));
        const auto& stars = _talentStars->GetObject().Children();
        Animate(stars[static_cast<size_t>(std::max(player.Talent() - 1, 0)) % stars.size()]->transform);
    }

    void InitRarity(const Player& player) {
        const tables::Parameters& all = Game::Parameters();
        PopupHeader->SetAlias("mc_rarity_upgrade");
        _descriptionText->SetAlias("mc_rarity_upgrade_perks");
        _descriptionText->Format(Literal(player.LastName()), player.MaxPerksCount());
        _rarityItem->SetRarity(player.RarityId());
        _light->SetColor(RarityColor(player.RarityId()));
        Animate(_rarityItem->Transform());
        const auto* row = tables::FindRow(all.MasterClassParameters.Trainings.RarityTraining.Training,
                                          &tables::Training::NewRarity, player.RarityId());
        const auto& bonuses = all.PlayersProgress.BonusForRarity;
        const int gain = row ? tables::Entry(bonuses, row->NewRarity) - tables::Entry(bonuses, row->Rarity) : 0;
        _topPointsText->GetObject().SetActive(gain >= 1);
        _topPointsText->Format(gain);
    }

    void Animate(RectTransform& news) {
        _arrival = StartTween(*this, Tween());
        _arrival->Append(ScaleTo(news, vec3(1.8f), .35)).Append(ScaleTo(news, vec3(1), .2));
        _arrival->Call([this] { _light->Burst(); });
    }

    Weak<TalentItem> _talentStars;
    Weak<RarityItem> _rarityItem;
    Weak<TovikUIText> _topPointsText, _descriptionText;
    Weak<platform::Image> _avatar;
    Weak<PlayerHead> _head;
    Weak<BaseShirtItem> _shirt;
    Weak<RewardLight> _light;
    TweenId _arrival;
};

const Registered<TalentWindow> registeredTalentWindow("TalentWindow");

}  // namespace
}  // namespace client
