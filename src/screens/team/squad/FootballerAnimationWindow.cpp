#include "app/Game.h"
#include "model/GameState.h"
#include "model/TutorialController.h"
#include "model/squad/PlayerTeam.h"
#include "platform/time/Changes.h"
#include "platform/ui/CanvasGroup.h"
#include "tables/Parameters.h"
#include "ui/cards/FootballerAnimBtn.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerCell.h"
#include "ui/cards/PlayerHead.h"
#include "ui/cards/ShirtItem.h"
#include "ui/figures/FootballerAtEase.h"
#include "ui/figures/PlayerRenderer.h"
#include "ui/rewards/AnimationWindow.h"
#include "ui/rewards/RewardLight.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StateStyles.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/FlagItem.h"
#include "ui/widgets/SmallWidgets.h"

namespace client {
namespace {

// The presentation's badges sparkle where he has something out of the ordinary.
class TalentAnimationItem : public TalentItem {
public:
    void Describe(Description& d) override {
        TalentItem::Describe(d);
        d.FIELDS(_animationItems);
    }

    void SetTalent(int talent) override {
        TalentItem::SetTalent(talent);
        for (int star = 0; const auto& item : _animationItems)
            item->SetActive(StarLevel(talent, star++, static_cast<int>(_animationItems.size())) > 1);
    }

private:
    std::vector<Weak<Object>> _animationItems;
};

class PerkAnimationItem : public PerkItem {
public:
    void Describe(Description& d) override {
        PerkItem::Describe(d);
        d.FIELDS(_sparkle);
    }

    void SetPerk(PerkLevel perk) override {
        PerkItem::SetPerk(perk);
        _sparkle->SetActive(perk.Second > 1);
    }

private:
    Weak<Object> _sparkle;
};

class PositionAnimationItem : public PositionItem {
public:
    void Describe(Description& d) override {
        PositionItem::Describe(d);
        d.FIELDS(_sparkle);
    }

    void SetPosition(engine::Positions position) override {
        PositionItem::SetPosition(position);
        _sparkle->SetActive(position == engine::Positions::GK);
    }

private:
    Weak<Object> _sparkle;
};

// Presents a footballer who has joined: he steps into the light of his rarity, and what he is follows line by line.
// Arguments: the PlayerPtr, and a FootballerAnimBtn if he is one of several.
class FootballerAnimationWindow : public AnimationWindow {
public:
    void Describe(Description& d) override {
        AnimationWindow::Describe(d);
        d.FIELDS(_position, _combination, _positionName, _playerName, _age, _flagItem, _talent, _levelItem, _perks,
                 _rarity, _avatar, _head, _shirt, _light, _playerHolder, _lines, _profileButton, _greenButtonStyle,
                 _blueButtonStyle, &FootballerAnimationWindow::OpenProfile);
    }

    void Close(bool removeFromStack) override {
        const bool wasOpen = IsActive();
        AnimationWindow::Close(removeFromStack);
        if (wasOpen) TellTutorial();
    }

private:
    using AnimationWindow::InitWindow;
    void InitWindow(const WindowArgs& args) override {
        const auto* player = args.Find<PlayerPtr>(0);
        _player = player ? *player : nullptr;
        if (!_player) return Log(LogLevel::Warning, "args[0] not as Player");
        ShowButtons(args.Find<FootballerAnimBtn>(1));
        ShowPerson();
        ShowLooks();
        Present();
    }

    void ShowButtons(const FootballerAnimBtn* only) {
        const bool goesOn = only && *only == FootballerAnimBtn::ContinueButton;
        _profileButton->SetActive(!only && !IsInTutorial());
        RightButtonText().SetAlias(goesOn ? "continue" : "ok");
        RightButtonStyle->UpdateStyle(goesOn ? _blueButtonStyle : _greenButtonStyle);
    }

    void ShowPerson() {
        _playerName->SetText(Literal(_player->FullName()));
        _age->Format(_player->Age());
        _position->SetPosition(_player->Position());
        _combination->SetPosition(_player->CombinationPosition());
        _positionName->SetAlias("hint_" + base::ToText(_player->Position()));
        _flagItem->SetFlagID(_player->CountryId());
        _talent->SetTalent(_player->Talent());
        _levelItem->SetPlayer(*_player);
        _levelItem->SetBest11Mark(ContainInBest11(_player->PlayerId(), Game::State().Team().TeamList()));
        _rarity->SetRarity(_player->RarityId());
        _perks->GetObject().Parent()->SetActive(_perks->UpdatePerks(*_player, false));
    }

    void ShowLooks() {
        if (!_renderer) _renderer = &PlayerRenderer::CreateIn(_playerHolder->GetObject());
        _renderer->Transform().SetLocalScale(vec3(.84f));  // Room for his raised arms.
        const vamra::Tshirt& kit = Game::State().Team().GetTshirt(_player.get());
        _renderer->UpdateTshirt(kit);
        _renderer->UpdateAppearance(_player->Kicker());
        _avatar->SetSprite(RarityBackground(_player->RarityId(), RarityGround::Avatar));
        _head->Setup(_player->Kicker());
        _shirt->UpdateShirt(kit);
        _light->SetColor(RarityColor(_player->RarityId()));
        if (!_objectsEnabler) _objectsEnabler.emplace(_light->GetObject());
        if (const auto* row = Game::Parameters().PlayersProgress.GetPlayerRarityById(_player->RarityId()))
            _objectsEnabler->SetupObjects(row->ShowObjects, row->HideObjects);
    }

    void Present() {
        Tween& show = NewSequence();
        _playerHolder->SetAlpha(0);
        show.Pause(.15).Call([this] {
            PlaySound(ResourceNames::RewardSound, &GetObject());
            _light->Burst();
            Weak(_renderer->Get<FootballerAtEase>())->Perform("Goal Happy Stand 0");
            if (_player->RarityId() > 1) _light->Confetti();
        });
        show.Append(FadeTo(*_playerHolder, 1, .35));
        for (const auto& line : _lines) {
            line->SetAlpha(0);
            if (!line->GetObject().IsActive()) continue;
            show.Append(FadeTo(*line, 1, .18));
            if (_talent->GetObject().Parent() == &line->GetObject()) Pop(show, _talent->GetObject());
            if (_perks->GetObject().Parent() == &line->GetObject()) Pop(show, _perks->GetObject());
        }
        show.Call(TellTutorial);
    }

    // One after the other.
    static void Pop(Tween& show, const Object& row) {
        for (const auto& item : row.Children()) {
            item->transform.SetLocalScale(vec3(1));
            if (!item->IsActive()) continue;
            show.Append(ScaleTo(item->transform, vec3(1.35f), .05)).Append(ScaleTo(item->transform, vec3(1), .06));
        }
    }

    static void TellTutorial() {
        if (!IsTutorialComplete()) Tutor().OnFootballerPackOpen();
    }

    void OpenProfile() {
        const PlayerPtr player = _player;  // The next of a queue may take this window over.
        Close(true);
        PlayerProfileWindowBuilder::Open(PlayerCellType::Team, player);
    }

    Weak<PositionItem> _position, _combination;
    Weak<TovikUIText> _playerName, _positionName, _age;
    Weak<FlagItem> _flagItem;
    Weak<TalentItem> _talent;
    Weak<PlayerLevelItem> _levelItem;
    Weak<PerksItem> _perks;
    Weak<RarityItem> _rarity;
    Weak<platform::Image> _avatar;
    Weak<PlayerHead> _head;
    Weak<BaseShirtItem> _shirt;
    Weak<RewardLight> _light;
    Weak<CanvasGroup> _playerHolder;
    std::vector<Weak<CanvasGroup>> _lines;
    Weak<Object> _profileButton;
    const ButtonStyle *_greenButtonStyle = nullptr, *_blueButtonStyle = nullptr;

    Weak<PlayerRenderer> _renderer;
    std::optional<ObjectsEnabler> _objectsEnabler;
    PlayerPtr _player;
};

const Components<TalentAnimationItem, PerkAnimationItem, PositionAnimationItem, FootballerAnimationWindow>
    registeredPresentation;

}  // namespace
}  // namespace client
