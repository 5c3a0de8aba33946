#include "model/GameRules.h"

#include "app/Game.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "tables/Parameters.h"

namespace client {

namespace {
bool HasReached(int tables::ManagerProgress::*level) {
    return Game::ClubInfo().manager_level() >= Game::Parameters().ManagerProgress.*level;
}
}  // namespace

bool IsWTUnlock() { return HasReached(&tables::ManagerProgress::WTLevelUnlock); }
bool IsMatchCentreUnlock() { return IsWTUnlock(); }
bool IsPvPTournamentUnlock() { return HasReached(&tables::ManagerProgress::PvPTourLevelUnlock); }
bool IsChampionshipUnlock() { return HasReached(&tables::ManagerProgress::ChampLevelUnlock); }
bool IsMarathonUnlock() { return HasReached(&tables::ManagerProgress::MarathonUnlock); }
bool IsChampionsLeagueUnlock() { return HasReached(&tables::ManagerProgress::ChampionsLeagueUnlock); }

int CurrentLeague() { return Game::DetailedProfile() ? Game::DetailedProfile()->pvp_league().league_level() : 0; }

int GetTeamTalent() {
    std::vector<int> goalkeepers, others;
    for (const PlayerPtr& player : Game::State().Team().OwnList())
        (player->IsGoalkeeper() ? goalkeepers : others).push_back(player->Talent());
    return tables::GetTeamTalent(goalkeepers, std::move(others));
}

std::span<const engine::Skill, 5> GetSkillsForPosition(engine::Positions position) {
    using enum engine::Skill;
    static constexpr engine::Skill PLAYER_SKILLS[] = {TACKLING, PASSING, ATHLETICISM, SHOOTING, TECHNICAL};
    static constexpr engine::Skill GK_SKILLS[] = {REACTION, ONE_ON_ONE, ATHLETICISM, POSITIONING, GK_TECHNICAL};
    return position == engine::Positions::GK ? GK_SKILLS : PLAYER_SKILLS;
}

int GetStaminaStyleIndex(double stamina) { return (stamina < 0.8) + (stamina < 0.6) + (stamina < 0.4); }

std::string GetGeneralTacticAlias(float tactic) {
    if (tactic < 20) return "tactic_all_in_defense";
    if (tactic < 40) return "tactic_defense";
    if (tactic < 60) return "tactic_normal";
    return tactic < 80 ? "tactic_attack" : "tactic_all_in_attack";
}

std::string GetPassesStyleAlias(int passStyle) {
    if (passStyle == 200) return "short_passes";
    if (passStyle == 300) return "middle_passes";
    return passStyle == 400 ? "long_passes" : "";
}

std::string GetTacticStyleAlias(int playStyle) {
    if (playStyle == 500) return "tech_style";
    if (playStyle == 600) return "combo_style";
    return playStyle == 700 ? "shoot_style" : "";
}

int ResourceTypeCompare(vamra::ResourceType me, vamra::ResourceType other) {
    using namespace vamra;
    static constexpr ResourceType ORDER[] = {
        MEDKIT,          MANAGER_XP,         PVP_RATING,        ELO,      MONEY,      XP,    PRO_POINTS, RARE_CONTRACT,
        UNIQUE_CONTRACT, LEGENDARY_CONTRACT, SUPERIOR_CONTRACT, BOOSTERS, VIP_POINTS, TICKET};
    const auto priority = [](ResourceType type) {
        const auto found = std::ranges::find(ORDER, type);
        return found == std::end(ORDER) ? -1 : found - ORDER;
    };
    return (priority(me) > priority(other)) - (priority(me) < priority(other));
}

std::string GetBootsColorByRarity(int rarityId) { return rarityId == 4 ? "EventBoots" : "BaseStyleBoots"; }

}  // namespace client
