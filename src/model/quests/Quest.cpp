/*
 * Reads a quest's state from the server's record, while the table's row tells whether it has a
 * counter and may fix its priority.
 */
#include "model/quests/Quest.h"

#include <algorithm>

namespace client {

vamra::QuestType Quest::Type() const { return _record->type(); }
const vamra::Reward& Quest::Reward() const { return _record->reward(); }
bool Quest::Completed() const { return _record->complete(); }
int64_t Quest::CurrentProgress() const { return HasCounter() ? _record->current_progress() : Completed(); }
int64_t Quest::TotalProgress() const { return HasCounter() ? _record->total_progress() : 1; }

// A priority of 0 in the table means none is set. Then 3 of 4 done gives 75, and 5 of 4 is clamped
// to 100. A total of 0 can't be divided by, so completion alone decides.
int Quest::Priority() const {
    if (_row.Priority != 0) return _row.Priority;
    if (TotalProgress() <= 0) return Completed() ? 100 : 0;
    const float done = static_cast<float>(CurrentProgress()) / static_cast<float>(TotalProgress());
    return static_cast<int>(std::clamp(done * 100, 0.f, 100.f));
}

std::vector<FormatValue> Quest::TextReplacement() const {
    return {_record->description_param().begin(), _record->description_param().end()};
}

std::string Quest::ToString() const {
    return Format("Name: [{0}], Progress: [{1} / {2}], Completed: [{3}]", Name(), CurrentProgress(), TotalProgress(),
                  Completed());
}

}  // namespace client
