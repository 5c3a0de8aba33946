/*
 * Keeps the player's settings and the record of what he has already been shown in the device's
 * preferences. Plain values are read and written directly. The shown ids are held in memory:
 * LoadWhatWasShown reads them from text, and a change to them lasts only once the matching Save
 * method has written them back. Some of the writing methods also raise an event, after the value
 * is stored, so that windows can refresh.
 */
#include "model/Settings.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "base/Log.h"
#include "base/Text.h"
#include "model/QualityManager.h"
#include "platform/storage/Preferences.h"
#include "tables/Parameters.h"

#include <initializer_list>

namespace client {

namespace {

// Values already on devices lie under these exact keys; a corrected spelling, as of ShowMarathons,
// would no longer find them.
constexpr char SHOWN_QUESTS[] = "ShownQuests", SHOWN_MARATHONS[] = "ShowMarathons",
               SHOWN_PROMO_PACKS[] = "SHOWN_PROMO_PACKS_KEY", SHOWN_CUPS[] = "ShownCups";

// "12,7,30"; a part that is no number is skipped.
std::set<int> ReadIds(const std::string& text) {
    std::set<int> ids;
    for (const auto part : Split(text, ','))
        if (const auto id = ReadInteger(part)) ids.insert(static_cast<int>(*id));
    return ids;
}
std::string WriteIds(const std::set<int>& ids) {
    std::string text;
    // The set is sorted and free of duplicates, so "12,7,30" comes back as "7,12,30".
    for (const int id : ids) text += (text.empty() ? "" : ",") + ToText(id);
    return text;
}

// "3|2,5|1"
std::map<int, int> ReadPairs(const std::string& text) {
    std::map<int, int> pairs;
    for (const auto part : Split(text, ',')) {
        const auto both = Split(part, '|');
        // A part needs exactly a key and a value: "3" alone is skipped.
        if (both.size() != 2) continue;
        const auto key = ReadInteger(both[0]), value = ReadInteger(both[1]);
        // The first value of a repeated key wins: "3|2,3|5" gives 3 the value 2.
        if (key && value) pairs.emplace(*key, *value);
    }
    return pairs;
}
std::string WritePairs(const std::map<int, int>& pairs) {
    std::string text;
    for (const auto& [key, value] : pairs) text += (text.empty() ? "" : ",") + ToText(key) + "|" + ToText(value);
    return text;
}

}  // namespace

Settings::Settings(Preferences& preferences) : _preferences(preferences) { LoadWhatWasShown(); }

void Settings::LoadWhatWasShown() {
    _shownQuests = ReadIds(_preferences.GetText(SHOWN_QUESTS));
    _shownMarathons = ReadIds(_preferences.GetText(SHOWN_MARATHONS));
    _shownPromoPacks = ReadIds(_preferences.GetText(SHOWN_PROMO_PACKS));
    _shownCups = ReadPairs(_preferences.GetText(SHOWN_CUPS));
}

// A key that was never stored counts as on.
bool Settings::IsOn(const char* key) const { return _preferences.GetInt(key, 1) > 0; }
void Settings::Store(const char* key, int value) { _preferences.SetInt(key, value); }

bool Settings::MatchView3D() const {
    // The tables' switch overrules everything, then comes the player's own choice, then the
    // preset. Has must be asked first, since IsOn would take a missing choice for yes.
    if (!Game::Parameters().GlobalParams.Enable3DMatch) return false;
    if (_preferences.Has("MatchView3D")) return IsOn("MatchView3D");
    const tables::Quality* preset = Game::QualityManager().CurrentPreset();
    return preset && preset->Show3DMatch;
}

std::string Settings::QualityPreset() const { return _preferences.GetText("QualityPreset"); }
void Settings::SetQualityPreset(const std::string& name) { _preferences.SetText("QualityPreset", name); }
std::string Settings::SavedABGroup() const { return _preferences.GetText("ABGroup"); }
void Settings::SetSavedABGroup(const std::string& group) { _preferences.SetText("ABGroup", group); }
// Needed until something stores another value, as a shutdown of Google Play does.
bool Settings::GoogleAuthNeeded() const { return _preferences.GetInt("GoogleAuthNeeded", 1) == 1; }

Moment Settings::DailyQuestsUpdateTime() const {
    // Text that holds no number gives 0.
    return ReadInteger(_preferences.GetText("DailyQuestsUpdateTime")).value_or(0);
}
void Settings::SetDailyQuestsUpdateTime(Moment time) { _preferences.SetText("DailyQuestsUpdateTime", ToText(time)); }

void Settings::SaveShownQuests() {
    _preferences.SetText(SHOWN_QUESTS, WriteIds(_shownQuests));
    EventManager::CallEvent(InGameEvent::NewOrCompletedQuestsCountUpdate);
}
void Settings::SaveShownMarathons() {
    _preferences.SetText(SHOWN_MARATHONS, WriteIds(_shownMarathons));
    EventManager::CallEvent(InGameEvent::ActiveMarathonsChange);
}
void Settings::SaveShownPromoPacks() { _preferences.SetText(SHOWN_PROMO_PACKS, WriteIds(_shownPromoPacks)); }
void Settings::SaveShownCups() { _preferences.SetText(SHOWN_CUPS, WritePairs(_shownCups)); }
void Settings::ClearFinishedPromos(const std::set<int>& currentPromoPacks) {
    // Shown packs 3, 5 and 8 with 5 and 9 current leave only 5. A pack that returns after such a
    // clearing counts as not yet shown.
    std::erase_if(_shownPromoPacks, [&](int pack) { return !currentPromoPacks.contains(pack); });
    SaveShownPromoPacks();
}

// Here and in ShownBadgeQuestID, -1 means that no quest has been stored.
int Settings::CurrentBadgeQuestID() const { return _preferences.GetInt("BadgeQuestId", -1); }
void Settings::SetCurrentBadgeQuestID(int quest) { Store("BadgeQuestId", quest); }
int Settings::ShownBadgeQuestID() const { return _preferences.GetInt("ShownBadgeQuestId", -1); }
void Settings::SetShownBadgeQuestID(int quest) { Store("ShownBadgeQuestId", quest); }

bool Settings::ShownReferrals() const { return _preferences.GetInt("ShownReferrals") == 1; }
void Settings::SetShownReferrals(bool shown) {
    Store("ShownReferrals", shown);
    EventManager::CallEvent(InGameEvent::ReferralsShown);
}

void Settings::Reset() {
    // A key missing from this list survives the reset, so a new setting has to be added here.
    for (const char* key : {"SoundOn", "MusicOn", "NotificationsOn", SHOWN_QUESTS, "DailyQuestsUpdateTime",
                            "MatchView3D", "GoogleAuthNeeded", "ABGroup", SHOWN_CUPS, "QualityPreset", SHOWN_MARATHONS,
                            SHOWN_PROMO_PACKS, "BadgeQuestId", "ShownBadgeQuestId", "ShownReferrals"})
        _preferences.Remove(key);
    // Removing the keys doesn't touch the sets in memory; without this the next Save would write
    // the old ids back.
    LoadWhatWasShown();
}

}  // namespace client
