#include "app/EventManager.h"
#include "app/Game.h"
#include "model/GameState.h"
#include "model/TutorialController.h"
#include "platform/scene/Search.h"
#include "platform/ui/ScrollRect.h"
#include "screens/team/builder/Avatar.h"
#include "screens/team/builder/DropCells.h"
#include "screens/team/builder/TeamBuilder.h"
#include "ui/SharedFlows.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerCellPool.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"

// A footballer's card in the builder's list, and how he is dragged out of that list and back into it.
namespace client {
namespace {

class TeamBuilderPlayerCell : public PlayerCell {
public:
    void Describe(Description& d) override {
        d.FIELDS(_stamina, _body, _placedObj, _ground, &TeamBuilderPlayerCell::OnTap,
                 &TeamBuilderPlayerCell::DoubleClick);
    }
    void OnEnable() override {
        PlayerCell::OnEnable();
        EventManager::AddEventListener({InGameEvent::PlayerAvatarDragBegin, InGameEvent::PlayerAvatarDragEnd}, this,
                                       &TeamBuilderPlayerCell::UpdateCellStatus);
    }
    void OnDisable() override {
        PlayerCell::OnDisable();
        EventManager::RemoveEventListeners(this);
    }
    void OnPointerClick(PointerEventData&) override {}  // A tap counts only when no second one follows.
    PlayerCellType CellType() const override { return PlayerCellType::TeamBuilder; }

    void Init(PlayerPtr player) override {
        _isPlayerPlaced = false;
        PlayerCell::Init(std::move(player));
        const TeamBuilder* builder = TeamBuilder::Opened();
        Data().NameText->SetText(Literal(_player->LastName()));
        _ground->SetSprite(RarityBackground(_player->RarityId(), RarityGround::Avatar));
        SetInOutStatus(builder ? builder->GetInOutStatus(_player->PlayerId()) : PlayerCellSubstitute::None);
        const bool isLesson = Tutor().SubstitutionState() && _player == Tutor().TargetPlayer();
        GetObject().tag = isLesson ? TutorialController::BUILDER_PLAYER_CELL_TAG : "";
        SetupCards();
        UpdateCellStatus();
    }
    void SetPlayerPlaced(bool placed) override {
        _isPlayerPlaced = placed;
        UpdateCellStatus();
    }
    void SetInOutStatus(PlayerCellSubstitute value) override {
        Data().SubstInObj->SetActive(value == PlayerCellSubstitute::PlayerIn);
        Data().SubstOutObj->SetActive(value == PlayerCellSubstitute::PlayerOut);
    }
    bool IsPlayerPlaced() const { return _isPlayerPlaced; }

    // Says why not.
    bool CheckCanBeOnField(const TeamBuilder& builder) const {
        const CanBeOnFieldProblem problem = _player->FieldProblem(&builder.OriginFormation());
        ShowCanBeOnFieldProblem(problem, PlayerPtr(_player));
        return problem == CanBeOnFieldProblem::None;
    }

private:
    void SetupInjuryVisuals() override {
        PlayerCell::SetupInjuryVisuals();
        if (!IsTeamBuilderOpen(BuilderType::Team)) Data().TimerText->GetObject().SetActive(false);
        UpdateCellStatus();
    }

    void UpdateCellStatus() {
        if (!_player) return;
        const TeamBuilder* builder = TeamBuilder::Opened();
        _stamina->Show(*_player, builder);
        _body->SetLocalScale(_isPlayerPlaced ? vec3(.97f, .97f, 1) : vec3(1));
        _placedObj->SetActive(_isPlayerPlaced);
        GetObject().name = _isPlayerPlaced ? "placedCard" : "freeCard";
        SetStyle(Glow(builder));
    }
    PlayerStatusGlowColor Glow(const TeamBuilder* builder) const {
        using enum PlayerStatusGlowColor;
        const TeamBuilderAvatarPlayerCell* dragged = builder ? builder->DraggedAvatar() : nullptr;
        if (dragged && dragged->Player() == _player && !Tutor().SubstitutionState()) return Drag;
        if (_isPlayerPlaced) return Selected;
        if (_player->IsInjured()) return _player->Injury() == vamra::HEAVY ? BigProblem : SmallProblem;
        return builder && builder->BuilderType() != BuilderType::Team && !_player->CanBeOnField() ? BigProblem : Off;
    }

    // The badges that explain themselves, while the field is shown, lie under the card's own taps.
    void OnTap(PointerEventData& data) {
        const TeamBuilder* builder = TeamBuilder::Opened();
        Object* under = FindHandler<PointerClickHandler>(data.Hit());
        if (builder && builder->CurrentTabType() == BuilderTabType::Formation && under && under->Get<HintCreator>())
            Execute(*under, &PointerClickHandler::OnPointerClick, data);
        else
            ShowProfile();
    }
    void ShowProfile() {
        const TeamBuilder* builder = TeamBuilder::Opened();
        if (!builder || !_player) return;
        if (builder->BuilderType() != BuilderType::Team) {
            Data().MiniProfileHintData.BuilderType = builder->BuilderType();
            return ShowMiniProfile();
        }
        PlaySound(Data().ClickSound, &GetObject());
        ShowPlayerProfileWindow(false);
    }
    void DoubleClick() {
        TeamBuilder* builder = TeamBuilder::Opened();
        if (!builder || builder->CurrentTabType() != BuilderTabType::Formation) return;
        if (_isPlayerPlaced) {
            builder->RemoveAvatar(_player->PlayerId());
            EventManager::CallEvent(InGameEvent::PlayerRemovedByDoubleClick);
        } else if (CheckCanBeOnField(*builder)) {
            EventManager::CallEvent(builder->TryAddAvatarToField(_player)
                                        ? InGameEvent::PlayerPlacedByDoubleClick
                                        : InGameEvent::PlayerFailedToBePlacedOnFieldByDoubleClick);
        }
    }

    Weak<StaminaBar> _stamina;
    Weak<RectTransform> _body;
    Weak<Object> _placedObj;
    Weak<Image> _ground;
    bool _isPlayerPlaced = false;
};

class BuilderPlayerCellPoolComponent : public PlayerCellPoolComponent {
public:
    PrefabNames Group() const override { return PrefabNames::BuilderPlayerCell; }
    void BeforePush() override {}
    PlayerCellType CellType() const override { return PlayerCellType::TeamBuilder; }
};

// On a card: a drag that begins sideways lifts its footballer out of the list, any other scrolls the list.
class PlayerCellDragScript : public Component,
                             public IDragAndDropCell,
                             public PotentialDragHandler,
                             public BeginDragHandler,
                             public DragHandler,
                             public EndDragHandler {
public:
    void Describe(Description& d) override { d.FIELDS(_deltaAngle); }
    TeamBuilderAvatarPlayerCell* GetAvatar() override { return _avatarCell.Get(); }

    void OnInitializePotentialDrag(PointerEventData& data) override { Scroll().OnInitializePotentialDrag(data); }
    void OnBeginDrag(PointerEventData& data) override {
        const vec2 way = glm::abs(data.position - data.pressPosition);
        const bool sideways = glm::degrees(std::atan2(way.y, way.x)) < _deltaAngle || Tutor().SubstitutionState();
        _isScrolling = !sideways || Card().IsPlayerPlaced() || data.button != PointerButton::LEFT;
        _isScrolling ? Scroll().OnBeginDrag(data) : StartHorizontalDrag(data);
    }
    void OnDrag(PointerEventData& data) override {
        if (_isScrolling) Scroll().OnDrag(data);
        if (_avatarCell) _avatarCell->Follow(data);
    }
    void OnEndDrag(PointerEventData& data) override {
        if (std::exchange(_isScrolling, false)) Scroll().OnEndDrag(data);
        const auto avatar = std::exchange(_avatarCell, nullptr);
        if (!avatar) return;
        if (!avatar->CurrentDropCell) {
            avatar->Discard();
            EventManager::CallEvent(InGameEvent::PlayerMovedBackToPlayerCell);
        }
        EventManager::CallEvent(InGameEvent::PlayerAvatarDragEnd, avatar->Player());
    }
    // The wheel can roll this card out of the list while its footballer is in the air.
    void OnDisable() override {
        PointerEventData none;
        if (_avatarCell) OnEndDrag(none);
    }

private:
    TeamBuilderPlayerCell& Card() const { return *Weak(Get<TeamBuilderPlayerCell>()); }
    ScrollRect& Scroll() const { return *Weak(GetInParents<ScrollRect>(GetObject())); }

    void StartHorizontalDrag(PointerEventData& data) {
        TeamBuilder* builder = TeamBuilder::Opened();
        if (!builder || !Card().CheckCanBeOnField(*builder)) return;
        _avatarCell = &builder->CreateAvatar(Card().Player());
        if (builder->CurrentTabType() == BuilderTabType::Roles)
            _avatarCell->SetupPerkForBuilder(builder->CurrentRoleType());
        _avatarCell->Lift(data);
    }

    float _deltaAngle = 15;
    Weak<TeamBuilderAvatarPlayerCell> _avatarCell;
    bool _isScrolling = false;
};

// On the list: a placed footballer who is dropped here leaves his place.
class BaseDropScript : public Component, public DropHandler {
public:
    void OnDrop(PointerEventData& data) override {
        TeamBuilderAvatarPlayerCell* avatar = IDragAndDropCell::DraggedIn(data);
        if (!avatar || !avatar->CurrentDropCell) return;
        avatar->RemoveFromPlace();
        EventManager::CallEvent(InGameEvent::PlayerMovedBackToPlayerCell);
        EventManager::CallEvent(InGameEvent::PlayerAvatarDragEnd, avatar->Player());
    }
};

const Components<TeamBuilderPlayerCell, BuilderPlayerCellPoolComponent, PlayerCellDragScript, BaseDropScript>
    registeredBaseDropScript;

}  // namespace
}  // namespace client
