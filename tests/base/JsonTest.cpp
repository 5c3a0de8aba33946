#include "base/Json.h"

#include <gtest/gtest.h>
#include <array>

namespace base {
namespace {

enum class Kind { Money, Xp };
std::array<std::pair<std::string_view, Kind>, 2> Names(Kind) { return {{{"Money", Kind::Money}, {"Xp", Kind::Xp}}}; }

struct Reward {
    Kind Type = Kind::Money;
    int Amount = 1;
    void Describe(Description& d) { d.FIELDS(Type, Amount); }
};
struct Coefficient : Reward {
    float Amount = 0.5f;  // Hides the whole one.
    void Describe(Description& d) {
        Reward::Describe(d);
        d.FIELDS(Amount);
    }
};
struct Table {
    int64_t Id = -1;
    bool Open = true;
    std::string Name = "none";
    std::vector<Reward> Rewards = {{}, {}};
    std::vector<Coefficient> Coefficients;
    std::vector<std::vector<int>> Grid;
    std::map<std::string, std::map<int, double>> Deltas;
    std::vector<std::pair<std::string, int>> Ordered;
    bool complete = false;
    void Describe(Description& d) { d.FIELDS(Id, Open, Name, Rewards, Coefficients, Grid, Deltas, Ordered); }
    void AfterReading() { complete = true; }
};

TEST(Json, FillsDescribedFieldsAndWritesThemBack) {
    const auto table = FromJson<Table>(R"({
        "Id": 9007199254740993, "Unknown": [1, {}], "name": "other case", "Name": null,
        "Rewards": [{"Type": "Xp", "Amount": 3.0}], "Coefficients": [{"Amount": 1.25}],
        "Grid": [[1, 2], []], "Deltas": {"b": {"7": 0.5}}, "Ordered": {"z": 1, "a": 2}})",
                                       "t.json");
    EXPECT_EQ(table.Id, 9007199254740993);
    EXPECT_TRUE(table.Open && table.complete);
    EXPECT_EQ(table.Name, "none");
    ASSERT_EQ(table.Rewards.size(), 1u);
    EXPECT_EQ(table.Rewards[0].Type, Kind::Xp);
    EXPECT_EQ(table.Rewards[0].Amount, 3);
    EXPECT_EQ(table.Coefficients.at(0).Amount, 1.25f);
    EXPECT_EQ(table.Coefficients.at(0).Reward::Amount, 1);
    EXPECT_EQ(table.Deltas.at("b").at(7), 0.5);
    EXPECT_EQ(table.Ordered.at(0).first, "z");

    EXPECT_EQ(ToJson(table),
              R"({"Id":9007199254740993,"Open":true,"Name":"none","Rewards":[{"Type":"Xp","Amount":3}],)"
              R"("Coefficients":[{"Type":"Money","Amount":1.25}],"Grid":[[1,2],[]],"Deltas":{"b":{"7":0.5}},)"
              R"("Ordered":{"z":1,"a":2}})");
}

TEST(Json, ErrorsNameFileAndPlace) {
    const std::string deep = R"({"Id": )" + std::string(500'000, '[') + std::string(500'000, ']') + "}";
    const struct {
        const char *text, *error;
    } cases[] = {
        {R"({"Rewards": [{}, {"Amount": "x"}]})", "t.json: Rewards[1].Amount: a number that fits expected, not \"x\""},
        {R"({"Rewards": [{"Amount": 1.5}]})", "t.json: Rewards[0].Amount: a number that fits expected, not 1.5"},
        {R"({"Rewards": [{"Amount": 3000000000}]})",
         "t.json: Rewards[0].Amount: a number that fits expected, not 3000000000"},
        {R"({"Rewards": [{"Type": "Gold"}]})", "t.json: Rewards[0].Type: a text that fits expected, not \"Gold\""},
        {R"({"Deltas": {"a": {"x": 1}}})", "t.json: Deltas.a.x: another key expected, not \"x\""},
        {"[]", "t.json: an object expected, not []"},
        {"{\n\"Id\": 1,\n}", "t.json:3: no valid JSON here"},
        {R"({"Id": 1e999})", "t.json: a number is too large"},
        {deep.c_str(), "t.json: nested too deeply"},
        {"", "t.json:1: no valid JSON here"},
    };
    for (const auto& [text, error] : cases) try {
            FromJson<Table>(text, "t.json");
            ADD_FAILURE() << "read: " << text;
        } catch (const std::runtime_error& e) { EXPECT_STREQ(e.what(), error); }
}

}  // namespace
}  // namespace base
