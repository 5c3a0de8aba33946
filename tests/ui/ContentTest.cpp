#include "base/Content.h"
#include "base/Xml.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Search.h"
#include "tests/app/TestGame.h"

#include <gmock/gmock.h>
#include <set>

namespace client {
namespace {

using testing::IsEmpty;

TEST(Content, EveryTemplateLoadsAndHasANameOfItsOwn) {
    TestGame game;
    std::set<std::string> names;
    for (const auto& file : ContentFiles("templates", ".xml")) {
        EXPECT_TRUE(names.insert(file.stem()).second) << file;
        EXPECT_NO_THROW(ContentTemplates().Get(file.stem())) << file;
    }
    EXPECT_FALSE(names.empty());
}

TEST(Content, EveryKeyOfATemplateHasAnEnglishText) {
    TestGame game;
    for (const auto& file : ContentFiles("templates", ".xml"))
        for (const TovikUIText* label :
             GetAllInChildren<TovikUIText>(ContentTemplates().Get(file.stem()), Inactive::INCLUDED))
            EXPECT_TRUE(label->Alias().empty() || Localization::Contains(label->Alias()))
                << file << ": " << label->Alias();
}

TEST(Content, EveryLanguageReadsWithoutComplaintAndKnowsOnlyEnglishKeys) {
    TestGame game;
    const size_t english = Localization::GetAllAliasesContainPhrase("").size();
    const std::vector languages(Localization::GetLanguagesParams().begin(), Localization::GetLanguagesParams().end());
    for (const LanguageParams& language : languages) {
        game.log.clear();
        Localization::InitWith(language.Language);
        EXPECT_THAT(game.log, IsEmpty()) << language.Name;
        EXPECT_EQ(Localization::GetAllAliasesContainPhrase("").size(), english) << language.Name;
    }
}

}  // namespace
}  // namespace client
