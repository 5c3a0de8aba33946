/*
 * Searches for a lineup that beats the one StrongestEleven chose. Random squads are drawn, a Pitch
 * holds the chosen places, and two drags in a row are tried on it in all combinations; a result
 * counts only if it is a valid formation with at least as many men at home. Places run parallel to
 * the men, man i standing on places[i], and UNDEFINED_POSITION means he is not playing. A second
 * test covers squads that are too small.
 */
#include "protocol/StrongestEleven.h"

#include <gtest/gtest.h>
#include <algorithm>
#include <random>

namespace protocol {
namespace {

using namespace vamra;

// GK must stay first: second positions are drawn from index 1 on, so they are never the goal.
constexpr std::array PLACES{GK, LD, CD, RD, LWD, DM, RWD, LM, CM, RM, LW, AM, RW, LF, CF, RF};

// A lineup under the player's hands.
struct Pitch {
    const std::vector<Candidate>& men;
    std::vector<Position> places;

    // Positions are bit flags, so where can join several; ~0 counts everyone who has a place.
    long Count(int where) const {
        return std::ranges::count_if(places, [where](Position place) { return place & where; });
    }
    bool IsFormation() const {
        const long defenders = Count(LD | CD | RD | LWD | RWD), forwards = Count(LF | CF | RF);
        // The goal is for keepers only, and a keeper plays nowhere else.
        for (size_t i = 0; i < men.size(); ++i)
            if (places[i] && (places[i] == GK) != (men[i].position == GK)) return false;
        return Count(~0) == 11 && Count(GK) == 1 && defenders >= 3 && defenders <= 5 && forwards >= 1 && forwards <= 3;
    }
    int AtHome() const {
        int count = 0;
        // Asking for a place first leaves out men who don't play, whose missing second position
        // would otherwise match.
        for (size_t i = 0; i < men.size(); ++i)
            count += places[i] && (places[i] == men[i].position || places[i] == men[i].combination);
        return count;
    }
    int Strength() const {
        int sum = 0;
        for (size_t i = 0; i < men.size(); ++i) sum += places[i] ? men[i].strength : 0;
        return sum;
    }

    // Swaps man i with one on the field, moves him to a place with room or takes him off, and
    // undoes each change after calling then. The middle places hold three men, the others one.
    // Calls can be nested, as long as then leaves the places as it found them.
    template <class Then>
    void AfterEachDrag(Then then) {
        for (size_t i = 0; i < men.size(); ++i) {
            for (size_t onto = 0; onto < men.size(); ++onto) {
                if (i == onto || !places[onto]) continue;
                std::swap(places[i], places[onto]);
                then();
                std::swap(places[i], places[onto]);
            }
            const Position was = places[i];
            for (const Position place : PLACES)
                if (Count(place) < (place & (CD | DM | CM | AM | CF) ? 3 : 1)) {
                    places[i] = place;
                    then();
                    places[i] = was;
                }
            places[i] = UNDEFINED_POSITION;
            then();
            places[i] = was;
        }
    }
};

TEST(StrongestEleven, NoTwoDragsMakeItStronger) {
    std::mt19937 dice(7);
    const auto upTo = [&](int most) { return static_cast<int>(dice() % (most + 1)); };
    constexpr std::array squad{GK, LD, CD, CD, CD, RD, LM, CM, CM, CM, RM, DM, AM, LW, CF, CF, CF, RF, LF, RD};
    for (int round = 0; round < 12; ++round) {
        std::vector<Candidate> men;
        // The first eleven always come, so no squad is too small; later ones come two times in
        // three.
        for (const Position position : squad)  // Some are hurt or suspended.
            if (position == GK || men.size() < 11 || upTo(2) > 0)
                men.push_back({position, upTo(3) ? UNDEFINED_POSITION : PLACES[1 + upTo(14)], 5 + upTo(8)});
        std::ranges::shuffle(men, dice);

        Pitch pitch{men, StrongestEleven(men)};
        ASSERT_TRUE(pitch.IsFormation());
        const int atHome = pitch.AtHome(), strength = pitch.Strength();
        int best = 0;
        pitch.AfterEachDrag([&] {
            pitch.AfterEachDrag([&] {
                // A stronger lineup with fewer men at home doesn't count against the choice.
                if (pitch.Strength() > std::max(best, strength) && pitch.AtHome() >= atHome && pitch.IsFormation())
                    best = pitch.Strength();
            });
        });
        EXPECT_LE(best, strength) << "squad " << round;
    }
}

TEST(StrongestEleven, TakesWhoeverIsThere) {
    // The answer follows the order of men: the keeper with 9 plays, the one with 8 stays out and
    // fills no gap.
    const std::vector<Candidate> men{
        {GK, UNDEFINED_POSITION, 9}, {CF, UNDEFINED_POSITION, 3}, {GK, UNDEFINED_POSITION, 8}};
    EXPECT_EQ(StrongestEleven(men), (std::vector{GK, CF, UNDEFINED_POSITION}));
    EXPECT_TRUE(StrongestEleven({}).empty());
}

}  // namespace
}  // namespace protocol
