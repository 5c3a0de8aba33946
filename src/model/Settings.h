#pragma once

#include "base/Date.h"
#include "base/Weak.h"

#include <map>
#include <set>
#include <string>

namespace platform {
class Preferences;
}

namespace client {

// What this device remembers for the player: his choices, and what he has already seen, so that it needs no badge.
// Each change is stored at once. It outlasts re-initialisations.
class Settings {
public:
    explicit Settings(Preferences& preferences);

    bool SoundOn() const { return IsOn("SoundOn"); }
    void SetSoundOn(bool on) { Store("SoundOn", on); }
    bool MusicOn() const { return IsOn("MusicOn"); }
    void SetMusicOn(bool on) { Store("MusicOn", on); }
    bool NotificationsOn() const { return IsOn("NotificationsOn"); }
    void SetNotificationsOn(bool on) { Store("NotificationsOn", on); }

    // Matches in 3D: only if the game offers it; until the player has chosen, as the quality preset has it.
    bool MatchView3D() const;
    void SetMatchView3D(bool on) { Store("MatchView3D", on); }

    std::string QualityPreset() const;  // Empty for none.
    void SetQualityPreset(const std::string& name);
    std::string SavedABGroup() const;  // Whose parameters are read at the next start; empty for the common ones.
    void SetSavedABGroup(const std::string& group);

    bool GoogleAuthNeeded() const;
    void SetGoogleAuthNeeded(bool needed) { Store("GoogleAuthNeeded", needed); }

    Moment DailyQuestsUpdateTime() const;
    void SetDailyQuestsUpdateTime(Moment time);

    // Change these in place, then save them.
    std::set<int>& ShownQuests() { return _shownQuests; }
    std::set<int>& ShownMarathons() { return _shownMarathons; }
    std::set<int>& ShownPromoPacks() { return _shownPromoPacks; }
    std::map<int, int>& ShownCups() { return _shownCups; }  // Tournament -> tier of its cup.
    void SaveShownQuests();
    void SaveShownMarathons();
    void SaveShownPromoPacks();
    void SaveShownCups();
    void ClearFinishedPromos(const std::set<int>& currentPromoPacks);

    int CurrentBadgeQuestID() const;  // -1 for none.
    void SetCurrentBadgeQuestID(int quest);
    int ShownBadgeQuestID() const;
    void SetShownBadgeQuestID(int quest);

    bool ShownReferrals() const;
    void SetShownReferrals(bool shown);

    void Reset();  // As on a new device.

private:
    bool IsOn(const char* key) const;  // Unless it was switched off.
    void Store(const char* key, int value);
    void LoadWhatWasShown();

    Preferences& _preferences;
    std::set<int> _shownQuests, _shownMarathons, _shownPromoPacks;
    std::map<int, int> _shownCups;
};

}  // namespace client
