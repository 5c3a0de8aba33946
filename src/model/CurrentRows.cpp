#include "model/CurrentRows.h"

#include "app/Game.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/quests/QuestsManager.h"
#include "tables/Parameters.h"

namespace client {

namespace {
const tables::Parameters& Tables() { return Game::Parameters(); }
int OrOwn(int league) { return league < 0 ? CurrentLeague() : league; }
}  // namespace

const tables::ManagerProgressLevel* GetCurrentManagerLevelParm() {
    return Tables().ManagerProgress.GetManagerLevelParm(Game::ClubInfo().manager_level());
}

int64_t NickNameRenamePrice() { return Tables().GlobalParams.NickNameRenamePrice(Game::ClubInfo().nicknamecount()); }
int CurrentLeagueBest11Delta() { return Tables().GlobalParams.CurrentLeagueBest11Delta(CurrentLeague()); }
int CurrentBest11DeltaOnField() { return Tables().GlobalParams.CurrentBest11DeltaOnField(CurrentLeague()); }

float GetCurrentRatio(vamra::ResourceType type) { return Tables().ResourcePrices.GetRatio(type, CurrentLeague()); }

int64_t GetCountBooster(vamra::ResourceType type, int64_t resourceCount) {
    return Tables().ResourcePrices.GetCountBooster(type, resourceCount, CurrentLeague());
}

int64_t GetCurrentAmount(const tables::ResourcePackParam& pack) {
    return pack.GetCurrentAmount(Tables().ResourcePrices, CurrentLeague());
}

tables::AchievementPackInfo GetCurrentAchievPackInfo() {
    return Tables().PacksParameters.GetCurrentAchievPackInfo(Game::State().Quests().ShopPackRewardIndex());
}

int GetCurrentAchievPackMaxCount() {
    return Tables().PacksParameters.GetCurrentAchievPackMaxCount(Game::State().Quests().ShopPackRewardIndex());
}

int GetMinTalent(const std::set<int>& templates, int league, bool withTeam) {
    const auto team = withTeam ? std::optional(GetTeamTalent()) : std::nullopt;
    return Tables().PlayersGenerationParams.GetMinTalent(templates, OrOwn(league), team);
}

int GetMaxTalent(const std::set<int>& templates, int league) {
    return Tables().PlayersGenerationParams.GetMaxTalent(templates, OrOwn(league), GetTeamTalent());
}

int GetMinTalent(const tables::PrizeParams& prize, int league, bool withTeam, int kickerIndex) {
    return GetMinTalent(prize.GetTemplateIdsForKickerIndex(kickerIndex), league, withTeam);
}

int GetMaxTalent(const tables::PrizeParams& prize, int league, int kickerIndex) {
    return GetMaxTalent(prize.GetTemplateIdsForKickerIndex(kickerIndex), league);
}

// The tutorial's league counts as left out here, unlike with talents.
tables::PackReward GetReward(const tables::Pack& pack, int league, int managerLevel) {
    return pack.GetReward(league < 1 ? CurrentLeague() : league,
                          managerLevel < 1 ? Game::ClubInfo().manager_level() : managerLevel);
}

tables::ResourcesParameter GetRewardByDay(const tables::DailyLoginTierParams& tier, int day) {
    return tier.GetRewardByDay(day, CurrentLeague());
}

std::vector<tables::ResourcesParameter> RewardsSum(const tables::DailyLoginTierParams& tier) {
    return tier.RewardsSum(CurrentLeague());
}

}  // namespace client
