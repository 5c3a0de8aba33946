#pragma once

#include "base/Files.h"

#include <club.pb.h>
#include <filesystem>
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

// All clubs of this server, each in a file of its own that holds either the old state or the new one.
class ClubStore {
public:
    ClubStore(std::filesystem::path folder, Outlives saved);

    StoredClub* Find(const std::string& login);
    std::vector<const Club*> All() const;
    StoredClub& Create();  // With a new login and profile id; it has no file until it is saved.

    void Save(StoredClub& stored);  // Writes only what changed. Throws when it cannot be written.
    void Undo(StoredClub& stored);  // Back to what was saved last.
    void Forget(const std::string& login);

private:
    std::filesystem::path FileOf(const Club& club) const;

    std::filesystem::path _folder;
    Outlives _outlives;
    std::map<std::string, std::unique_ptr<StoredClub>> _clubs;  // By login.
    int64_t _lastProfileId = 0;
};

}  // namespace server
