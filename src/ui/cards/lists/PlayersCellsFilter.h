#pragma once

#include "model/squad/PlayerList.h"
#include "platform/ui/Toggle.h"

namespace client {

enum class FilterType { All, Defense, MidField, Attack };

struct FilterData {
    // By his own position or his second one. The goalkeeper counts as a defender.
    static bool ContainsPlayerInFilter(const Player& player, FilterType type);
};

// Four toggles that narrow a list of footballers to one line of the pitch. It keeps its own copy of the whole list.
class PlayersCellsFilter : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;

    void InitFilter(PlayerList players);    // Shows all.
    void ReInitFilter(PlayerList players);  // Keeps the line.
    FilterType CurFilterType() const { return _curFilterType; }
    void SetCurFilterType(FilterType type);
    void UpdateFilter();
    PlayerList FilterList(const PlayerList& players) const;

    // Nobody hears of these until the next update.
    void AddPlayer(const PlayerPtr& player);
    void RemovePlayer(int playerId) { _playersBuffer.RemoveById(playerId); }
    void RemovePlayers(engine::Positions position);  // This one updates.

    Event<const PlayerList&> OnFilterUpdate, PostFilterUpdate;  // In this order.

private:
    std::array<Toggle*, 4> Toggles() const { return {&*_tAll, &*_tDefence, &*_tMidField, &*_tAttack}; }
    void ShowType(FilterType type);

    Weak<Toggle> _tAll, _tAttack, _tMidField, _tDefence;
    PlayerList _playersBuffer;
    FilterType _curFilterType = FilterType::All;
};

}  // namespace client
