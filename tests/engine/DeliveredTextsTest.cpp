/*
 * Checks the texts the engine is delivered with by reading them, by playing matches with them and
 * by looking at the frames that result. Matches are played from fixed seeds. The search for
 * oddities is itself put to the test: it must find nothing with the delivered texts and certain
 * kinds once they are spoiled. The last test carries a drawn match through extra time and a
 * shoot-out and holds each period to what the viewer can show.
 */
#include "base/Content.h"
#include "engine/config/EngineTexts.h"
#include "tools/match-lab/Check.h"
#include "tools/match-lab/Oddities.h"

#include <gmock/gmock.h>
#include <set>

namespace engine {
namespace {

bool has(const Frame& frame, GameEventType type) {
    return std::ranges::count(frame.GameEvents, type, &AbstractGameEvent::EventType) > 0;
}

// The viewer animates only between a FADE_OUT and a FADE_IN, and glides over whatever else happens in a frame.
void expectFitForTheViewer(const TimeRecord& time) {
    ASSERT_TRUE(has(*time.Frames.front(), GameEventType::FADE_OUT));
    ASSERT_TRUE(has(*time.Frames.back(), GameEventType::FADE_IN));
    for (size_t i = 1; i < time.Frames.size(); ++i) {
        const Frame &before = *time.Frames[i - 1], &frame = *time.Frames[i];
        // Cuts come in pairs: a frame that fades in must be followed by one that fades out, and
        // neither may occur without the other.
        ASSERT_EQ(has(before, GameEventType::FADE_IN), has(frame, GameEventType::FADE_OUT)) << "frame " << i;
        // The first frame after a cut may show everyone somewhere else, so the distance limits do
        // not apply to it.
        if (has(frame, GameEventType::FADE_OUT)) continue;
        ASSERT_LT((frame.ballCoords - before.ballCoords).Length(), 12) << "frame " << i;
        for (const auto& [footballer, unit] : frame.FootballersInfo) {
            // Find gives null for a footballer who was not in the frame before; nobody may appear
            // without a cut.
            const UnitInfo* former = before.FootballersInfo.Find(footballer);
            ASSERT_TRUE(former) << "frame " << i;
            ASSERT_LT((unit.Coords - former->Coords).Length(), 2) << "frame " << i;
        }
    }
}

TEST(DeliveredTexts, HaveNoMistakes) {
    EXPECT_THAT(lab::FindMistakes(base::ContentPath("engine")), testing::IsEmpty());
}

TEST(DeliveredTexts, GiveNoOdditiesWhereSpoiledOnesDo) {
    const auto kinds = [](const EngineTexts& texts) {
        const Generator generator(texts.config, texts.triggers, texts.mults);
        // The set holds views and not copies, so each kind has to refer to text that outlives its
        // Oddity.
        std::set<std::string_view> found;
        for (const int seed : {1, 2, 3})
            for (const lab::Oddity& oddity : lab::FindOddities(lab::PlayMatch(generator, {}, seed)))
                found.insert(oddity.kind);
        return found;
    };
    EngineTexts texts = readEngineTexts(base::ContentPath("engine"));
    // This has to come before the spoiling, which changes the same texts in place.
    EXPECT_THAT(kinds(texts), testing::IsEmpty());

    // Replaces every occurrence and searches from the start each time, so it ends only if the
    // spoiled text does not contain the sound one.
    const auto spoil = [](std::string& text, const std::string& sound, const std::string& spoiled) {
        for (size_t at; (at = text.find(sound)) != text.npos;) text.replace(at, sound.size(), spoiled);
    };
    spoil(texts.config, R"(Z="30")", R"(Z="1")");
    spoil(texts.triggers, "$IsComradeOffside", "0.3");
    spoil(texts.triggers, "100000*$IsTimeUp", "100000*(($CurrentMinute)>43)");
    spoil(texts.triggers, R"(?IsGoalSide[$TacklingPlayer]" Value2="1")", R"(?IsGoalSide[$TacklingPlayer]" Value2="0")");
    spoil(texts.triggers, "(200+700*", "(9000+9000*");
    // The replacement ends in a 9 just before the old weight, so a weight of 5 would become 95.
    spoil(texts.triggers, R"("PassAroundAgain" Mult="PassAround" Weight=")",
          R"("Again" NextTrigger="PassAround" Weight="9)");
    // Further kinds may turn up as well, since one spoiled rule can upset more than one thing.
    EXPECT_THAT(kinds(texts), testing::IsSupersetOf({"ball_in_the_stands", "offside_when_onside",
                                                     "added_time_cut_short", "shot_backwards", "idle_spell"}));
}

TEST(DeliveredTexts, PlayACupTieToItsShootOutAsTheViewerNeedsIt) {
    const auto generator = loadGenerator();
    lab::MatchPlan plan;
    plan.mode = lab::Mode::TUTORIAL_DRAW;
    const lab::Match level = lab::PlayMatch(*generator, plan, 1);
    // Extra time is only played after a draw, so the rest would mean nothing without one.
    ASSERT_EQ(level.Stats().Scores.Home, level.Stats().Scores.Guest);
    EXPECT_EQ(level.scriptErrors + level.ceilingHits, 0);

    auto times = level.times;
    MatchOrder order(lab::MakeOrder({}, TeamType::HOME, 1), lab::MakeOrder({}, TeamType::GUEST, 1), 1, false,
                     MatchType::PLAYOFF);
    // Each period starts from the Stats of the one before, so extra time has to be added before
    // the shoot-out.
    times.push_back(generator->generateTutorialTimeWithDraw(order, TimeNumber::EXTRA_TIME, &times.back()->Stats));
    times.push_back(generator->generateAutobalancedTime(order, TimeNumber::PENALTY_SHOOTOUT, &times.back()->Stats));
    EXPECT_NE(times.back()->Stats.Scores.Home, times.back()->Stats.Scores.Guest);
    for (const auto& time : times) {
        // Names the period, as the checks themselves report only a frame number.
        SCOPED_TRACE(int(time->TimeNumber()));
        expectFitForTheViewer(*time);
    }
}

}  // namespace
}  // namespace engine
