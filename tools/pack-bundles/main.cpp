/*
 * Reads content files, groups them into named bundles and writes these to a folder for one branch.
 * All files are in memory before the writing starts, so one that cannot be read stops the run
 * before the delivery is touched. Errors of any step end up in the handler around main, which
 * prints them and returns 1.
 */
#include "base/Content.h"
#include "base/Files.h"
#include "platform/assets/BundleFolder.h"

#include <iostream>

// Packs the content into the bundles that a server delivers, so that clients get new tables, texts, windows and
// pictures without being built again:
//
//   TOVIK_CONTENT=changed/content pack-bundles delivery && ./run --bundles delivery

using namespace platform;

namespace {
// A bundle may gather several folders. Its files are keyed by their path below the content folder,
// so equal names in two of them do not collide.
const std::vector<std::pair<std::string, std::vector<std::string>>> FOLDERS_OF_BUNDLES = {
    {"localizations", {"locales"}},
    {"parameters", {"tables"}},
    {"styles", {"styles"}},
    {"sprites", {"pictures", "made-pictures", "made-icons"}},
    {"prefabs_common", {"templates"}},
    {"shared", {"clips"}},
    {"sounds", {"sounds"}},
};
}

int main(int count, char** arguments) try {
    // A leading dash is refused so that an option such as --help does not become the name of a
    // folder.
    if (count < 2 || count > 3 || arguments[1][0] == '-')
        throw std::invalid_argument("usage: pack-bundles FOLDER [BRANCH]");
    const std::string branch = count > 2 ? arguments[2] : "main";
    // The branch becomes a part of the path below, so it has to be a single plain name.
    if (!IsPlainFileName(branch)) throw std::invalid_argument("no name for a branch: " + branch);

    std::vector<BundleSource> bundles;
    for (const auto& [name, folders] : FOLDERS_OF_BUNDLES) {
        BundleSource bundle{name, {}};
        for (const std::string& folder : folders)
            for (const auto& file : ContentFiles(folder))
                bundle.files[file.lexically_relative(ContentFolder()).string()] = ReadFile(file);
        // A bundle without files is neither written nor listed.
        if (!bundle.files.empty()) bundles.push_back(std::move(bundle));
    }
    const auto folder = std::filesystem::path(arguments[1]) / "Bundles/Unknown" / branch;
    WriteBundleFolder(folder, branch, bundles);
    for (const auto& [name, files] : bundles)
        std::cout << Format("{0,-16}{1,5} files{2,10} bytes\n", name, files.size(), file_size(folder / name));
} catch (const std::exception& error) {
    std::cerr << "pack-bundles: " << error.what() << '\n';
    return 1;
}
