#pragma once

#include "base/Files.h"

#include <club.pb.h>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace server {

// A player's club with what its file holds.
struct StoredClub {
    Club club;
    std::string saved;
};

// All clubs of this server, each in a sealed file "ID.club" that holds either the old state or the new one, and once
// more in a copy. Either mends the other; where both are damaged, neither is touched.
class ClubStore {
public:
    ClubStore(std::filesystem::path folder, Outlives saved);

    StoredClub* Find(const std::string& login);  // Looks into the folder again for one that it doesn't know.
    StoredClub* FindByAccount(const LinkedAccount& account);
    std::vector<const Club*> All() const;
    StoredClub& Create();  // With a new login and profile id; it has no file until it is saved.

    void Save(StoredClub& stored, int64_t now);  // Writes only what changed. Refuses with CANNOT_SAVE.
    void Undo(StoredClub& stored);               // Back to what was saved last.
    void Forget(const std::string& login);       // One that was never saved.

    std::function<void()> whileSaving = [] {};  // Each second for which the disk keeps a save waiting.

    const std::filesystem::path& Folder() const { return _folder; }
    const std::vector<std::string>& Damaged() const { return _damaged; }  // "file: why" of clubs that cannot be read.

private:
    void LoadNewFiles();
    void Load(int64_t id);
    void Write(const std::filesystem::path& file, const std::string& bytes, Outlives what) const;
    void Mend(const std::filesystem::path& file, const std::string& content, bool isDamaged) const;
    std::filesystem::path FileOf(int64_t id) const;

    std::filesystem::path _folder;
    Outlives _outlives;
    std::map<std::string, std::unique_ptr<StoredClub>> _clubs;  // By login.
    std::vector<std::string> _damaged;
    int64_t _lastProfileId = 0;
};

}  // namespace server
