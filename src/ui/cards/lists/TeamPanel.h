#pragma once

#include "model/squad/BaseTeam.h"
#include "ui/cards/PlayerCell.h"
#include "ui/cards/lists/PlayersCellsFilter.h"
#include "ui/widgets/DynamicScrollView.h"

namespace client {

class PlayerSortOptions;

// A list of footballers' cards with its filter and its order, and the best eleven marked. Its cards go back to the pool
// whenever it is switched off; when it is switched on again it shows what it showed.
class TeamPanel : public Component, public IDynamicScrollViewDataSource {
public:
    void Describe(Description& d) override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

    virtual void Init(const PlayerList& playersFull);    // All of them, by position, from the top.
    virtual void ReInit(const PlayerList& playersFull);  // Filter, order and place stay.
    void InitOpponent(const PlayerList& playersFull, const vamra::Tshirt& shirt, KitOf keeper = KitOf::Opponent);
    void AddPlayerCell(int playerId);  // One of the own team.
    void RemovePlayerCell(int playerId);

    // For the lineup builder.
    void UpdatePlacedPlayers(std::vector<int> playerIds);
    void ResetPlacedPlayers();
    void UpdateInOutStatuses();

    std::vector<PlayerCell*> VisibleCells() const;
    DynamicScrollView& List() const { return *_dynamicScroll; }

    int ItemCount() const override { return static_cast<int>(_players.size()); }
    Component& GetItem() override;
    void ReturnItem(Component& view) override;
    void UpdateItem(int index, Component& view) override;

    PlayerCellType PanelType = PlayerCellType::Team;

private:
    void Wire();
    void OnFiltered(const PlayerList& players);
    void UpdateCells();
    void ShowCells();
    void UpdatePlayerBest11Selection();
    bool IsPlaced(const PlayerCell& cell) const;

    Weak<DynamicScrollView> _dynamicScroll;
    Weak<PlayerSortOptions> _sortOptions;
    Weak<PlayersCellsFilter> _filter;
    Weak<Object> _empty;  // Says why there is nobody.
    bool _resetScrollOnUpdate = true, _isFilled = false, _hasCells = false;
    PlayerList _topPlayers, _players;
    std::vector<int> _placedPlayerIds;
    vamra::Tshirt _opponentShirt, _keeperShirt;
};

}  // namespace client
