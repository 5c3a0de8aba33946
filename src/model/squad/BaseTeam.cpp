/*
 * Keeps a team's players, kits and match lineup, and translates between them and the match engine.
 * GetOrder turns HalfTimeFormation into what the engine plays with, and the statistics come back
 * through UpdateHalfTimeFormation, which replays substitutions and removals on that lineup. The
 * PrepareForTime methods refill the reserve from the squad. The lineup may be null, so the methods
 * that need it check for it first. Players are looked up by id in the lineup, but by object
 * identity in the engine's data.
 */
#include "model/squad/BaseTeam.h"

#include "app/Game.h"
#include "engine/core/Statistics.h"
#include "model/GameState.h"
#include "model/squad/EngineRecords.h"

namespace client {

vamra::Tshirt GetGKTShirt(KitOf side) {
    vamra::Tshirt kit;
    kit.set_primary_color(side == KitOf::Opponent ? 31 : 30);
    kit.set_secondary_color(kit.primary_color());
    return kit;
}

BaseTeam::BaseTeam(const std::shared_ptr<vamra::Team>& team, KitOf side)
    : ProfileID(team->profile_id()), Name(team->name()), CountryID(team->country_id()),
      _teamList(team, team->mutable_kickers()), _tshirt(protocol::Part(team, team->mutable_tshirt())),
      _tshirtGK(GetGKTShirt(side)) {
    // Asked first because mutable_formation() would create an empty formation in a record that has
    // none.
    if (team->has_formation())
        HalfTimeFormation = std::make_shared<Formation>(protocol::Part(team, team->mutable_formation()));
}

// The Target base starts afresh instead of being copied, and the lineup becomes a Formation object
// of its own, so that replacing or refilling one team's doesn't swap the other's.
BaseTeam::BaseTeam(const BaseTeam& source)
    : Target(), ProfileID(source.ProfileID), Name(source.Name), CountryID(source.CountryID),
      _teamList(source.TeamList()), _tshirt(source._tshirt), _tshirtGK(source._tshirtGK) {
    if (source.HalfTimeFormation) UpdateHalfTimeFormation(*source.HalfTimeFormation);
}

PlayerList BaseTeam::ClearCopyTeamList() const {
    PlayerList copies;
    for (const PlayerPtr& player : _teamList) {
        // The kicker record is copied too, not just the Player around it, so clearing injury and
        // disqualification leaves the real squad as it was.
        Player& copy =
            *copies.emplace_back(std::make_shared<Player>(std::make_shared<vamra::Kicker>(player->Kicker())));
        copy.SetInjury(vamra::NONE, Player::Validation::NotNeeded);
        copy.SetDisqualificationFlag(0);
    }
    return copies;
}

int BaseTeam::Skill() const {
    constexpr int OF_A_SHORT_SQUAD = 16, WITHOUT_TEN_OUTFIELD = 20;
    if (_teamList.size() < 11) return OF_A_SHORT_SQUAD;
    // Signed size, so the subtraction can't wrap. Of 12 players with 3 goalkeepers 9 remain, which
    // gives the fixed 20; with 13 players it is 10, and CalcTop decides.
    if (std::ssize(_teamList) - std::ranges::count_if(_teamList, &Player::IsGoalkeeper) >= 10)
        return CalcTop(_teamList);
    Log(LogLevel::Error, Name + " has fewer than ten field players");
    return WITHOUT_TEN_OUTFIELD;
}

// An id that isn't in the squad is logged and adds nothing, so the sum is then over fewer players.
int BaseTeam::GetTop(const Formation& formation) const {
    int top = 0;
    for (const auto& entry : formation.PlayersOnField()) {
        if (const PlayerPtr player = GetPlayer(entry.key()))
            top += player->Strength();
        else
            Log(LogLevel::Error, "Player not found in list. Player ID:" + std::to_string(entry.key()));
    }
    return top;
}

const vamra::Tshirt& BaseTeam::GetTshirt(const engine::Footballer* footballer) const {
    // Without a footballer the answer is the outfield kit.
    return footballer && footballer->Position() == engine::Positions::GK ? _tshirtGK : *_tshirt;
}

std::optional<engine::Order> BaseTeam::GetOrder(engine::TeamType type, const engine::Statistics* stats) const {
    if (!HalfTimeFormation) {
        Log(LogLevel::Error, "GetOrder HalfTimeFormation == null, call PrepareForMatch in PlayerTeam");
        return std::nullopt;
    }
    const Formation& lineup = *HalfTimeFormation;
    // Keeps the order of the ids and leaves out those the squad doesn't have.
    const auto players = [this](const auto& ids) {
        std::vector<engine::FootballerPtr> found;
        for (const int id : ids)
            if (PlayerPtr player = GetPlayer(id)) found.push_back(std::move(player));
        return found;
    };
    engine::Order order(type);
    order.Tactic = ToTactic(lineup.Strategy());
    order.LeftCornerList = players(lineup.Roles().corner_left());
    order.RightCornerList = players(lineup.Roles().corner_right());
    order.LeftFreekickList = players(lineup.Roles().free_kick_left());
    order.RightFreekickList = players(lineup.Roles().free_kick_right());
    order.PenaltyList = players(lineup.Roles().penalty_shooters());
    for (const auto& entry : lineup.PlayersOnField()) {
        const PlayerPtr player = GetPlayer(entry.key());
        if (!player) continue;
        // The number is carried over as it is, so the protocol's positions and the engine's must
        // have the same values.
        player->SetCurrentPositionOnField(static_cast<engine::Positions>(entry.value()));
        player->SetTeamType(type);
        // The order gets the squad's own objects, not copies; Own depends on that when it looks
        // for them in the statistics.
        order.FirstTeam.push_back(player);
    }
    order.Substitutes = players(lineup.PlayersInReserve());
    for (const auto& substitute : order.Substitutes) substitute->SetTeamType(type);
    // Without statistics no substitutions are planned into the order.
    if (stats) AddPlannedSubstitutions(order, *stats);
    order.BestEleven = GetTop(lineup);
    return order;
}

void BaseTeam::AddPlannedSubstitutions(engine::Order& order, const engine::Statistics& stats) const {
    for (const vamra::Substitution& planned : HalfTimeFormation->Substitutions()) {
        const PlayerPtr off = GetPlayer(planned.who_id()), on = GetPlayer(planned.by_whom_id());
        if (!off || !on) continue;
        const auto isThis = [&](const auto& made) { return Own(made.First) == off && Own(made.Second) == on; };
        // A planned change that has already been made during play must not be ordered a second
        // time. Own gives nullptr for the other side's players, which never equals off or on.
        if (std::ranges::any_of(stats.Substitutions, isThis)) continue;
        order.SubstitutionsInHalfTime.push_back({off, on});
        Log(LogLevel::Info, "Who: " + off->LastNameEng() + "  ByWho: " + on->LastNameEng());
    }
}

// By who he is, not by his id: the other side may have the same ids.
PlayerPtr BaseTeam::Own(const engine::FootballerPtr& footballer) const {
    const auto found = std::ranges::find_if(TeamList(), [&](const PlayerPtr& player) { return player == footballer; });
    return found == TeamList().end() ? nullptr : *found;
}

void BaseTeam::PrepareForTime(engine::TimeNumber) {
    for (const PlayerPtr& player : TeamList()) player->SetCurrentPositionOnField(engine::Positions::UNDEFINED);
    if (HalfTimeFormation) FillReserve(TeamList());
}

FormationPtr BaseTeam::PrepareForTimeFormation() {
    if (!HalfTimeFormation) return nullptr;
    PlayerList fresh;
    // New Player objects over the same kicker records, so that the check for the reserve doesn't
    // see what the present objects have gathered in play. FillReserve still writes to
    // HalfTimeFormation itself.
    for (const PlayerPtr& player : TeamList()) fresh.push_back(std::make_shared<Player>(player->SharedKicker()));
    FillReserve(fresh);
    return std::make_shared<Formation>(HalfTimeFormation->SharedData());
}

// Needs a lineup: both callers check for null before they come here.
void BaseTeam::FillReserve(const PlayerList& players) {
    Formation& lineup = *HalfTimeFormation;
    lineup.PlayersInReserve().Clear();
    for (const PlayerPtr& player : players)
        if (!lineup.ContainsPlayer(*player) && player->CanBeOnField(&lineup))
            lineup.PlayersInReserve().Add(player->PlayerId());
    lineup.ClearRoles();
}

void BaseTeam::UpdateHalfTimeFormation(const Formation& formation) {
    HalfTimeFormation = std::make_shared<Formation>(formation);
}

void BaseTeam::UpdateHalfTimeFormation(const engine::Statistics& stats) {
    if (!HalfTimeFormation) return;
    Formation& lineup = *HalfTimeFormation;
    auto& field = lineup.PlayersOnField();
    // From here on the list holds the changes that were made instead of those that were planned.
    lineup.Substitutions().Clear();
    for (const auto& made : stats.Substitutions) {
        const PlayerPtr off = Own(made.First), on = Own(made.Second);
        if (!off || !on) continue;
        // Whoever comes on inherits the place: if 7 stands on 5 and 9 replaces him, the field gets
        // 9 on 5 and loses 7. The order of the statistics matters, as 9 may himself be replaced
        // later.
        if (const auto* place = protocol::Find(field, off->PlayerId())) {
            protocol::Set(field, on->PlayerId(), place->value());
            protocol::Erase(field, off->PlayerId());
        }
        vamra::Substitution& kept = *lineup.Substitutions().Add();
        kept.set_who_id(off->PlayerId());
        kept.set_by_whom_id(on->PlayerId());
    }
    // Only after the substitutions: an injured player erased earlier would have no place left to
    // hand to his substitute. Nobody fills these gaps, so the field may end up with fewer players.
    for (const auto* gone : {&stats.RedCardFootballers, &stats.SeriousInjuredFootballers})
        for (const engine::FootballerPtr& footballer : *gone)
            if (const PlayerPtr player = Own(footballer)) protocol::Erase(field, player->PlayerId());
    lineup.RefreshPositionsOnField();
    lineup.ClearRoles();
}

void BaseTeam::RemoveInvalidPlayers(Formation& formation) const {
    // Collected first, because erasing from the field while walking through it would upset the
    // loop.
    std::vector<int> invalid;
    for (const auto& entry : formation.PlayersOnField()) {
        const PlayerPtr player = GetPlayer(entry.key());
        // Those whom the formation lists here stay on the field; the checks below don't reach
        // them.
        if (formation.LightInjuredPlayers.contains(player)) continue;
        // An id without a player goes too, and testing that first protects the calls after it.
        if (!player || player->IsDisqualified(Game::State().MatchStatus().Type) || player->Injury() == vamra::HEAVY ||
            player->Injury() == vamra::LIGHT)
            invalid.push_back(entry.key());
    }
    for (const int id : invalid) protocol::Erase(formation.PlayersOnField(), id);
    formation.RefreshPositionsOnField();
}

}  // namespace client
