/*
 * Finds a quest by its id and sorts the tutorial rows by manager level, equal levels keeping their
 * order.
 */
#include "tables/Quests.h"

#include "tables/Rows.h"

namespace tables {

const QuestParam* QuestsParams::GetParamById(int id) const { return FindRow(Quests, &QuestParam::Id, id); }

void QuestsParams::Init() {
    std::stable_sort(QuestTutorialOrder.begin(), QuestTutorialOrder.end(),
                     [](const auto& a, const auto& b) { return a.MLevel < b.MLevel; });
}

}  // namespace tables
