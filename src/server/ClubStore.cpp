/*
 * Keeps the clubs in memory by login and on disk by profile id, each in a main file and a copy. A
 * scan of the folder loads the clubs that are not in memory yet: the main file is used if it can
 * be read, otherwise the copy, and then both are brought to the same bytes. A save writes the main
 * file first and the copy second. The bytes in "saved" tie it together: they tell whether a save
 * is needed, and they are what Undo goes back to, so they change only once the main file is
 * written.
 */
#include "server/ClubStore.h"

#include "base/Hash.h"
#include "base/KeptFiles.h"
#include "base/Log.h"
#include "base/Text.h"
#include "protocol/StorageCodes.h"
#include "server/Commands.h"

#include <algorithm>
#include <future>
#include <set>

namespace server {

namespace {
constexpr std::string_view CLUB_KIND = "tovik-club";
constexpr int CLUB_FORMAT = 1;

int64_t ProfileIdOf(const Club& club) { return club.profile().detailed_profile().profile_id(); }

struct ClubFile {
    std::unique_ptr<StoredClub> stored;
    std::string problem;  // Why there is no club.
    // Kept apart from damage, because Load must not replace such a file with an older copy.
    bool isNewer = false;
};

// A file that cannot be read gives a problem instead of an exception, so one bad club does not
// stop the scan. The id inside must match the one in the name, so a renamed file counts as
// damaged; a login is required because it is the key in memory.
ClubFile ReadClubFile(const std::filesystem::path& file, int64_t id) try {
    const std::string bytes = ReadFile(file);
    auto sealed = Unseal(CLUB_KIND, bytes);
    if (sealed && sealed->format > CLUB_FORMAT)
        return {nullptr, file.string() + ": written by a newer version of the game", true};
    // The first files had no seal, and began with the tag of the profile.
    if (!sealed && bytes.starts_with('\n')) sealed = {0, bytes};

    auto stored = std::make_unique<StoredClub>();
    if (!sealed || !stored->club.ParseFromString(sealed->content) || ProfileIdOf(stored->club) != id ||
        stored->club.profile().account().login().empty())
        return {nullptr, file.string() + ": damaged"};
    stored->saved = std::move(sealed->content);
    return {std::move(stored), {}};
} catch (const std::runtime_error& error) { return {nullptr, error.what()}; }
}  // namespace

ClubStore::ClubStore(std::filesystem::path folder, Outlives saved) : _folder(std::move(folder)), _outlives(saved) {
    RemoveUnfinishedFiles(_folder, {});
    LoadNewFiles();
}

void ClubStore::LoadNewFiles() {
    // Built anew by each scan: a damaged club is not among those in memory, so it is tried again
    // and listed again.
    _damaged.clear();
    std::error_code error;
    std::set<int64_t> ids;
    for (const auto& entry : std::filesystem::directory_iterator(_folder, error)) {
        const std::string name = entry.path().filename();
        // The part before ".club", or the whole name where that is missing. What is no number
        // becomes 0 and is passed over.
        const int64_t id = ReadInteger(name.substr(0, name.find(".club"))).value_or(0);
        // Whatever was a club's file may still be mended: no new club takes its number.
        if (id > 0 && id <= INT32_MAX) _lastProfileId = std::max(_lastProfileId, id);
        // The whole path is compared, so only the exact names count. A file and its copy give one
        // id, and a copy alone is enough.
        if (entry.path() == FileOf(id) || entry.path() == CopyOf(FileOf(id))) ids.insert(id);
    }
    if (error && error != std::errc::no_such_file_or_directory)
        _damaged.push_back(_folder.string() + ": " + error.message());
    // What is in memory may be ahead of its file and must not be read again.
    for (const Club* club : All()) ids.erase(ProfileIdOf(*club));
    for (const int64_t id : ids) Load(id);
}

void ClubStore::Load(int64_t id) {
    const std::filesystem::path path = FileOf(id);
    ClubFile file = ReadClubFile(path, id), copy = ReadClubFile(CopyOf(path), id);
    if (!file.stored) Log(LogLevel::Warning, file.problem);
    // With a newer main file even a good copy is left unused, since mending would write the older
    // state over it.
    if (!file.stored && (file.isNewer || !copy.stored)) return _damaged.push_back(file.problem);

    const bool isFileDamaged = !file.stored, isCopyDamaged = !copy.stored;
    std::unique_ptr<StoredClub>& stored = file.stored ? file.stored : copy.stored;
    Mend(path, stored->saved, isFileDamaged);
    Mend(CopyOf(path), stored->saved, isCopyDamaged);
    const std::string login = stored->club.profile().account().login();
    _clubs.try_emplace(login, std::move(stored));
}

// Where that fails, so will the next save, and then the player hears of it.
void ClubStore::Mend(const std::filesystem::path& file, const std::string& content, bool isDamaged) const try {
    if (isDamaged) SetAside(file);
    const std::string bytes = Seal(CLUB_KIND, {CLUB_FORMAT, content});
    // An intact file costs no write. One without a seal, or a copy that missed the last save,
    // differs here and is replaced.
    if (ReadFileIfThere(file) != bytes) ReplaceFile(file, bytes, _outlives);
} catch (const std::runtime_error& error) { Log(LogLevel::Warning, error.what()); }

StoredClub* ClubStore::Find(const std::string& login) {
    if (!login.empty() && !_clubs.contains(login)) LoadNewFiles();
    const auto found = _clubs.find(login);
    return found == _clubs.end() ? nullptr : found->second.get();
}

StoredClub* ClubStore::FindByAccount(const LinkedAccount& account) {
    for (const auto& [login, stored] : _clubs)
        for (const LinkedAccount& linked : stored->club.accounts())
            if (linked.type() == account.type() && linked.digest() == account.digest()) return stored.get();
    return nullptr;
}

std::vector<const Club*> ClubStore::All() const {
    std::vector<const Club*> all;
    for (const auto& [login, stored] : _clubs) all.push_back(&stored->club);
    return all;
}

StoredClub& ClubStore::Create() {
    // With files 3 and 7 in the folder the new club gets number 8.
    LoadNewFiles();  // A file that was put back meanwhile keeps its number.
    auto stored = std::make_unique<StoredClub>();
    const std::string login = ToHex(SecretBytes(16));
    vamra::Profile& profile = *stored->club.mutable_profile();
    profile.mutable_account()->set_login(login);
    profile.mutable_account()->set_auth_type(common::DEVICE);
    profile.mutable_detailed_profile()->set_profile_id(++_lastProfileId);
    return *(_clubs[login] = std::move(stored));
}

void ClubStore::Save(StoredClub& stored, int64_t now) {
    // Compared before the time is set; otherwise the new time alone would make each club look
    // changed.
    if (stored.club.SerializeAsString() == stored.saved) return;
    stored.club.set_saved_at(now);
    std::string content = stored.club.SerializeAsString();
    const std::filesystem::path file = FileOf(ProfileIdOf(stored.club));
    const std::string bytes = Seal(CLUB_KIND, {CLUB_FORMAT, content});
    try {
        Write(file, bytes, _outlives);
    } catch (const std::runtime_error& error) { throw Refusal(protocol::CANNOT_SAVE, error.what()); }
    // Not reached when the main file fails, so Undo still finds the state before the refused save.
    stored.saved = std::move(content);
    try {
        Write(CopyOf(file), bytes, Outlives::PROCESS);  // What a power cut does to it, the next start mends.
    } catch (const std::runtime_error& error) { Log(LogLevel::Warning, error.what()); }
}

// Writes on another thread and calls whileSaving after each full second of waiting, so twice for a
// write of 2.5 seconds. An error in the thread comes out of get() here, in the caller.
void ClubStore::Write(const std::filesystem::path& file, const std::string& bytes, Outlives what) const {
    std::future<void> written = std::async(std::launch::async, ReplaceFile, file, bytes, what);
    while (written.wait_for(std::chrono::seconds(1)) != std::future_status::ready) whileSaving();
    written.get();
}

// Parsing clears the club first, so whatever was added since is gone too. A club that was never
// saved would be left empty, without login or id: that is what Forget is for.
void ClubStore::Undo(StoredClub& stored) { stored.club.ParseFromString(stored.saved); }

void ClubStore::Forget(const std::string& login) { _clubs.erase(login); }

std::filesystem::path ClubStore::FileOf(int64_t id) const { return _folder / (std::to_string(id) + ".club"); }

}  // namespace server
