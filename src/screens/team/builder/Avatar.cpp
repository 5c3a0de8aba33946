#include "screens/team/builder/Avatar.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/TutorialController.h"
#include "model/squad/PlayerTeam.h"
#include "screens/team/builder/BuilderRoles.h"
#include "screens/team/builder/TeamBuilder.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerHead.h"
#include "ui/cards/ShirtItem.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"

namespace client {

namespace {
constexpr float GLIDE_SPEED = 18, LIFTED_SCALE = 1.18f, SWAP_TARGET_SCALE = .84f;

// Lets a placed avatar be dragged, and others be dropped on it.
class AvatarDragAndDrop : public Component,
                          public IDragAndDropCell,
                          public BeginDragHandler,
                          public DragHandler,
                          public EndDragHandler,
                          public DropHandler,
                          public PointerEnterHandler,
                          public PointerExitHandler {
public:
    TeamBuilderAvatarPlayerCell* GetAvatar() override { return Avatar().IsLifted() ? &Avatar() : nullptr; }

    void OnBeginDrag(PointerEventData& data) override {
        if (IsInTutorial() || data.button != PointerButton::LEFT || !TeamBuilder::Opened())
            data.dragged = nullptr;
        else
            Avatar().Lift(data);
    }
    void OnDrag(PointerEventData& data) override { Avatar().Follow(data); }
    void OnEndDrag(PointerEventData&) override {
        if (const auto cell = Avatar().CurrentDropCell) {
            cell->ReturnAvatarToCell(Avatar());
            cell->HideIndicator();
        }
        EventManager::CallEvent(InGameEvent::PlayerAvatarDragEnd, Avatar().Player());
    }
    void OnDrop(PointerEventData& data) override {
        const auto cell = Avatar().CurrentDropCell;
        TeamBuilderAvatarPlayerCell* dropped = DraggedIn(data);
        Avatar().SetSwapTarget(false);
        if (!cell || !dropped || dropped == &Avatar()) return;
        cell->HideIndicator();
        if (!Tutor().SubstitutionState() || GetObject().tag == TutorialController::BUILDER_PLAYER_AVATAR_CELL_TAG)
            cell->TryToSwap(Avatar(), *dropped);
    }
    void OnPointerEnter(PointerEventData& data) override { SetSwapTarget(DraggedIn(data), true); }
    void OnPointerExit(PointerEventData& data) override { SetSwapTarget(DraggedIn(data), false); }

private:
    // The cell's frame marks his place, or where else the other would land.
    void SetSwapTarget(const TeamBuilderAvatarPlayerCell* dragged, bool isTarget) {
        Avatar().SetSwapTarget(dragged && isTarget);
        if (dragged && Avatar().CurrentDropCell) Avatar().CurrentDropCell->ShowIndicator(*dragged->Player());
    }
    TeamBuilderAvatarPlayerCell& Avatar() const { return *Weak(Get<TeamBuilderAvatarPlayerCell>()); }
};

const Components<AvatarDragAndDrop, StaminaBar, TeamBuilderAvatarPlayerCell> registeredAvatar;
}  // namespace

TeamBuilderAvatarPlayerCell* IDragAndDropCell::DraggedIn(const PointerEventData& data) {
    auto* source = data.dragged && data.dragging ? data.dragged->Get<IDragAndDropCell>() : nullptr;
    return source ? source->GetAvatar() : nullptr;
}

void StaminaBar::Describe(Description& d) { d.FIELDS(_style); }

void StaminaBar::Show(const Player& player, const TeamBuilder* builder) {
    GetObject().SetActive(builder && builder->ShowsStamina());
    Weak(Get<Slider>())->SetSilently(static_cast<float>(player.Stamina()));
    _style->UpdateStyle(GetStaminaStyleIndex(player.Stamina()));
}

void TeamBuilderAvatarPlayerCell::Describe(Description& d) {
    d.FIELDS(_group, _figure, _glow, _namePlate, _nameText, _rarityBg, _levelItem, _positionItem, _perkItem,
             _lightInjuryObj, _substInObj, _substOutObj, _yellowCardObj, _benchObj, _stamina, _playerHead, _playerShirt,
             &TeamBuilderAvatarPlayerCell::DoubleClick);
}

void TeamBuilderAvatarPlayerCell::OnEnable() {
    Game::ServerEventSystem().Add({ServerCmd::KickersAged, ServerCmd::KickerLvlChangeEvent}, this,
                                  &TeamBuilderAvatarPlayerCell::UpdateLevel);
    UpdateLevel();
}

void TeamBuilderAvatarPlayerCell::OnDisable() { Game::ServerEventSystem().Remove(this); }

void TeamBuilderAvatarPlayerCell::Init(PlayerPtr player, TeamBuilder& builder) {
    _player = std::move(player);
    _builder = &builder;
    CurrentDropCell = nullptr;
    _isLifted = _isSwapTarget = false;
    _group->SetBlocksHits(true);
    _figure->SetLocalScale(vec3(1));
    GetObject().name = "avatar";

    const bool isLesson = Tutor().SubstitutionState() && _player == Tutor().SubsStatePlayer();
    GetObject().tag = isLesson ? TutorialController::BUILDER_PLAYER_AVATAR_CELL_TAG : "";
    if (isLesson) _player->SetStamina(TutorialController::SUBSTITUTION_PLAYER_STAMINA);

    _rarityBg->SetSprite(RarityBackground(_player->RarityId(), RarityGround::Avatar));
    _playerHead->Setup(_player->Kicker());
    _playerShirt->UpdateShirt(Game::State().Team().GetTshirt(_player.get()));
    _nameText->SetText(Literal(_player->LastName()));
    _positionItem->SetPosition(_player->Position());
    _perkItem->GetObject().SetActive(false);
    _benchObj->SetActive(false);
    _yellowCardObj->SetActive(builder.IsShowCards() && _player->YellowCards > 0);
    _stamina->Show(*_player, &builder);
    SetInOutStatus(PlayerCellSubstitute::None);
    SetStyle(AvatarStatusGlowColor::Off);
    UpdateLevel();
}

void TeamBuilderAvatarPlayerCell::UpdateLevel() {
    if (!_player) return;
    _levelItem->SetPlayer(*_player);
    _levelItem->SetBest11Mark(ContainInBest11(_player->PlayerId(), Game::State().Team().TeamList()));
}

void TeamBuilderAvatarPlayerCell::SetStyle(AvatarStatusGlowColor status) {
    _glow->UpdateStyle(static_cast<int>(status));
    _glow->GetObject().SetActive(status != AvatarStatusGlowColor::Off);
    _namePlate->UpdateStyle(static_cast<int>(status));
    _lightInjuryObj->SetActive(_player->Injury() == vamra::LIGHT);
}

void TeamBuilderAvatarPlayerCell::SetInOutStatus(PlayerCellSubstitute value) {
    _substInObj->SetActive(value == PlayerCellSubstitute::PlayerIn);
    _substOutObj->SetActive(value == PlayerCellSubstitute::PlayerOut);
}

void TeamBuilderAvatarPlayerCell::SetupPerkForBuilder(FootballerRole role) {
    const auto perk = _player->GetPerk(PerkOf(role));
    _perkItem->GetObject().SetActive(perk.has_value());
    if (perk) _perkItem->SetPerk(*perk);
    _benchObj->SetActive(!_builder->CurrentFormation().ContainsPlayer(*_player));
}

void TeamBuilderAvatarPlayerCell::Update() {
    const float step = 1 - std::exp(-GLIDE_SPEED * GetWorld().clock.RealDelta());
    const auto towards = [step](vec3 from, vec3 to, float near) {
        return glm::distance(from, to) < near ? to : glm::mix(from, to, step);
    };
    const vec3 scale(_isLifted ? LIFTED_SCALE : _isSwapTarget ? SWAP_TARGET_SCALE : 1);
    if (_figure->LocalScale() != scale) _figure->SetLocalScale(towards(_figure->LocalScale(), scale, .01f));
    if (_isLifted || !CurrentDropCell) return;
    const vec3 place(CurrentDropCell->PlaceOf(*this), 0), now = Transform().LocalPosition();
    if (glm::distance(now, place) > .01f) Transform().SetLocalPosition(towards(now, place, .5f));
}

void TeamBuilderAvatarPlayerCell::Lift(PointerEventData& gesture) {
    _gesture = &gesture;
    _isLifted = true;
    _group->SetBlocksHits(false);  // The drop must reach what lies beneath.
    GetObject().SetParent(_builder->GetObject(), Object::Keep::STORED_VALUES);
    SetStyle(AvatarStatusGlowColor::Drag);
    Follow(gesture);
    EventManager::CallEvent(InGameEvent::PlayerAvatarDragBegin, _player);
}

void TeamBuilderAvatarPlayerCell::Follow(const PointerEventData& gesture) {
    if (_isLifted) Transform().SetPosition(vec3(gesture.position, 0));
}

void TeamBuilderAvatarPlayerCell::CancelDrag() {
    const PlayerPtr player = _player;
    if (_gesture && _gesture->dragged) {
        Execute(*_gesture->dragged, &EndDragHandler::OnEndDrag, *_gesture);
        _gesture->dragged = nullptr;
    }
    if (_isLifted) CurrentDropCell ? CurrentDropCell->ReturnAvatarToCell(*this) : Discard();
    EventManager::CallEvent(InGameEvent::PlayerAvatarDragCancel, player);
}

void TeamBuilderAvatarPlayerCell::PutInto(Object& cell) {
    _isLifted = false;
    _group->SetBlocksHits(true);
    const vec3 shownAt = Transform().Position();
    GetObject().SetParent(cell, Object::Keep::STORED_VALUES);
    Transform().SetPosition(shownAt);
}

void TeamBuilderAvatarPlayerCell::PopUp() {
    Transform().SetLocalPosition(vec3(CurrentDropCell->PlaceOf(*this), 0));
    _figure->SetLocalScale(vec3(.3f));
}

void TeamBuilderAvatarPlayerCell::Discard() {
    _isLifted = false;
    CurrentDropCell = nullptr;
    if (!Game::GOPool || !Game::GOPool->Push(*this)) GetObject().Destroy();
}

void TeamBuilderAvatarPlayerCell::RemoveFromPlace() {
    const auto cell = CurrentDropCell;
    Discard();
    if (cell) cell->HandleAvatarRemove(*this);
}

void TeamBuilderAvatarPlayerCell::DoubleClick() {
    EventManager::CallEvent(InGameEvent::PlayerRemovedByDoubleClick);
    RemoveFromPlace();
}

}  // namespace client
