/*
 * Turns texts shown in another language back into the English ones they may come from.
 * LearnEnglish keeps the English wording of each key; Readings later pairs it with the same key's
 * wording in the current language. That pairing is made once per language, so the English has to
 * be learnt before the first foreign text is asked for. Answers are cached by text.
 */
#include "playtest/English.h"

#include "app/text/Localization.h"

#include <algorithm>
#include <map>
#include <regex>

namespace client::playtest {

namespace {
std::map<std::string, std::string> englishByKey;

// As a label shows it, but with its placeholders for values.
std::string Wording(const std::string& key) {
    static const std::regex things(R"(\{(image|object)[^}]*\}|\[p\]|\[br\])");
    std::string text = WithoutMarkup(std::regex_replace(Localization::Get(key).String, things, ""));
    std::ranges::replace(text, '\n', ' ');
    return std::string(Trim(text));
}

// The values, by their numbers, that make this text of that wording; nullopt: none do.
std::optional<std::vector<FormatValue>> ValuesIn(const std::string& text, const std::string& wording) {
    std::vector<FormatValue> values;
    std::string_view rest = text, form = wording;
    // "Level 7 of 9" against "Level {0} of {1}": "Level " matches, "7" is taken up to " of ", and
    // the last placeholder takes the remaining "9". Placeholder numbers have a single digit here.
    for (size_t open; (open = form.find('{')) != form.npos && rest.starts_with(form.substr(0, open));) {
        const auto number = static_cast<size_t>(form[open + 1] - '0');
        rest.remove_prefix(open);
        form.remove_prefix(form.find('}', open) + 1);
        const std::string_view value = form.empty() ? rest : rest.substr(0, rest.find(form.substr(0, form.find('{'))));
        values.resize(std::max(values.size(), number + 1), "");
        values[number] = value;
        rest.remove_prefix(value.size());
    }
    // The loop may stop early or end a value too soon, so only a text rebuilt exactly from its
    // values counts as a match.
    return FormatValues(wording, values) == text ? std::optional(values) : std::nullopt;
}

struct Dictionary {
    std::multimap<std::string, std::string> englishByWording;
    std::map<std::string, std::vector<std::string>> readingsByText;

    std::vector<std::string> Translate(const std::string& text) const {
        std::vector<std::string> readings{text};
        for (const auto& [wording, english] : englishByWording) {
            auto values = ValuesIn(text, wording);
            if (!values) continue;
            // A value can itself be a translated word, such as a name put into a sentence, and
            // then has to become English too.
            for (FormatValue& value : *values)
                if (const auto word = englishByWording.find(value.Text()); word != englishByWording.end())
                    value = word->second;
            readings.push_back(FormatValues(english, *values));
        }
        return readings;
    }
};
}  // namespace

void LearnEnglish() {
    for (const std::string& key : Localization::GetAllAliasesContainPhrase("")) englishByKey[key] = Wording(key);
}

const std::vector<std::string>& Readings(const std::string& text) {
    static std::map<Language, Dictionary> dictionaries;
    Dictionary& dictionary = dictionaries[Localization::Language()];
    if (dictionary.readingsByText.empty() && Localization::Language() != Language::English)
        for (const auto& [key, english] : englishByKey) dictionary.englishByWording.emplace(Wording(key), english);
    // An empty list means not yet translated, since Translate puts at least the text itself in it.
    std::vector<std::string>& readings = dictionary.readingsByText[text];
    if (readings.empty()) readings = dictionary.Translate(text);
    return readings;
}

std::string WithoutMarkup(std::string text) {
    // An opening bracket without a closing one ends the loop and stays in the text.
    for (size_t at = 0, end; (at = text.find('<', at)) != text.npos && (end = text.find('>', at)) != text.npos;)
        text.erase(at, end - at + 1);
    return text;
}

}  // namespace client::playtest
