#include "server/ClubDates.h"

#include "base/Log.h"
#include "server/competitions/League.h"

#include <dates.pb.h>

namespace server {

namespace {
constexpr int64_t HOUR_MS = 60 * 60 * 1000;
constexpr int64_t USUAL_CORRECTION_MS = 3 * HOUR_MS;  // Not worth to begin a season anew.

struct ClockChange {
    int64_t before, now;

    int64_t Follow(int64_t date, common::DateKind kind) const {
        if (kind == common::DAY) return std::min(date, now / DAY_MS);
        // A season's rounds were played up to the wrong day, and go on from today.
        if (kind == common::MIDNIGHT) return date - (before / DAY_MS - now / DAY_MS) * DAY_MS;
        return date > now ? date - (before - now) : date;
    }
};

void MoveDates(Record& record, const ClockChange& change) {
    const auto& fields = *record.GetReflection();
    std::vector<const google::protobuf::FieldDescriptor*> present;
    fields.ListFields(record, &present);
    for (const auto* field : present) {
        const common::DateKind kind = field->options().GetExtension(common::date);
        const int count = field->is_repeated() ? fields.FieldSize(record, field) : 0;
        if (field->message_type()) {
            for (int i = 0; i < count; ++i) MoveDates(*fields.MutableRepeatedMessage(&record, field, i), change);
            if (!field->is_repeated()) MoveDates(*fields.MutableMessage(&record, field), change);
        } else if (kind != common::NO_DATE) {
            for (int i = 0; i < count; ++i)
                fields.SetRepeatedInt64(&record, field, i,
                                        change.Follow(fields.GetRepeatedInt64(record, field, i), kind));
            if (!field->is_repeated())
                fields.SetInt64(&record, field, change.Follow(fields.GetInt64(record, field), kind));
        }
    }
}
}  // namespace

bool FollowClockBack(Request& request) {
    // Older files know only the day.
    const int64_t before = std::max(request.club.saved_at(), request.club.last_seen_day() * DAY_MS);
    if (before - request.now <= USUAL_CORRECTION_MS) return false;
    base::Log(base::LogLevel::Warning, "the clock has gone back by " +
                                           std::to_string((before - request.now) / HOUR_MS) +
                                           " hours: the club's dates follow, and the league's season begins anew");
    MoveDates(request.club, {before, request.now});
    BeginSeason(request);
    return true;
}

}  // namespace server
