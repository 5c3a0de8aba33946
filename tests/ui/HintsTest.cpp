#include "model/GameState.h"
#include "model/Settings.h"
#include "model/quests/QuestsManager.h"
#include "model/squad/PlayerTeam.h"
#include "platform/animation/Animator.h"
#include "platform/scene/Scenes.h"
#include "tables/Parameters.h"
#include "tests/ui/WidgetRig.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/PlayerCell.h"

#include "ui/hints/MiniPlayerProfileHint.h"
#include "ui/hints/RewardHints.h"
#include "ui/hints/TextHint.h"
#include "ui/hints/Tooltips.h"
#include "ui/widgets/FlagItem.h"

namespace client {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;

class Hints : public WidgetRig {
protected:
    static BaseHint* Open() { return Game::HintsController->LastHint(); }
    std::vector<std::string> Show(const HintData& data) {
        Game::HintsController->ShowHint(target.transform, data);
        return TextsOf(Open()->GetObject());
    }
    Object& target = Make("<object name='target' size='60'><Image/><TextHintCreator Text='Some words'/></object>");
};

TEST_F(Hints, StandWhereThereIsRoomAndPointAtTheirTarget) {
    using enum HintLayout;
    const struct {
        vec2 at;
        HintLayout asked, side;
    } cases[] = {{{0, 0}, Vertical, Top},        {{0, 480}, Vertical, Bottom},    {{-890, 0}, Vertical, Top},
                 {{890, 480}, Vertical, Bottom}, {{0, 0}, Horizontal, Right},     {{890, 0}, Horizontal, Left},
                 {{0, -480}, Left, Left},        {{-890, 480}, Horizontal, Right}};
    for (const auto& [at, asked, side] : cases) {
        SCOPED_TRACE(Format("{0} {1} {2}", at.x, at.y, ToText(asked)));
        TextHintData data;
        data.Text = "Three\nlines of\nrather many words";
        data.HintLayout = asked;
        target.transform.SetAnchoredPosition(at);
        Show(data);
        Run(.3);
        EXPECT_EQ(Open()->HintLayout(), side);
        const Rect sheet = PlaceOf(Open()->HintBgRect()), aim = PlaceOf(target.transform);
        EXPECT_TRUE(Intersection(sheet, {{0, 0}, {1920, 1080}}) == sheet);
        EXPECT_TRUE(Intersection(sheet, aim).IsEmpty());
        const RectTransform& arrow = Open()->GetObject().Find("hintBgRect/arrowRect")->transform;
        EXPECT_NEAR(glm::distance(vec2(arrow.ToWorld({0, Open()->HintOffset() + 1, 0})), aim.Center()), 30, .1);
    }
}

TEST_F(Hints, ATallOneStaysOnTheScreen) {
    TextHintData data;
    for (int line = 0; line < 20; ++line) data.Text += "words\n";
    data.HintLayout = HintLayout::Right;
    for (const float y : {-200.f, 200.f}) {
        target.transform.SetAnchoredPosition({0, y});
        Show(data);
        Run(.3);
        const Rect sheet = PlaceOf(Open()->HintBgRect());
        EXPECT_GT(sheet.Size().y, 700);
        EXPECT_TRUE(Intersection(sheet, {{0, 0}, {1920, 1080}}) == sheet);
        const RectTransform& arrow = Open()->GetObject().Find("hintBgRect/arrowRect")->transform;
        EXPECT_NEAR(arrow.ToWorld(vec3(0)).y, 540 + y, 1);
    }
}

TEST_F(Hints, CloseByTimePressKeyAndScene) {
    const std::function<void()> ends[] = {[&] { Run(3); },
                                          [&] {
                                              Press({5, 5}), Release();
                                          },
                                          [&] { Signal(Input::Press{Key::ESCAPE}); },
                                          [] { Game::World().Shared<Scenes>().Load("Main"); }};
    Click(target);
    Game::HintsController->SetAutoCloseTime(0);  // The next showing has its usual time again.
    Run(10);
    EXPECT_TRUE(Open());
    for (const auto& end : ends) {
        Click(target);
        Run(.4);
        ASSERT_TRUE(Open());
        EXPECT_EQ(Game::HintsController->GetObject().Children().size(), 1u);
        end();
        Run(.2);
        EXPECT_FALSE(Open());
        EXPECT_THAT(Game::HintsController->GetObject().Children(), IsEmpty());
    }
}

TEST_F(Hints, CreatorsKnowPositionsResourcesAndCountries) {
    Object& resource = Make("<object><Image/><ResourceHintCreator _resourceType='RareContract'/></object>");
    Click(resource);
    EXPECT_THAT(TextsOf(Open()->GetObject()), ElementsAre(HasSubstr("Collect 10 contracts")));

    Object& flag = Make("<use template='Flag' position='300 0'><TextHintCreator/></use>");
    const tables::Country& country = game.Tables().CountriesParams.Countries.at(0);
    flag.Get<FlagItem>()->SetFlagID(country.id);
    Click(flag);
    EXPECT_THAT(TextsOf(Open()->GetObject()), ElementsAre(Localization::Get(country.alias).String));

    Object& badges = Make(R"(<object position="600 0"><Image/><PlayerPositionHintCreator/>
        <use name="positionItem" template="PositionItem"/><use name="combinationItem" template="PositionItem"/></object>)");
    badges.Find("positionItem")->Get<PositionItem>()->SetPosition(engine::Positions::GK);
    badges.Find("combinationItem")->Get<PositionItem>()->SetPosition(engine::Positions::CD);
    Click(badges);
    EXPECT_THAT(TextsOf(Open()->GetObject()), ElementsAre("Goalkeeper \\ Centre back"));
}

TEST_F(Hints, EveryPackAndKitOfTheTablesHasItsPicturesAndTexts) {
    std::vector<std::string> texts;
    const auto show = [&](const HintData& data) { std::ranges::copy(Show(data), std::back_inserter(texts)); };
    RewardsHintData pack;
    pack.LeagueID = 2;
    for (const auto& row : game.Tables().PacksParameters.SponsorPacks) pack.PackID = row.Id, show(pack);
    for (const auto& row : game.Tables().PacksParameters.ShopPacks)
        for (const auto& [name, type] : base::Names(pack.PackType).subspan(1))
            pack.PackID = row.Id, pack.PackType = type, show(pack);
    UniformHintData kit;
    const auto& kits = game.Tables().PlayerKitsParams.PlayersKits;
    for (const auto* list : {&kits.BaseKits, &kits.ExtraKits})
        for (const auto& row : *list) kit.KitId = row.Id, show(kit);
    EXPECT_THAT(texts, IsSupersetOf({"Global sponsor", "Achievement pack", "Legendary pack", "Crown"}));
    EXPECT_THAT(texts, Not(Contains(testing::ContainsRegex("[a-zA-Z]_|\\{"))));

    kit.KitId = pack.PackID = 999;
    EXPECT_THAT(Show(kit), IsEmpty());
    EXPECT_THAT(Show(pack), IsEmpty());
    EXPECT_EQ(TakeProblems().size(), 2u);
}

TEST_F(Hints, ATournamentShowsItsRoundsAndItsPackUntilTheTierIsWon) {
    PvPTournamentRewardsHintData data;
    data.TierParams = &Game::Parameters().PvPTournamentParameters.Tournaments.at(0).Tiers.at(0);
    data.EventParam = &Game::Parameters().TouramentEventsParam.PvpTournamentsEvents.at(0);
    const auto before = Show(data);
    EXPECT_THAT(before, IsSupersetOf({"Bronze cup pack", "Quarter-final"}));
    EXPECT_THAT(before, Not(Contains("Round of 16")));

    auto& won = *Game::DetailedProfile()->mutable_pvp_tournaments()->add_event_tiers();
    won.set_key(data.EventParam->EventId);
    won.set_value(1);
    EXPECT_THAT(Show(data), Not(Contains("Bronze cup pack")));
    EXPECT_GT(Show(data).size(), before.size());
}

TEST_F(Hints, RaritiesComeWithTheirChancesAsFarAsTheyFit) {
    RarityTalentHintData data;
    data.Rarities = {1, 2};
    data.RareChance = {{2, "15%"}};
    const auto texts = Show(data);
    EXPECT_THAT(texts, IsSupersetOf({"Rare", "Unique", "Strength: +4", "Chance: 15%"}));
    EXPECT_THAT(texts, Contains(HasSubstr("Chance")).Times(1));
    data.Rarities.resize(6);
    EXPECT_THAT(Show(data), ElementsAre("Talent"));
    EXPECT_THAT(TakeProblems(), ElementsAre(HasSubstr("count = 6 is higher than max value for hint - 5")));
}

TEST_F(Hints, TheQuestBadgeLeadsOnAlsoAfterASlowPress) {
    QuestBadgeHintData data;
    data.QuestInfo = Game::State().Quests().ActiveQuests().at(0);
    EXPECT_THAT(Show(data), Contains(Format("0 / {0}", data.QuestInfo->TotalProgress())));
    EXPECT_EQ(Game::Settings().ShownBadgeQuestID(), data.QuestInfo->Id());

    data.QuestInfo = nullptr;  // The last one's target is forgotten.
    EXPECT_EQ(Show(data).size(), 1u);
    Run(.3);
    Press(PlaceOf(Open()->HintBgRect()).Center());
    Run(.5);
    Release();
    EXPECT_THAT(windows.asked, ElementsAre(PrefabNames::QuestsWindow));
    EXPECT_EQ(windows.arguments.back().Get<int>(0), 1);
}

TEST_F(Hints, AProfileAgreesWithItsCardAndGivesItBackAsItWas) {
    Object& card = Make(R"(<object name="card"><Animator clips="Pulse"/><PlayerCell/>
        <PlayerCellData HintAnimator="card" RedCardObj="mark" LightInjuryObj="mark"/>
        <use name="LevelItem" template="PlayerLevelItem"/><object name="mark"/></object>)");
    PlayerCell& cell = *card.Get<PlayerCell>();
    cell.Init(Game::State().Team().SortedByPosition().back());
    cell.Player()->SetStamina(.999);
    card.Find("mark")->SetActive(true);
    cell.SetStyle(PlayerStatusGlowColor::SmallProblem);
    MiniProfileHintData data;
    data.PlayerCell = &cell;
    EXPECT_THAT(Show(data), Not(Contains("99%")));
    data.BuilderType = BuilderType::HalfTime;
    const auto texts = Show(data);
    EXPECT_THAT(texts, IsSupersetOf({"Red card", "Light injury", "Shooting", "99%"}));
    EXPECT_THAT(texts, Not(Contains("Came on")));
    EXPECT_FALSE(card.Get<Animator>()->IsEnabled());

    cell.SetStyle(PlayerStatusGlowColor::Selected);
    Show(target.Get<TextHintCreator>()->Data);
    EXPECT_TRUE(card.Get<Animator>()->IsEnabled());
    EXPECT_EQ(cell.CurrentGlowStatus(), PlayerStatusGlowColor::SmallProblem);
}

TEST_F(Hints, TooltipsHurryTheOlderOnesAndAreAtMostSix) {
    for (int i = 0; i < 7; ++i) ShowTooltip("limit_text", {i, 30});
    const auto& shown = Game::TooltipsController->Tooltips();
    ASSERT_EQ(shown.size(), 6u);
    EXPECT_THAT(shown.front()->Label().ShownText(), HasSubstr("1"));
    Run(2.2);
    ASSERT_EQ(shown.size(), 1u);  // The newest, which was the first one's object, keeps the usual pace.
    EXPECT_THAT(shown.front()->Label().ShownText(), HasSubstr("6"));
    Run(1);
    EXPECT_THAT(Game::TooltipsController->GetObject().Children(), IsEmpty());
}

}  // namespace
}  // namespace client
