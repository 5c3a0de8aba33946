#pragma once

#include "tables/DailyLogin.h"
#include "tables/ManagerProgress.h"
#include "tables/Packs.h"
#include "tables/ResourcePrices.h"

// What the tables say for the player as he stands now: his league, level, squad and progress.
// A league or level that is left out is his own.
namespace client {

const tables::ManagerProgressLevel* GetCurrentManagerLevelParm();
int64_t NickNameRenamePrice();
int CurrentLeagueBest11Delta();
int CurrentBest11DeltaOnField();

float GetCurrentRatio(vamra::ResourceType type);  // Boosters for one.
int64_t GetCountBooster(vamra::ResourceType type, int64_t resourceCount);
int64_t GetCurrentAmount(const tables::ResourcePackParam& pack);

tables::AchievementPackInfo GetCurrentAchievPackInfo();
int GetCurrentAchievPackMaxCount();

// The talents of a prize's footballers, or of one of them; for contracts, of these templates.
int GetMinTalent(const tables::PrizeParams& prize, int league = -1, bool withTeam = true, int kickerIndex = -1);
int GetMaxTalent(const tables::PrizeParams& prize, int league = -1, int kickerIndex = -1);
int GetMinTalent(const std::set<int>& templates, int league = -1, bool withTeam = true);
int GetMaxTalent(const std::set<int>& templates, int league = -1);

tables::PackReward GetReward(const tables::Pack& pack, int league = -1, int managerLevel = -1);

tables::ResourcesParameter GetRewardByDay(const tables::DailyLoginTierParams& tier, int day);
std::vector<tables::ResourcesParameter> RewardsSum(const tables::DailyLoginTierParams& tier);

}  // namespace client
