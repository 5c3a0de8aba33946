/*
 * Checks three algorithms, Voronoi edges, optimal assignment and stable sorting, first on small
 * inputs whose answers are written out and then on larger ones. The larger Voronoi and assignment
 * inputs come from Random with a fixed seed. They are judged by a property or by brute force,
 * since no answers are written down for them. The small helpers turn each algorithm's interface
 * into a plain value that a matcher can compare.
 */
#include "engine/algorithms/Hungarian.h"
#include "engine/algorithms/StableSort.h"
#include "engine/algorithms/Voronoi.h"
#include "engine/core/Random.h"
#include "engine/math/GMath.h"

#include <gmock/gmock.h>

#include <cmath>
#include <numeric>

using namespace engine;
using testing::ElementsAre;

namespace engine {
// GoogleTest finds this by argument-dependent lookup, so it stands in namespace engine; failures
// then show sites and ends instead of raw bytes.
static void PrintTo(const GraphEdge& edge, std::ostream* out) {
    *out << edge.site1 << "|" << edge.site2 << " " << edge.x1 << "," << edge.y1 << " " << edge.x2 << "," << edge.y2;
}
}  // namespace engine

namespace {

std::vector<GraphEdge> edgesOf(const std::vector<Coords>& sites) {
    std::vector<GraphEdge> edges;
    generateVoronoi(sites, -43, 43, -28, 28, edges);
    return edges;
}

// Ends are compared through GMath::Compare and site indices exactly. Direction counts: the same
// line with its ends or its sites swapped does not match.
auto isEdge(double x1, double y1, double x2, double y2, int site1, int site2) {
    return testing::Truly([=](const GraphEdge& edge) {
        return GMath::Compare(edge.x1, x1) && GMath::Compare(edge.y1, y1) && GMath::Compare(edge.x2, x2) &&
               GMath::Compare(edge.y2, y2) && edge.site1 == site1 && edge.site2 == site2;
    });
}

// Element r of the result is the column given to row r.
std::vector<int> assignment(const std::vector<std::vector<int>>& cells) {
    const auto result =
        Hungarian(int(cells.size()), [&](int row, int column) { return cells[row][column]; }).KuhnMunkres();
    return {result.begin(), result.end()};
}

}  // namespace

TEST(Voronoi, FindsTheLinesBetweenFewSites) {
    // The bisector of y = 10 and y = 0 is y = 5, cut at the left and right bounds. Each edge is
    // expected twice.
    EXPECT_THAT(edgesOf({{0, 10}, {0, 0}}), ElementsAre(isEdge(-43, 5, 43, 5, 1, 0), isEdge(-43, 5, 43, 5, 1, 0)));
    // Sites 2.9 apart give no edge and sites 3.1 apart do, so the least distance lies between the
    // two.
    EXPECT_THAT(edgesOf({{0, 0}, {0, 2.9}}), ElementsAre());
    EXPECT_EQ(edgesOf({{0, 0}, {0, 3.1}}).size(), 2u);
    EXPECT_THAT(edgesOf({{-10, 0}, {0, 0}, {10, 0}}),
                ElementsAre(isEdge(-5, -28, -5, 28, 0, 1), isEdge(5, -28, 5, 28, 1, 2), isEdge(5, -28, 5, 28, 1, 2),
                            isEdge(-5, -28, -5, 28, 0, 1)));
}

// Every edge must be as far from its two sites as it says, and no other site may be nearer.
TEST(Voronoi, LeavesNoOtherSiteNearerToAnEdge) {
    Random random(7);
    for (int round = 0; round < 2000; ++round) {
        std::vector<Coords> sites(7 + round % 5);
        for (Coords& site : sites) site = {random.NextDouble(86) - 43, random.NextDouble(56) - 28};
        if (round % 10 == 0) sites[3] = sites[5];  // Two men on one spot.
        // Puts all sites on one horizontal line, at Y = 1 or 11, so that all bisectors are
        // parallel.
        if (round % 10 == 1)
            for (Coords& site : sites) site.Y = round % 20;
        const auto edges = edgesOf(sites);
        // Without a lower bound an empty result would pass, as the loop below would check nothing.
        EXPECT_GE(edges.size(), sites.size() / 2);
        for (const GraphEdge& edge : edges) {
            const Coords middle{(edge.x1 + edge.x2) / 2, (edge.y1 + edge.y2) / 2};
            const double distance = (sites[edge.site1] - middle).Length();
            EXPECT_NEAR(distance, (sites[edge.site2] - middle).Length(), 0.001) << round;
            // The edge's own two sites are in this loop too; the tolerance lets them pass the
            // strict comparison.
            for (const Coords& site : sites) EXPECT_GT((site - middle).Length(), distance - 0.001) << round;
        }
    }
}

TEST(Hungarian, TakesTheLargestSum) {
    EXPECT_THAT(assignment({}), ElementsAre());
    EXPECT_THAT(assignment({{-1, -4}, {-4, -1}}), ElementsAre(0, 1));
    EXPECT_THAT(assignment({{-4, -1}, {-1, -4}}), ElementsAre(1, 0));
    EXPECT_THAT(assignment({{0, 0, 0}, {0, 0, 0}, {0, 0, 0}}), ElementsAre(0, 1, 2));
    // The best sum is -1 + 0 - 1 = -2; giving row 0 its own largest cell, the 0, leaves at best 0
    // - 4 - 1 = -5.
    EXPECT_THAT(assignment({{-1, -9, 0}, {-4, -16, 0}, {-25, -1, 0}}), ElementsAre(0, 2, 1));

    Random random(3);
    for (int round = 0; round < 200; ++round) {
        std::vector<std::vector<int>> cells(5, std::vector<int>(5));
        for (auto& row : cells)
            for (int& cell : row) cell = -random.Next(2000);
        const auto sum = [&](const std::vector<int>& columns) {
            int total = 0;
            for (int row = 0; row < 5; ++row) total += cells[row][columns[row]];
            return total;
        };
        // next_permutation visits all 120 orders only when it starts from the sorted one.
        std::vector<int> columns{0, 1, 2, 3, 4};
        int best = sum(columns);
        while (std::next_permutation(columns.begin(), columns.end())) best = std::max(best, sum(columns));
        // Sums are compared, not columns, because two assignments may tie.
        EXPECT_EQ(sum(assignment(cells)), best);
    }
}

TEST(StableSort, KeepsTheOrderOfEqualsAndBearsAnyComparison) {
    // The second number is the starting position, so it shows whether equal first numbers kept
    // their order.
    std::vector<std::pair<int, int>> pairs{{3, 0}, {1, 1}, {3, 2}, {2, 3}, {1, 4}};
    stableSort(pairs, [](auto a, auto b) { return a.first < b.first; });
    EXPECT_THAT(pairs, ElementsAre(testing::Pair(1, 1), testing::Pair(1, 4), testing::Pair(2, 3), testing::Pair(3, 0),
                                   testing::Pair(3, 2)));

    std::vector<int> numbers(100), sorted(100);
    std::iota(numbers.begin(), numbers.end(), 0);
    sorted = numbers;
    // This is no valid ordering: for a = b = 3 it gives 60 % 3 == 0, so 3 comes before itself. The
    // sort must still end with every number present once.
    stableSort(sorted, [](int a, int b) { return (a * 7 + b * 13) % 3 == 0; });
    EXPECT_THAT(sorted, testing::UnorderedElementsAreArray(numbers));
}
