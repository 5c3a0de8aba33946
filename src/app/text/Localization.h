#pragma once

#include "app/text/Language.h"
#include "app/text/LocaleString.h"
#include "base/Event.h"
#include "base/Text.h"

#include <memory>

namespace base {
class Description;
}

namespace client {

// One language that the player can choose.
struct LanguageParams {
    client::Language Language = Language::English;
    std::string Path;  // A folder below content/; all its XML files together are the language's texts.
    int FlagId = 0;    // A country.
    std::string Name;  // In the language itself.
    void Describe(Description& d);
};

// The texts of the player's language by key. What a translation lacks is shown in English.
//
//   Localization::Get("game_exit").String          Localization::Format("days_left", 3)
//
// Labels take keys themselves and follow a change of the language: see TovikUIText.
class Localization {
public:
    static constexpr const char* USUAL_CONFIG = "locales/languages.json";

    // With the stored choice, else the device's language; stores what comes of it.
    static void Init(const std::string& pathToConfig = USUAL_CONFIG);
    // For tools and tests: asks neither device nor preferences.
    static void InitWith(client::Language language, const std::string& pathToConfig = USUAL_CONFIG);
    static void Reset(bool broadcastEvent);  // Reads the texts again, as when bundles have come.

    static client::Language Language();
    static void SetLanguage(client::Language language);  // One without texts becomes its fallback, or English.
    static std::span<const LanguageParams> GetLanguagesParams();
    static const LanguageParams* GetLanguageParam(client::Language language);
    static inline Event<> LanguageSwitched;

    static bool Contains(std::string_view alias);
    static LocaleString Get(std::string_view key);  // "err_" and the key where there is no such text.
    static std::shared_ptr<const LocaleString> Find(std::string_view key);
    static std::vector<std::string> GetAllAliasesContainPhrase(std::string_view phrase);

    // With number formats, as base::Format: "{0:N0}". Wrap what users typed in Literal().
    template <class... Args>
    static std::string Format(std::string_view key, const Args&... values) {
        return base::Format(Get(key).String, values...);
    }
    static std::string FormatValues(std::string_view key, std::span<const FormatValue> values);
};

}  // namespace client
