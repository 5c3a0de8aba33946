#include "app/text/Localization.h"

#include "app/Game.h"
#include "base/Content.h"
#include "base/Json.h"
#include "base/Xml.h"
#include "platform/assets/Assets.h"
#include "platform/assets/Bundle.h"
#include "platform/storage/Preferences.h"
#include "platform/system/Device.h"

#include <algorithm>
#include <set>

namespace client {

void LanguageParams::Describe(Description& d) { d.FIELDS(Language, Path, FlagId, Name); }

namespace {
constexpr const char* LANGUAGE_PREFERENCE = "LocalizationLanguage";

struct FallbacksParams {
    Language FromLanguage = Language::Unknown, ToLanguage = Language::English;
    void Describe(Description& d) { d.FIELDS(FromLanguage, ToLanguage); }
};
struct LocalizationParams {
    std::vector<FallbacksParams> Fallbacks;
    std::vector<LanguageParams> Params;
    void Describe(Description& d) { d.FIELDS(Fallbacks, Params); }

    const LanguageParams* Find(Language language) const {
        const auto found = std::ranges::find(Params, language, &LanguageParams::Language);
        return found == Params.end() ? nullptr : &*found;
    }
    const LanguageParams* GetLanguageParams(Language language) const {
        const auto fallback = std::ranges::find(Fallbacks, language, &FallbacksParams::FromLanguage);
        const LanguageParams* entry = Find(fallback == Fallbacks.end() ? language : fallback->ToLanguage);
        return entry ? entry : Find(Language::English);
    }
};

struct Table {
    std::map<std::string, std::shared_ptr<const LocaleString>, std::less<>> texts;
    std::vector<std::string> keys;  // In the order of the files.

    bool Add(const std::string& key, std::shared_ptr<const LocaleString> text) {
        if (!texts.emplace(key, std::move(text)).second) return false;
        keys.push_back(key);
        return true;
    }
};

std::optional<LocalizationParams> params;
Language current = Language::English;
Table table;

bool IsParamsLoaded() {
    if (!params) Log(LogLevel::Error, "Language params not loaded!!! Call Init first");
    return params.has_value();
}

void RefreshParams(const std::string& pathToConfig) {
    const auto text = ReadAsset(pathToConfig);
    if (!text) return Log(LogLevel::Error, "Localization: can't find file " + pathToConfig);
    try {
        params = FromJson<LocalizationParams>(*text, pathToConfig);
    } catch (const std::exception& error) { Log(LogLevel::Error, error.what()); }
}

std::set<std::string> FilesOf(const std::string& folder) {
    std::set<std::string> files;
    for (const Bundle* bundle : Bundle::All())
        for (const std::string& path : bundle->Files())
            if (path.starts_with(folder + "/") && path.ends_with(".xml")) files.insert(path);
    for (const auto& file : ContentFiles(folder, ".xml"))
        files.insert(file.lexically_relative(ContentFolder()).string());
    return files;
}

std::string InnerText(pugi::xml_node node) {
    std::string text = node.value();
    for (const auto child : node.children()) text += InnerText(child);
    return text;
}

void ReadLocaleFile(const std::string& path, Table& into) {
    const XmlFile file(path, ReadAsset(path).value_or(""));
    for (const auto entry : file.Document().child("Localization").first_child().children()) {
        if (entry.type() != pugi::node_element) continue;
        const std::string key = entry.attribute("Title").value();
        std::string text = InnerText(entry);
        for (size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, "\n");
        if (!into.Add(key, std::make_shared<LocaleString>(std::move(text))))
            Log(LogLevel::Error, Format("key [{0}] is not unique", key));
    }
}

Table Import(const LanguageParams& language) {
    Table texts;
    const auto files = FilesOf(language.Path);
    if (files.empty()) Log(LogLevel::Error, "Localization: can't find file " + language.Path);
    for (const std::string& path : files) try {
            ReadLocaleFile(path, texts);
        } catch (const std::exception& error) { Log(LogLevel::Error, error.what()); }
    return texts;
}

void Choose(Language wanted) {
    const LanguageParams* entry = params->GetLanguageParams(wanted);
    current = entry ? entry->Language : Language::English;
    Localization::Reset(true);
}

void StoreChoice() {
    Preferences& preferences = Game::Preferences();
    if (preferences.GetText(LANGUAGE_PREFERENCE) == ToText(current)) return;
    preferences.SetText(LANGUAGE_PREFERENCE, ToText(current));
    preferences.Save();
}
}  // namespace

void Localization::Init(const std::string& pathToConfig) {
    client::Language language = LanguageOfCode(ThisDevice().language);
    FromText(Game::Preferences().GetText(LANGUAGE_PREFERENCE), language);
    InitWith(language, pathToConfig);
    if (params) StoreChoice();
}

void Localization::InitWith(client::Language language, const std::string& pathToConfig) {
    RefreshParams(pathToConfig);
    if (IsParamsLoaded()) Choose(language);
}

void Localization::Reset(bool broadcastEvent) {
    table = {};
    if (const LanguageParams* entry = GetLanguageParam(current)) {
        table = Import(*entry);
        if (const LanguageParams* english = params->Find(Language::English); english && english != entry) {
            const Table rest = Import(*english);
            for (const std::string& key : rest.keys) table.Add(key, rest.texts.at(key));
        }
    }
    if (broadcastEvent) LanguageSwitched.Raise();
}

Language Localization::Language() { return current; }

void Localization::SetLanguage(client::Language language) {
    if (language == current || !IsParamsLoaded()) return;
    Choose(language);
    StoreChoice();
}

std::span<const LanguageParams> Localization::GetLanguagesParams() {
    return IsParamsLoaded() ? std::span<const LanguageParams>(params->Params) : std::span<const LanguageParams>();
}
const LanguageParams* Localization::GetLanguageParam(client::Language language) {
    return IsParamsLoaded() ? params->GetLanguageParams(language) : nullptr;
}

bool Localization::Contains(std::string_view alias) { return table.texts.contains(alias); }

std::shared_ptr<const LocaleString> Localization::Find(std::string_view key) {
    const auto found = table.texts.find(key);
    return found == table.texts.end() ? nullptr : found->second;
}

LocaleString Localization::Get(std::string_view key) {
    const auto text = Find(key);
    return text ? *text : LocaleString("err_" + std::string(key));
}

std::vector<std::string> Localization::GetAllAliasesContainPhrase(std::string_view phrase) {
    std::vector<std::string> keys;
    for (const std::string& key : table.keys)
        if (key.find(phrase) != key.npos) keys.push_back(key);
    return keys;
}

std::string Localization::FormatValues(std::string_view key, std::span<const FormatValue> values) {
    return base::FormatValues(Get(key).String, values);
}

}  // namespace client
