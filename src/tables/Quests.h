#pragma once

#include "tables/Actions.h"
#include "tables/Rewards.h"

namespace tables {

enum class QuestPanelType { Daily, Achievement };

struct QuestsTutorialParam {
    int MLevel = 0;
    std::vector<int> ID;

    void Describe(auto& d) { d("MLevel", MLevel)("ID", ID); }
};

struct QuestParam {
    int Id = 0;
    QuestPanelType QuestType = QuestPanelType::Daily;
    std::string Name;
    std::string Target;  // Where the button leads.
    std::string Icon;
    int HasCounter = 0, Priority = 0;
    std::string AchievementId;
    int HasTimer = 0;

    // The game server's side: what is counted, how often, from which manager level on, after which quest, and the pay.
    tables::Action Action = Action::None;
    int Building = 0;  // Whose level counts.
    int64_t Count = 1;
    int ManagerLevel = 0, After = 0;
    std::vector<ResourcesParameter> Rewards;

    QuestPanelType EnumQuestType() const { return QuestType; }

    void Describe(auto& d) {
        d("Id", Id)("QuestType", QuestType)("Name", Name)("Target", Target)("Icon", Icon)("HasCounter", HasCounter);
        d("Priority", Priority)("AchievementId", AchievementId)("HasTimer", HasTimer)("Action", Action);
        d("Building", Building)("Count", Count)("ManagerLevel", ManagerLevel)("After", After)("Rewards", Rewards);
    }
};

struct QuestsParams {
    std::vector<QuestsTutorialParam> QuestTutorialOrder;  // By manager level, ascending.
    std::vector<QuestParam> Quests;

    const QuestParam* GetParamById(int id) const;

    void Init();
    void AfterReading() { Init(); }
    void Describe(auto& d) { d("QuestTutorialOrder", QuestTutorialOrder)("Quests", Quests); }
};

}  // namespace tables
