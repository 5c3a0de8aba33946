#include "ui/cards/lists/PlayersCellsFilter.h"

namespace client {

static const Registered<PlayersCellsFilter> registeredFilter("PlayersCellsFilter");

bool FilterData::ContainsPlayerInFilter(const Player& player, FilterType type) {
    using namespace vamra;
    constexpr int LINES[] = {~0, GK | LD | LWD | CD | RD | RWD, CM | LM | DM | RM | LW | RW | AM, CF | LF | RF};
    const int positions = static_cast<int>(player.Position()) | static_cast<int>(player.CombinationPosition());
    return type == FilterType::All || (positions & LINES[static_cast<int>(type)]) != 0;
}

void PlayersCellsFilter::Describe(Description& d) { d.FIELDS(_tAll, _tAttack, _tMidField, _tDefence); }

void PlayersCellsFilter::Awake() {
    int line = 0;
    for (Toggle* toggle : Toggles())
        toggle->OnValueChanged.Do(this, [this, type = static_cast<FilterType>(line++)](bool isOn) {
            if (isOn) SetCurFilterType(type);
        });
}

void PlayersCellsFilter::InitFilter(PlayerList players) {
    ShowType(FilterType::All);
    ReInitFilter(std::move(players));
}

void PlayersCellsFilter::ReInitFilter(PlayerList players) {
    _playersBuffer = std::move(players);
    UpdateFilter();
}

void PlayersCellsFilter::SetCurFilterType(FilterType type) {
    if (type == _curFilterType) return;
    ShowType(type);
    UpdateFilter();
}

void PlayersCellsFilter::ShowType(FilterType type) {
    _curFilterType = type;
    Toggles()[static_cast<size_t>(type)]->SetIsOn(true);
}

void PlayersCellsFilter::UpdateFilter() {
    const PlayerList shown = FilterList(_playersBuffer);
    OnFilterUpdate.Raise(shown);
    PostFilterUpdate.Raise(shown);
}

PlayerList PlayersCellsFilter::FilterList(const PlayerList& players) const {
    PlayerList shown = players;
    std::erase_if(shown,
                  [this](const PlayerPtr& p) { return !FilterData::ContainsPlayerInFilter(*p, _curFilterType); });
    return shown;
}

void PlayersCellsFilter::AddPlayer(const PlayerPtr& player) {
    if (!std::ranges::count(_playersBuffer, player)) _playersBuffer.push_back(player);
}

void PlayersCellsFilter::RemovePlayers(engine::Positions position) {
    if (_playersBuffer.empty()) return;
    std::erase_if(_playersBuffer, [position](const PlayerPtr& player) { return player->Position() == position; });
    UpdateFilter();
}

}  // namespace client
