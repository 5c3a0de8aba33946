/*
 * Checks that the game's content fits together: templates load, and what the tables, languages,
 * resources and perks refer to has its text, picture and model. The first two tests look at the
 * templates alone. The others share a fixture that puts the real tables into the running test
 * game. Many of their lookups drop the result on purpose, because a missing picture or model is
 * logged and the fixture fails the test at its end if the log is not empty.
 */
#include "app/assets/AssetsManager.h"
#include "app/assets/Styles.h"
#include "base/Content.h"
#include "base/Files.h"
#include "base/Xml.h"
#include "model/ResourceTexts.h"
#include "model/base/Building.h"
#include "model/quests/Quest.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Search.h"
#include "platform/space/Mesh.h"
#include "platform/space/MeshMaterial.h"
#include "protocol/ClubResources.h"
#include "screens/base/BuildingWorldView.h"
#include "screens/competitions/marathons/MarathonViews.h"
#include "server/squad/Footballers.h"
#include "tests/app/TestGame.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cups/Cup3D.h"
#include "ui/windows/WindowsUtils.h"

#include <enum.pb.h>
#include <gmock/gmock.h>
#include <algorithm>
#include <set>

namespace client {
namespace {

using testing::IsEmpty;

TEST(Content, EveryTemplateLoadsAndHasANameOfItsOwn) {
    TestGame game;
    std::set<std::string> names;
    for (const auto& file : ContentFiles("templates", ".xml")) {
        // Templates are fetched by file name without folder or extension, so two files of one name
        // in different folders would clash.
        EXPECT_TRUE(names.insert(file.stem()).second) << file;
        EXPECT_NO_THROW(ContentTemplates().Get(file.stem())) << file;
    }
    // The other direction: a prefab name known to the code must have its file.
    for (const auto& [name, value] : Names(PrefabNames())) EXPECT_TRUE(names.contains(std::string(name))) << name;
}

TEST(Content, EveryKeyOfATemplateHasAnEnglishText) {
    TestGame game;
    // Labels that start hidden are searched too, since they may be shown later. A label without an
    // alias needs no translation and passes.
    for (const auto& file : ContentFiles("templates", ".xml"))
        for (const TovikUIText* label :
             GetAllInChildren<TovikUIText>(ContentTemplates().Get(file.stem()), Inactive::INCLUDED))
            EXPECT_TRUE(label->Alias().empty() || Localization::Contains(label->Alias()))
                << file << ": " << label->Alias();
}

// Whoever adds a row to the tables, a language, a resource or a perk hears here what else it needs.
class ContentOf : public testing::Test {
protected:
    // Members are built before this body runs, so the game already exists when it receives the
    // tables.
    ContentOf() {
        Game::SetParameters(std::make_unique<tables::Parameters>(tables::TablesIn(base::ContentPath("tables"))));
    }
    // A missing picture or model is logged.
    ~ContentOf() override { EXPECT_THAT(game.log, IsEmpty()); }

    // Failures do not stop the loop, so one run names all the missing keys.
    static void ExpectTexts(const std::vector<std::string>& keys) {
        for (const std::string& key : keys) EXPECT_TRUE(Localization::Contains(key)) << key;
    }

    // Must stay above assets, which is asked of Game once this object has been built. The log is
    // still readable in the destructor's body, because members are destroyed after it.
    TestGame game;
    const AssetsManager& assets = Game::AssetsManager();
};

// What a translation lacks, its players would read in English.
TEST_F(ContentOf, EveryLanguage) {
    // Gathers the Title of each text in a language's files. A set drops repeated keys, so those
    // are left to InitWith further down.
    const auto keysOf = [](const LanguageParams& language) {
        std::set<std::string> keys;
        for (const auto& file : ContentFiles(language.Path, ".xml")) {
            const XmlFile texts(file, ReadFile(file));
            for (const auto text : texts.Root().first_child().children()) keys.insert(text.attribute("Title").value());
        }
        return keys;
    };
    const std::set<std::string> english = keysOf(*Localization::GetLanguageParam(Language::English));
    // A copy, so that the loop does not walk Localization's own list while InitWith is changing
    // the language.
    const std::vector languages(Localization::GetLanguagesParams().begin(), Localization::GetLanguagesParams().end());
    for (const LanguageParams& language : languages) {
        std::vector<std::string> inOneOnly;
        // Finds keys that only one side has, in both directions: a missing translation and a key
        // English does not know. It needs sorted input, which std::set provides.
        std::ranges::set_symmetric_difference(keysOf(language), english, std::back_inserter(inOneOnly));
        EXPECT_THAT(inOneOnly, IsEmpty()) << "Missing, or not English: " << language.Name;
        EXPECT_TRUE(Game::Parameters().CountriesParams.GetCountryById(language.FlagId)) << language.Name;
        Localization::InitWith(language.Language);  // Keys that stand twice are logged.
    }
}

TEST_F(ContentOf, EveryBuilding) {
    // Ids of the buildings that have a place in the ClubBase template; a row in the tables without
    // one could not be shown there.
    std::set<int> places;
    for (const auto* place : GetAllInChildren<BuildingWorldView>(ContentTemplates().Get("ClubBase")))
        places.insert(place->BuildingId());
    for (const tables::BuildingParams& row : Game::Parameters().BuildingsParameters.Buildings) {
        EXPECT_TRUE(places.contains(row.Id)) << row.Name;
        ExpectTexts({row.Name, row.Description});
        const Building building(row, nullptr);
        // Each upgrade level has a prefab of its own, so adding a level to the table calls for
        // another model.
        for (const auto& upgrade : row.Upgrades) Mesh::Find("base/" + building.Prefab(upgrade.Level));
    }
}

TEST_F(ContentOf, EveryQuest) {
    for (const tables::QuestParam& row : Game::Parameters().QuestsParams.Quests) {
        const Quest quest(nullptr, row);
        ExpectTexts({quest.Name(), quest.Description()});
        assets.GetSprite(ResourceNames::QuestImages, quest.IconName());
        EXPECT_TRUE(WindowsUtils::IsValid(quest.TargetType())) << row.Id;
        for (const auto& reward : row.Rewards) {
            // May be null for a resource without fields, hence the check before inReward is read.
            const protocol::ResourceFields* fields = protocol::FieldsOf(reward.ResourceType());
            EXPECT_TRUE(fields && fields->inReward) << "a quest cannot show " << reward.Type;
        }
    }
}

TEST_F(ContentOf, EveryResource) {
    // Runs through the numbers from MONEY up to and including the maximum, so a new resource is
    // covered without a change here. A gap in the numbering would be tested as if it were a
    // resource.
    for (int value = vamra::MONEY; value <= vamra::ResourceType_MAX; ++value) {
        const auto type = static_cast<vamra::ResourceType>(value);
        ExpectTexts({ToResourceAlias(type), ToHintAlias(type), tables::NameOf(type) + "_reward"});
        EXPECT_TRUE(GameColorPalette::GetColor(tables::NameOf(type))) << "palette.json: " << tables::NameOf(type);
        GetResourceIconNormal(type);
        const bool isKept = std::ranges::count(protocol::AllResources(), type, &protocol::ResourceFields::type);
        // ULTIMATE_CONTRACT is the one resource that may be absent from AllResources.
        EXPECT_TRUE(isKept || type == vamra::ULTIMATE_CONTRACT) << ToResourceAlias(type);
    }
}

TEST_F(ContentOf, EveryKit) {
    // A kit needs one picture per colour in both folders: kit 3 with two colours needs 3_1.png and
    // 3_2.png in each, besides its mask.
    const tables::PlayersKits& kits = Game::Parameters().PlayerKitsParams.PlayersKits;
    for (const auto& list : {kits.BaseKits, kits.ExtraKits})
        for (const tables::Kit& kit : list) {
            ExpectTexts({kit.Name});
            for (const ResourceNames folder : {ResourceNames::Shirts, ResourceNames::CropShirts})
                for (int layer = 1; layer <= kit.Colors; ++layer)
                    assets.GetSprite(folder, Format("{0}_{1}.png", kit.Id, layer));
            EXPECT_TRUE(FindTexture(Format("figures/masks/mask_{0:00}", kit.Id))) << kit.Name;
        }
}

TEST_F(ContentOf, EveryPerk) {
    for (int value = 0; value < vamra::PerkType_ARRAYSIZE; ++value) {
        if (value == vamra::NONE_PERK) continue;
        const std::string name = vamra::PerkType_Name(value);
        // The cast works only while both enums give a perk the same number. The comparison of
        // names below catches a perk added to one of them or put in another order.
        const auto perk = static_cast<engine::Perk>(value);
        EXPECT_EQ(ToText(perk), name);
        ExpectTexts({name, name + "_desc", "hint_sp_ab_" + name});
        // Asked for only so that a missing picture gets into the log.
        PerkSprite(perk);
        // A goalkeeper and a forward stand for the rest: a perk that neither of them can have
        // fails here.
        EXPECT_TRUE(std::ranges::count(server::PerksFor(vamra::GK), value) ||
                    std::ranges::count(server::PerksFor(vamra::CF), value))
            << "nobody may have " << name;
    }
    // The loop skips NONE_PERK, so its number is compared separately.
    EXPECT_EQ(int{vamra::NONE_PERK}, static_cast<int>(engine::Perk::NONE));
}

TEST_F(ContentOf, EveryCompetition) {
    // Cup models are looked up by the name in a tier or by one made from a division's id, so a new
    // division needs a model too.
    const tables::Parameters& all = Game::Parameters();
    for (const auto& tournament : all.PvPTournamentParameters.Tournaments) {
        ExpectTexts({tournament.Name});
        for (const auto& tier : tournament.Tiers) Mesh::Find("cups/" + tier.Cup);
    }
    for (const auto& division : all.ChampionshipParameters.Divisions)
        Mesh::Find("cups/" + ChampionshipCupName(division.DivisionID));
    for (const auto& division : all.ChampionsLeagueParameters.Divisions)
        Mesh::Find("cups/" + ChampionsLeagueCupName(division.DivisionID));
    for (const auto& marathon : all.MarathonParams.Marathons) {
        ExpectTexts({marathon.Name, marathon.PointsAlias});
        // Both pictures are loaded for the sake of the log.
        for (const std::string& picture : {marathon.Banner, marathon.Background}) MarathonPicture(picture);
    }
    for (const auto& visit : all.WorldTourParameters.Countries()) {
        ExpectTexts({visit.ZoneAlias});
        // The tour's countries must also be in the general list of countries, under the same id.
        EXPECT_TRUE(all.CountriesParams.GetCountryById(visit.CountryID)) << visit.CountryID;
    }
}

}  // namespace
}  // namespace client
