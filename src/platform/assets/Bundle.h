#pragma once

#include "base/Namespaces.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct zip;

namespace platform {

// Many data files in one, a zip file in memory. While it lives its files can be read as assets.
class Bundle {
public:
    // Throws std::runtime_error with the name when the bytes are no such file.
    Bundle(const std::string& name, std::string bytes);
    ~Bundle();
    Bundle(const Bundle&) = delete;

    std::optional<std::string> Read(const std::string& path) const;  // Throws when the file is damaged.
    const std::vector<std::string>& Files() const { return _files; }

    static const std::vector<const Bundle*>& All();  // In the order in which they came.
    static unsigned Version();                       // Changes whenever one comes or goes.

    // The same files give the same bytes, whenever and wherever.
    static std::string Pack(const std::map<std::string, std::string>& files);

private:
    std::string _name, _bytes;
    std::unique_ptr<zip, void (*)(zip*)> _zip;
    std::vector<std::string> _files;
};

}  // namespace platform
