#include "base/Content.h"
#include "base/Log.h"
#include "tables/Parameters.h"

#include <gmock/gmock.h>

using namespace tables;
using testing::IsEmpty;

TEST(TablesContent, LoadsWithoutAProblem) {
    const auto sink = base::SetLogSink([](auto, auto) {});
    const Parameters all(TablesIn(base::ContentPath("tables")));
    base::SetLogSink(sink);
    EXPECT_THAT(all.problems, IsEmpty());
}
