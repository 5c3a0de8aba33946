#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/text/Localization.h"
#include "matchui/MatchSides.h"
#include "matchui/overlay/MatchEventContainer.h"
#include "platform/animation/Animator.h"
#include "platform/ui/Image.h"
#include "platform/ui/Layout.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerHead.h"
#include "ui/cards/ShirtItem.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "viewer/playback/FootballerPuppet.h"

namespace client {
namespace {

const Player& AsPlayer(const engine::FootballerPtr& footballer) { return dynamic_cast<const Player&>(*footballer); }

void ShowStrength(PlayerLevelItem& badge, const Player& player) {
    badge.SetPlayer(player);
    badge.SetBest11Mark(ContainInBest11(player.PlayerId(), TeamOf(player.TeamType()).TeamList()));
}

// A goal, a card or an injury.
class PlayerEventPlate : public MatchEventPlate {
public:
    void Describe(Description& d) override {
        d.FIELDS(_nameLabel, _numberLabel, _levelLabel, _caption, _captionStyle, _rarity, _mark, _talentItem,
                 _goalsContainer, _playerHead, _playerShirt);
    }

    void Init(const engine::GameEvent& event) override {
        const Player& player = AsPlayer(event.As<engine::FootballerEventParams>()->Footballer);
        _numberLabel->SetText(Format("#{0}", player.Number()));
        _nameLabel->SetText(Literal(player.FullName()));
        ShowStrength(*_levelLabel, player);
        _rarity->SetSprite(RarityBackground(player.RarityId(), RarityGround::Avatar));
        _talentItem->SetTalent(player.Talent());
        _playerShirt->UpdateShirt(FootballerPuppet::GetTShirt(&player));
        _playerHead->Setup(player.Kicker());
        ShowCaption(event);

        const bool isGoal =
            event.EventType == engine::GameEventType::GOAL && KindOf(event) != engine::GameEventType::AUTOGOAL;
        _mark->GetObject().SetActive(!isGoal);
        _mark->SetSprite(EventIcon(event));
        if (isGoal) ShowGoals(event.As<engine::GoalEventParams>()->GoalsScored);
    }

private:
    void ShowCaption(const engine::GameEvent& event) {
        using enum engine::GameEventType;
        constexpr std::tuple<engine::GameEventType, const char*, const char*> CAPTIONS[] = {
            {GOAL, "event_goal", "Good"},
            {PENALTY_GOAL, "event_penalty", "Good"},
            {AUTOGOAL, "event_own_goal", "Good"},
            {YELLOW_CARD, "event_yellow_card", "Warning"},
            {SECOND_YELLOW_CARD, "event_second_yellow_card", "Bad"},
            {RED_CARD, "event_red_card", "Bad"},
            {MINOR_INJURY, "event_light_injury", "Warning"},
            {SERIUOS_INJURY, "event_heavy_injury", "Bad"},
        };
        for (const auto& [kind, key, style] : CAPTIONS) {
            if (kind != KindOf(event)) continue;
            _caption->SetText(Localization::Get(key).String + "  " + MinuteOf(event));
            _captionStyle->SetCurStyleName(style);
        }
    }

    // A ball for each of his goals, smaller the more there are.
    void ShowGoals(int goals) {
        constexpr int ROOM_FOR_BALLS = 9, IN_TWO_ROWS = 4;
        const int balls = std::clamp(goals, 1, ROOM_FOR_BALLS);
        if (balls > 1) _goalsContainer->Get<GridLayout>()->SetCell(vec2(balls > IN_TWO_ROWS ? 30 : 44));
        for (int ball = 0; ball < balls; ++ball) {
            auto* animator = Game::AssetsManager().AddObject<Animator>(PrefabNames::GoalBall, *_goalsContainer);
            if (animator && ball == 0) animator->Play("Goal");
        }
    }

    Weak<TovikUIText> _nameLabel, _numberLabel, _caption;
    Weak<UIColorStyle> _captionStyle;
    Weak<PlayerLevelItem> _levelLabel;
    Weak<Image> _rarity, _mark;
    Weak<TalentItem> _talentItem;
    Weak<Object> _goalsContainer;
    Weak<PlayerHead> _playerHead;
    Weak<BaseShirtItem> _playerShirt;
};

class SubstitutionEventPlate : public MatchEventPlate {
public:
    void Describe(Description& d) override {
        d.FIELDS(_outNameLabel, _outLevelItem, _outPosition, _inNameLabel, _inLevelItem, _inPosition);
    }

    void Init(const engine::GameEvent& event) override {
        const auto* change = event.As<engine::SubstitutionEventParams>();
        if (!change) return;
        Show(AsPlayer(change->Footballer), *_outNameLabel, *_outLevelItem, *_outPosition);
        Show(AsPlayer(change->Substitute), *_inNameLabel, *_inLevelItem, *_inPosition);
    }

private:
    static void Show(const Player& player, TovikUIText& name, PlayerLevelItem& level, PositionItem& position) {
        name.SetText(Literal(player.FullName()));
        position.SetPosition(player.Position());
        ShowStrength(level, player);
    }

    Weak<TovikUIText> _outNameLabel, _inNameLabel;
    Weak<PlayerLevelItem> _outLevelItem, _inLevelItem;
    Weak<PositionItem> _outPosition, _inPosition;
};

const Components<PlayerEventPlate, SubstitutionEventPlate> registeredSubstitutionEventPlate;

}  // namespace
}  // namespace client
