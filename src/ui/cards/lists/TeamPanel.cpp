#include "ui/cards/lists/TeamPanel.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "ui/cards/PlayerCellPool.h"
#include "ui/cards/PlayerCellVariants.h"
#include "ui/cards/lists/PlayerSortOptions.h"

namespace client {

namespace {
const Registered<TeamPanel> registeredTeamPanel("TeamPanel");

PlayerCell& CellOf(Component& view) { return *static_cast<PlayerCellPoolComponent&>(view).curCell; }
}  // namespace

void TeamPanel::Describe(Description& d) {
    d("_dynamicScroll", _dynamicScroll)("_sortOptions", _sortOptions)("_filter", _filter).Optional("_empty", _empty);
    d.FIELDS(PanelType);
}

void TeamPanel::OnEnable() {
    Game::ServerEventSystem().Add({ServerCmd::KickersAged, ServerCmd::KickerLvlChangeEvent}, this,
                                  &TeamPanel::UpdatePlayerBest11Selection);
}

// Not as soon as it is switched on: its owner usually fills it anew in the same frame.
void TeamPanel::LateUpdate() {
    if (_isFilled && !_hasCells) ShowCells();
}

void TeamPanel::OnDisable() {
    Game::ServerEventSystem().Remove(this);
    _hasCells = false;
    if (_dynamicScroll) _dynamicScroll->Clear();
}

// Not when it wakes: a list on a hidden page is filled before that.
void TeamPanel::Wire() {
    if (std::exchange(_isFilled, true)) return;
    _filter->OnFilterUpdate.Add(this, &TeamPanel::OnFiltered);
    _sortOptions->Initialize([this] { UpdateCells(); });
}

void TeamPanel::Init(const PlayerList& playersFull) {
    Wire();
    _sortOptions->SetDefaultSort();
    _topPlayers = GetBest11(PanelType == PlayerCellType::Opponent ? playersFull : Game::State().Team().TeamList());
    _filter->InitFilter(playersFull);
}

void TeamPanel::ReInit(const PlayerList& playersFull) {
    Wire();
    if (PanelType != PlayerCellType::Opponent) _topPlayers = GetBest11(Game::State().Team().TeamList());
    _resetScrollOnUpdate = false;
    _filter->ReInitFilter(playersFull);
    _resetScrollOnUpdate = true;
}

void TeamPanel::InitOpponent(const PlayerList& playersFull, const vamra::Tshirt& shirt, KitOf keeper) {
    PanelType = PlayerCellType::Opponent;
    _opponentShirt = shirt;
    _keeperShirt = GetGKTShirt(keeper);
    Init(playersFull);
}

void TeamPanel::OnFiltered(const PlayerList& players) {
    _players = players;
    UpdateCells();
}

void TeamPanel::UpdateCells() {
    _players = _players.SortedList(_sortOptions->Comparison());
    if (_resetScrollOnUpdate) {
        _dynamicScroll->Scroll().StopMovement();
        _dynamicScroll->SetContentAnchoredPosition(0);
    }
    ShowCells();
}

void TeamPanel::ShowCells() {
    if (_empty) _empty->SetActive(_players.empty());
    if (!IsEnabled()) return;
    if (!std::exchange(_hasCells, true)) _dynamicScroll->Init(*this, false);
    _dynamicScroll->UpdateData();
}

void TeamPanel::AddPlayerCell(int playerId) {
    const PlayerPtr player = Game::State().Team().GetPlayer(playerId);
    if (!player) return;
    _filter->AddPlayer(player);
    _topPlayers = GetBest11(Game::State().Team().TeamList());
    if (FilterData::ContainsPlayerInFilter(*player, _filter->CurFilterType())) _players.push_back(player);
    UpdateCells();
}

void TeamPanel::RemovePlayerCell(int playerId) {
    _filter->RemovePlayer(playerId);
    _players.RemoveById(playerId);
    _topPlayers = GetBest11(Game::State().Team().TeamList());
    ShowCells();
}

Component& TeamPanel::GetItem() {
    return *Weak(PlayerCellBuilder::CreatePlayerCell(PanelType, _dynamicScroll->Content()));
}

void TeamPanel::ReturnItem(Component& view) {
    if (Game::GOPool) Game::GOPool->Push(static_cast<PlayerCellPoolComponent&>(view));
}

void TeamPanel::UpdateItem(int index, Component& view) {
    PlayerCell& cell = CellOf(view);
    const PlayerPtr& player = _players[static_cast<size_t>(index)];
    if (auto* opponent = dynamic_cast<OpponentPlayerCell*>(&cell))
        opponent->Init(player, player->IsGoalkeeper() ? _keeperShirt : _opponentShirt);
    else
        cell.Init(player);
    if (PanelType != PlayerCellType::BuyPlayer) cell.SetupLevelItem(_topPlayers);
    if (PanelType == PlayerCellType::TeamBuilder) cell.SetPlayerPlaced(IsPlaced(cell));
}

std::vector<PlayerCell*> TeamPanel::VisibleCells() const {
    std::vector<PlayerCell*> cells;
    for (Component* view : _dynamicScroll->ActiveItems())
        if (CellOf(*view).Player()) cells.push_back(&CellOf(*view));
    return cells;
}

bool TeamPanel::IsPlaced(const PlayerCell& cell) const {
    return std::ranges::count(_placedPlayerIds, cell.Player()->PlayerId()) > 0;
}

void TeamPanel::UpdatePlacedPlayers(std::vector<int> playerIds) {
    _placedPlayerIds = std::move(playerIds);
    for (PlayerCell* cell : VisibleCells()) cell->SetPlayerPlaced(IsPlaced(*cell));
}

void TeamPanel::ResetPlacedPlayers() {
    UpdatePlacedPlayers({});
    for (PlayerCell* cell : VisibleCells()) cell->SetInOutStatus(PlayerCellSubstitute::None);
}

void TeamPanel::UpdateInOutStatuses() {
    const auto builder = Game::State().TeamBuilder;
    if (!builder) return;
    for (PlayerCell* cell : VisibleCells()) cell->SetInOutStatus(builder->GetInOutStatus(cell->Player()->PlayerId()));
}

void TeamPanel::UpdatePlayerBest11Selection() {
    if (PanelType == PlayerCellType::BuyPlayer || PanelType == PlayerCellType::Opponent) return;
    _topPlayers = GetBest11(Game::State().Team().TeamList());
    for (PlayerCell* cell : VisibleCells()) cell->SetupLevelItem(_topPlayers);
}

}  // namespace client
