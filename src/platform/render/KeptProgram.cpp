/*
 * Keeps a linked GL program in a file named by a hash of its sources, the renderer and the GL
 * version, so that a change to any of these leads to another file and not to a stale program.
 * Where the constructor leaves the path empty, the other methods do nothing. A caller tries
 * LoadInto first; if that fails it calls AnnounceSaving, links, and then calls Save.
 */
#include "platform/render/KeptProgram.h"

#include "base/Files.h"
#include "base/Hash.h"
#include "base/Log.h"
#include "base/UserFolder.h"

#include <cstring>

namespace platform {

KeptProgram::KeptProgram(const std::string& sources) {
    GLint formats = 0;
    // Asking a desktop driver without the extension would be a GL error; OpenGL ES has this built
    // in from version 3.0.
    if (!epoxy_is_desktop_gl() || epoxy_has_gl_extension("GL_ARB_get_program_binary"))
        glGetIntegerv(GL_NUM_PROGRAM_BINARY_FORMATS, &formats);
    if (formats == 0) return;
    std::string key = sources;
    for (const GLenum ofDriver : {GL_RENDERER, GL_VERSION}) key += reinterpret_cast<const char*>(glGetString(ofDriver));
    _file = CacheFolder() / "programs" / Sha256(key);
}

// The file holds the driver's number for its format, and its bytes.
bool KeptProgram::LoadInto(GLuint program) const try {
    const auto bytes = _file.empty() ? std::nullopt : ReadFileIfThere(_file);
    GLenum format = 0;
    if (!bytes || bytes->size() <= sizeof format) return false;
    std::memcpy(&format, bytes->data(), sizeof format);
    glProgramBinary(program, format, bytes->data() + sizeof format,
                    static_cast<GLsizei>(bytes->size() - sizeof format));
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    // A driver may refuse a program it once made, and reports that as a failed link.
    return linked;
} catch (const std::runtime_error& error) {
    Log(LogLevel::Info, error.what());
    return false;
}

void KeptProgram::AnnounceSaving(GLuint program) const {
    if (!_file.empty()) glProgramParameteri(program, GL_PROGRAM_BINARY_RETRIEVABLE_HINT, GL_TRUE);
}

void KeptProgram::Save(GLuint program) const try {
    GLint length = 0;
    if (!_file.empty()) glGetProgramiv(program, GL_PROGRAM_BINARY_LENGTH, &length);
    if (length <= 0) return;
    GLenum format = 0;
    std::string bytes(sizeof format + static_cast<size_t>(length), 0);
    glGetProgramBinary(program, length, nullptr, &format, bytes.data() + sizeof format);
    std::memcpy(bytes.data(), &format, sizeof format);
    ReplaceFile(_file, bytes, Outlives::PROCESS);
} catch (const std::runtime_error& error) { Log(LogLevel::Info, error.what()); }

}  // namespace platform
