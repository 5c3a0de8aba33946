#include "ui/rewards/PackItem.h"

#include "app/Game.h"
#include "app/Routiner.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "base/Random.h"
#include "model/CurrentRows.h"
#include "model/GameState.h"
#include "model/quests/QuestsManager.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/rewards/RewardLight.h"
#include "ui/text/Durations.h"

#include <vamra.pb.h>

#include <numbers>

namespace client {

static const Components<ShopPackItem, ManagerPackItem> registeredManagerPackItem;

void BasePackItem::Describe(Description& d) {
    d.FIELDS(_figure, _spineImage, _top, _body, _sparks);
    d.Optional("_infoIcon", _infoIcon)("_disableForPackOpenAnimation", _disableForPackOpenAnimation);
}

void BasePackItem::OnDisable() {
    if (_idle) _idle->Stop();
}

void BasePackItem::SetIdleAnimationActive(bool active) {
    _idleActive = active;
    _sparks->GetObject().SetActive(active);
    if (_idle) _idle->Stop();
    _figure->SetAnchoredPosition(vec2(0));
    _figure->SetLocalEulerAngles(vec3(0));
    if (!active || !IsEnabled()) return;
    const auto sway = [this](float angle) {
        _figure->SetAnchoredPosition({0, 7 * std::sin(2 * angle)});
        _figure->SetLocalEulerAngles({0, 0, 1.5f * std::sin(angle)});
    };
    _idle = StartTween(*this,
                       Change(0.f, 2 * std::numbers::pi_v<float>, RandomNumber(5.5f, 7), sway).By(Ease::LINEAR).Loop());
}

void BasePackItem::ShowPack(const tables::ShopPack& pack) {
    const SpriteRef foil = Game::AssetsManager().GetSprite(ResourceNames::ShopPackDir, pack.PackIconSprite());
    for (const auto& image : {_spineImage, _top, _body}) image->SetSprite(foil);
    _color = PackColor(pack.UIStyle);
    _sparks->SetColor(_color);
}

void BasePackItem::InitForOpenPack() {
    SetIdleAnimationActive(false);
    for (const auto& decoration : _disableForPackOpenAnimation) decoration->SetActive(false);
    _spineImage->GetObject().SetActive(false);
    for (const auto& piece : {_top, _body}) piece->GetObject().SetActive(true);
}

void ShopPackItem::Describe(Description& d) {
    BasePackItem::Describe(d);
    d.FIELDS(_topBadge, _topBadgeText, _timeBadge, _timerValueText, _talentItem);
}

void ShopPackItem::OnDisable() {
    BasePackItem::OnDisable();
    Game::Routiner().RemoveOnTimerTick(this);
}

void ShopPackItem::Init(const tables::ShopPack& pack) {
    ShowPack(pack);
    _talentItem->GetObject().SetActive(pack.Prize.KickersCount > 0);
    if (pack.Prize.KickersCount > 0) _talentItem->SetTalent(GetMinTalent(pack.Prize));
}

void ShopPackItem::Init(PromoManager::Promo packPromo) {
    _packPromo = std::move(packPromo);
    Init(_packPromo->Pack());
    const std::string& label = _packPromo->Label();
    _topBadge->SetActive(!label.empty() || _packPromo->PackParam.Value > 0);
    _topBadgeText->SetAlias(label.empty() ? "profit_value" : label);
    if (label.empty()) _topBadgeText->Format(std::lround(_packPromo->PackParam.Value * 100));
    _timeBadge->SetActive(true);
    OnTimer();
    Game::Routiner().RemoveOnTimerTick(this);
    Game::Routiner().AddOnTimerTick(this, &ShopPackItem::OnTimer);
}

void ShopPackItem::InitForReward(const tables::ShopPack& pack) {
    Init(pack);
    SetIdleAnimationActive(false);
    _infoIcon->GetObject().SetActive(false);
}

void ShopPackItem::OnTimer() { ShowTime(*_timerValueText, _packPromo->TimeLeft()); }

void ManagerPackItem::Describe(Description& d) {
    BasePackItem::Describe(d);
    d.FIELDS(_packNameText, _timerValueText, _counterText, _timeBadge, _counterBadge);
}

void ManagerPackItem::OnDisable() {
    BasePackItem::OnDisable();
    Game::ServerEventSystem().Remove(this);
    Game::Routiner().RemoveOnTimerTick(this);
}

void ManagerPackItem::Init() {
    ShowPack(Game::Parameters().PacksParameters.ManagerPack);
    Game::ServerEventSystem().Remove(this);
    Game::ServerEventSystem().Add({ServerCmd::QuestChangeEvent, ServerCmd::CollectManagerPack}, this,
                                  &ManagerPackItem::UpdatePack);
    UpdatePack();
}

void ManagerPackItem::InitForOpenPack() {
    ShowPack(Game::Parameters().PacksParameters.ManagerPack);
    BasePackItem::InitForOpenPack();
}

void ManagerPackItem::UpdatePack() {
    const QuestsManager& quests = Game::State().Quests();
    const bool inProgress = quests.DailyQuestsRewardedCount() < quests.DailyQuestsTotalCount();
    const bool collected = !inProgress && quests.DailyPackWithdraw(), ready = !inProgress && !collected;
    _packNameText->Format(Game::ClubInfo().manager_level());
    _counterBadge->SetActive(inProgress);
    _counterText->Format(quests.DailyQuestsRewardedCount(), quests.DailyQuestsTotalCount());
    _timeBadge->SetActive(collected);
    _spineImage->SetColor(ready ? Color() : Color{.6f, .64f, .7f, 1});
    _spineImage->SetMaterial(collected ? Material::Grey : Material::Usual);
    SetIdleAnimationActive(ready);
    Game::Routiner().RemoveOnTimerTick(this);
    if (!collected) return;
    OnTimer();
    Game::Routiner().AddOnTimerTick(this, &ManagerPackItem::OnTimer);
}

void ManagerPackItem::OnTimer() { _timerValueText->Format(DurationText(Game::State().Quests().DailyQuestsTimeLeft())); }

}  // namespace client
