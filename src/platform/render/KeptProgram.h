#pragma once

#include <epoxy/gl.h>

#include <filesystem>
#include <string>

namespace platform {

// A linked program in the user's cache folder, for the next start. That saves the time to compile it, and the megabytes
// that a driver's compiler takes once it has been woken. Whatever goes wrong here, the program is simply compiled.
class KeptProgram {
public:
    explicit KeptProgram(const std::string& sources);

    bool LoadInto(GLuint program) const;        // false: it is not there, or this driver does not take it.
    void AnnounceSaving(GLuint program) const;  // Before it is linked: some drivers keep only what they are asked for.
    void Save(GLuint program) const;

private:
    std::filesystem::path _file;  // Empty: the driver hands out no programs.
};

}  // namespace platform
