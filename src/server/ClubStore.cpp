#include "server/ClubStore.h"

#include "base/Files.h"
#include "base/Hash.h"
#include "base/Log.h"
#include "base/Text.h"

#include <algorithm>

namespace server {

using namespace base;

ClubStore::ClubStore(std::filesystem::path folder, Outlives saved) : _folder(std::move(folder)), _outlives(saved) {
    std::filesystem::create_directories(_folder);
    for (const auto& entry : std::filesystem::directory_iterator(_folder)) {
        if (entry.path().extension() != ".club") continue;
        auto stored = std::make_unique<StoredClub>();
        stored->saved = ReadFile(entry.path());
        // An empty file reads as the club of every device without a login, and a copy would bring back an old state.
        if (!stored->club.ParseFromString(stored->saved) || FileOf(stored->club) != entry.path() ||
            stored->club.profile().account().login().empty()) {
            Log(LogLevel::Error, "not a club's own file: " + entry.path().string());
            // Somebody may still mend it: no new club takes its file.
            _lastProfileId = std::max(_lastProfileId, ReadInteger(entry.path().stem().string()).value_or(0));
            continue;
        }
        const vamra::Profile& profile = stored->club.profile();
        _lastProfileId = std::max(_lastProfileId, profile.detailed_profile().profile_id());
        _clubs[profile.account().login()] = std::move(stored);
    }
}

StoredClub* ClubStore::Find(const std::string& login) {
    const auto found = _clubs.find(login);
    return found == _clubs.end() ? nullptr : found->second.get();
}

std::vector<const Club*> ClubStore::All() const {
    std::vector<const Club*> all;
    for (const auto& [login, stored] : _clubs) all.push_back(&stored->club);
    return all;
}

StoredClub& ClubStore::Create() {
    auto stored = std::make_unique<StoredClub>();
    const std::string login = ToHex(SecretBytes(16));
    vamra::Profile& profile = *stored->club.mutable_profile();
    profile.mutable_account()->set_login(login);
    profile.mutable_account()->set_auth_type(common::DEVICE);
    profile.mutable_detailed_profile()->set_profile_id(++_lastProfileId);
    return *(_clubs[login] = std::move(stored));
}

void ClubStore::Save(StoredClub& stored) {
    std::string bytes = stored.club.SerializeAsString();
    if (bytes == stored.saved) return;
    ReplaceFile(FileOf(stored.club), bytes, _outlives);
    stored.saved = std::move(bytes);
}

void ClubStore::Undo(StoredClub& stored) { stored.club.ParseFromString(stored.saved); }

void ClubStore::Forget(const std::string& login) {
    if (const StoredClub* stored = Find(login)) std::filesystem::remove(FileOf(stored->club));
    _clubs.erase(login);
}

std::filesystem::path ClubStore::FileOf(const Club& club) const {
    return _folder / (std::to_string(club.profile().detailed_profile().profile_id()) + ".club");
}

}  // namespace server
