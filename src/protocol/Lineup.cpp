#include "protocol/Lineup.h"

#include <vector>

namespace protocol {

using namespace vamra;

void NumberSharedPositions(Formation& lineup) {
    for (const Position central : {CF, AM, CM, DM, CD}) {
        std::vector<Formation::PlayersOnFieldEntry*> there;
        for (auto& entry : *lineup.mutable_players_on_field())
            if (Primary(entry.value()) == central) there.push_back(&entry);
        std::ranges::stable_sort(there, {}, [](const auto* entry) { return PlaceOn(entry->value()); });
        int place = 0;
        for (auto* entry : there) entry->set_value(Shared(central, ++place, static_cast<int>(there.size())));
    }
}

std::string FormationCode(const Formation& lineup) {
    const auto count = [&](int line) {
        return std::to_string(std::ranges::count_if(lineup.players_on_field(),
                                                    [&](const auto& entry) { return Primary(entry.value()) & line; }));
    };
    return count(LD | CD | RD | LWD | RWD) + "-" + count(LM | CM | RM | AM | DM | LW | RW) + "-" + count(LF | CF | RF);
}

void RemoveFromLineup(Formation& lineup, int footballerId) {
    const auto remove = [&](auto& ids) {
        const auto found = std::ranges::find(ids, footballerId);
        if (found != ids.end()) ids.erase(found);
    };
    if (lineup.has_roles())
        for (auto* takers : RoleLists(*lineup.mutable_roles())) remove(*takers);
    Erase(*lineup.mutable_players_on_field(), footballerId);
    remove(*lineup.mutable_players_in_reserve());
}

std::array<const google::protobuf::RepeatedField<int>*, 5> RoleLists(const TeamRoles& roles) {
    return {&roles.corner_left(), &roles.corner_right(), &roles.free_kick_left(), &roles.free_kick_right(),
            &roles.penalty_shooters()};
}

std::array<google::protobuf::RepeatedField<int>*, 5> RoleLists(TeamRoles& roles) {
    return {roles.mutable_corner_left(), roles.mutable_corner_right(), roles.mutable_free_kick_left(),
            roles.mutable_free_kick_right(), roles.mutable_penalty_shooters()};
}

}  // namespace protocol
