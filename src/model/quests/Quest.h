#pragma once

#include "base/Text.h"
#include "protocol/Fwd.h"
#include "tables/Quests.h"

#include <memory>

namespace client {

// A daily quest or an achievement: its row of the table and the server's latest record of it.
class Quest {
public:
    Quest(std::shared_ptr<const vamra::Quest> record, const tables::QuestParam& row)
        : _record(std::move(record)), _row(row) {}
    void Initialize(std::shared_ptr<const vamra::Quest> record) { _record = std::move(record); }

    int Id() const { return _row.Id; }
    vamra::QuestType Type() const;
    tables::QuestPanelType PanelType() const { return _row.EnumQuestType(); }
    const vamra::Reward& Reward() const;

    // One without a counter stands at 0 or 1 of 1.
    bool Completed() const;
    bool HasCounter() const { return _row.HasCounter == 1; }
    int64_t CurrentProgress() const;
    int64_t TotalProgress() const;
    int Priority() const;  // The table's, or else how many percent are done.

    // Keys of the translations, and the values to put into them.
    std::string Name() const { return Format("quest_{0}_title", Id()); }
    std::string Description() const { return Format("quest_{0}_desc", Id()); }
    std::vector<FormatValue> TextReplacement() const;

    const std::string& TargetType() const { return _row.Target; }  // Where its button leads.
    std::string IconName() const { return _row.Icon + ".png"; }
    std::string ToString() const;

    bool operator==(const Quest& other) const { return Id() == other.Id(); }

private:
    std::shared_ptr<const vamra::Quest> _record;
    const tables::QuestParam& _row;
};

}  // namespace client
