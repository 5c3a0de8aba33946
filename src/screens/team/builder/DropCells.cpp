#include "screens/team/builder/DropCells.h"

#include "app/EventManager.h"
#include "model/TutorialController.h"
#include "ui/text/TovikUIText.h"

namespace client {

namespace {
const Components<FieldIndicatorObject, AvatarDropCellField, AvatarDropCellRoles> registeredAvatarDropCellRoles;
}  // namespace

void FieldIndicatorObject::Describe(Description& d) {
    d.FIELDS(_indicatorImage, _indicatorWhite, _indicatorRed, _pulse);
}

void FieldIndicatorObject::Update() {
    const float wave = .5f + .5f * std::sin(static_cast<float>(GetWorld().clock.RealNow()) * 7);
    if (_pulse > 0) _indicatorImage->SetTint(Color().WithAlpha(1 - _pulse * wave));
}

void FieldIndicatorObject::ShowOn(const RectTransform& target, bool suitsHim) {
    GetObject().SetActive(true);
    Transform().SetSize(target.Size());
    Transform().SetPosition(target.ToWorld(vec3(0)));
    _indicatorImage->SetColor(suitsHim ? _indicatorWhite : _indicatorRed);
}

std::vector<TeamBuilderAvatarPlayerCell*> AvatarDropCellBase::GetAvatars() const {
    std::vector<Avatar*> avatars;
    for (const auto& avatar : _avatars)
        if (avatar) avatars.push_back(avatar.Get());
    return avatars;
}

std::vector<int> AvatarDropCellBase::PlayerIds() const {
    std::vector<int> ids;
    for (const Avatar* avatar : GetAvatars()) ids.push_back(avatar->Player()->PlayerId());
    return ids;
}

int AvatarDropCellBase::AvatarsCount() const {
    return static_cast<int>(std::ranges::count_if(_avatars, [](const auto& one) { return one && !one->IsLifted(); }));
}

vec2 AvatarDropCellBase::PlaceOf(const Avatar& avatar) const {
    const auto found = std::ranges::find(_avatars, &avatar, &Weak<Avatar>::Get);
    return PlaceAt(static_cast<int>(found - _avatars.begin()), static_cast<int>(_avatars.size()));
}

int AvatarDropCellBase::LandingSlot() const {
    auto target = std::ranges::find_if(_avatars, [](const auto& one) { return one && one->IsSwapTarget(); });
    if (target == _avatars.end() && !CheckAvatarLimit())
        target = std::ranges::find_if(_avatars, [](const auto& one) { return one && one->IsLifted(); });
    return target == _avatars.end() ? AvatarsCount() : static_cast<int>(target - _avatars.begin());
}

void AvatarDropCellBase::OnPointerEnter(PointerEventData& data) {
    if (const Avatar* dragged = IDragAndDropCell::DraggedIn(data)) ShowIndicator(*dragged->Player());
}

void AvatarDropCellBase::HideIndicator() {
    if (Indicator) Indicator->Hide();
}

void AvatarDropCellBase::OnDrop(PointerEventData& data) {
    HideIndicator();
    Avatar* dropped = IDragAndDropCell::DraggedIn(data);
    if (!dropped || Tutor().SubstitutionState() || !CheckAvatarLimit()) return;
    if ((additionalCheck && !additionalCheck(*dropped, nullptr)) || !PositionCheck(*dropped->Player()))
        return CheckDropProblem(*dropped->Player());
    Add(*dropped, std::min(SlotAt(data.position), AvatarsCount()));
    CallEventForSound();
}

void AvatarDropCellBase::Take(Avatar& avatar) {
    avatar.CurrentDropCell = this;
    avatar.PutInto(GetObject());
    ProcessPlayerData(avatar);
}

void AvatarDropCellBase::Add(Avatar& avatar, int index) {
    if (avatar.CurrentDropCell) avatar.CurrentDropCell->HandleAvatarRemove(avatar);
    _avatars.emplace(_avatars.begin() + std::min<ptrdiff_t>(index, std::ssize(_avatars)), &avatar);
    Take(avatar);
    OnAdd.Raise(avatar);
}

void AvatarDropCellBase::AddStored(Avatar& avatar, int order) {
    avatar.HierarchyIndex = order;
    _avatars.emplace(std::ranges::upper_bound(_avatars, order, {}, [](const auto& one) { return one->HierarchyIndex; }),
                     &avatar);
    Take(avatar);
}

bool AvatarDropCellBase::TryToSwap(Avatar& current, Avatar& dropped) {
    AvatarDropCellBase* from = dropped.CurrentDropCell.Get();
    if (from != this) {
        if (!PositionCheck(*dropped.Player()) || (!from && additionalCheck && !additionalCheck(dropped, &current))) {
            CheckDropProblem(*dropped.Player());
            return false;
        }
        if (from && !from->PositionCheck(*current.Player())) {
            from->CheckDropProblem(*current.Player());
            return false;
        }
    }
    const auto here = std::ranges::find(_avatars, &current, &Weak<Avatar>::Get);
    if (from) {
        std::iter_swap(here, std::ranges::find(from->_avatars, &dropped, &Weak<Avatar>::Get));
        from->Take(current);
        Take(dropped);
        from->OnAdd.Raise(current);
        OnAdd.Raise(dropped);
    } else {
        const int index = static_cast<int>(here - _avatars.begin());
        current.RemoveFromPlace();
        Add(dropped, index);
    }
    CallEventForSound();
    OnSwap.Raise();
    return true;
}

void AvatarDropCellBase::ReturnAvatarToCell(Avatar& avatar) {
    if (!avatar.IsLifted()) return;
    Take(avatar);
    CallEventForSound();
}

void AvatarDropCellBase::HandleAvatarRemove(Avatar& avatar) {
    std::erase(_avatars, &avatar);
    OnRemove.Raise(avatar);
}

void AvatarDropCellBase::RemoveAvatar(int playerId) {
    for (Avatar* avatar : GetAvatars())
        if (avatar->Player()->PlayerId() == playerId) return avatar->RemoveFromPlace();
}

void AvatarDropCellBase::Clear() {
    for (const auto& avatar : std::exchange(_avatars, {}))
        if (avatar) avatar->Discard();
}

void AvatarDropCellField::Describe(Description& d) {
    AvatarDropCellBase::Describe(d);
    d.FIELDS(CellPosition, _spot, _code, _room);
}

void AvatarDropCellField::Awake() {
    _code->SetAlias("position_" + vamra::Position_Name(static_cast<vamra::Position>(CellPosition)));
}

void AvatarDropCellField::Update() {
    const float alpha = AvatarsCount() > 0 ? 0 : _room->IsActive() ? 1 : .4f;
    if (_spot->Alpha() != alpha) _spot->SetAlpha(alpha);
}

bool AvatarDropCellField::PositionCheck(const Player& player) const {
    return CellPosition == engine::Positions::GK ? IsGoodPosition(player) : !player.IsGoalkeeper();
}

void AvatarDropCellField::SetOpenFor(const Player* dragged) {
    _room->SetActive(dragged && CheckAvatarLimit() && PositionCheck(*dragged));
}

void AvatarDropCellField::ShowIndicator(const Player& player) {
    if (Indicator) Indicator->ShowOn(Transform(), IsGoodPosition(player));
}

vec2 AvatarDropCellField::PlaceAt(int index, int count) const {
    const float step = Transform().Size().x * (count == 2 ? .5f : .35f);
    return {(static_cast<float>(index) - static_cast<float>(count - 1) / 2) * step, 0};
}

int AvatarDropCellField::SlotAt(vec2 screenPosition) const {
    const float across = Transform().ToLocal(vec3(screenPosition, 0)).x / Transform().Size().x + .5f;
    return std::max(0, static_cast<int>(across * static_cast<float>(MaxPlayerCount)));
}

void AvatarDropCellField::ProcessPlayerData(Avatar& avatar) const {
    using enum AvatarStatusGlowColor;
    const Player& player = *avatar.Player();
    avatar.SetStyle(!IsGoodPosition(player) || player.Injury() == vamra::HEAVY ? BigProblem
                    : player.Injury() == vamra::LIGHT                          ? SmallProblem
                                                                               : Off);
}

void AvatarDropCellField::CheckDropProblem(const Player& player) {
    EventManager::CallEvent(InGameEvent::PlayerFailedToBePlacedOnFieldByDrag);
    OnDropProblem.Raise(player);
}

void AvatarDropCellField::CallEventForSound() const {
    EventManager::CallEvent(InGameEvent::PlayerPlacedOrSwappedOnField);
}

void AvatarDropCellRoles::Describe(Description& d) {
    AvatarDropCellBase::Describe(d);
    d.FIELDS(_roleCells);
}

void AvatarDropCellRoles::ShowIndicator(const Player& player) {
    const auto slot = static_cast<size_t>(LandingSlot());
    HideIndicator();
    if (Indicator && slot < _roleCells.size() && PositionCheck(player)) Indicator->ShowOn(*_roleCells[slot]);
}

vec2 AvatarDropCellRoles::PlaceAt(int index, int) const {
    return vec2(_roleCells.at(std::min(static_cast<size_t>(index), _roleCells.size() - 1))->LocalPosition());
}

void AvatarDropCellRoles::ProcessPlayerData(Avatar& avatar) const {
    avatar.SetStyle(PositionCheck(*avatar.Player()) ? AvatarStatusGlowColor::Off : AvatarStatusGlowColor::BigProblem);
}

void AvatarDropCellRoles::CallEventForSound() const {
    EventManager::CallEvent(InGameEvent::PlayerPlacedOrSwappedOnRoles);
}

}  // namespace client
