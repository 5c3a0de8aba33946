#include "platform/assets/Bundle.h"

#include <zip.h>
#include <stdexcept>

namespace platform {

namespace {
constexpr zip_uint64_t LARGEST_FILE = 256 << 20;  // Unpacked; more would only be there to fill the memory.

std::vector<const Bundle*> all;
unsigned version = 0;

std::string Message(zip_error_t& error) {
    const std::string message = zip_error_strerror(&error);
    zip_error_fini(&error);
    return message;
}

zip_t* Open(zip_source_t* source, int flags, const std::string& name) {
    zip_error_t error;
    zip_error_init(&error);
    zip_t* archive = zip_open_from_source(source, flags, &error);
    if (archive) return archive;
    zip_source_free(source);
    throw std::runtime_error(name + ": " + Message(error));
}
}  // namespace

Bundle::Bundle(const std::string& name, std::string bytes)
    : _name(name), _bytes(std::move(bytes)), _zip(nullptr, zip_discard) {
    if (_bytes.empty()) throw std::runtime_error(name + ": empty");  // libzip would take it for a new archive.
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_create(_bytes.data(), _bytes.size(), 0, &error);
    if (!source) throw std::runtime_error(name + ": " + Message(error));
    _zip.reset(Open(source, ZIP_RDONLY, name));
    for (zip_int64_t i = 0, count = zip_get_num_entries(_zip.get(), 0); i < count; ++i)
        if (const char* file = zip_get_name(_zip.get(), static_cast<zip_uint64_t>(i), 0)) _files.push_back(file);
    all.push_back(this);
    ++version;
}
Bundle::~Bundle() {
    std::erase(all, this);
    ++version;
}

const std::vector<const Bundle*>& Bundle::All() { return all; }
unsigned Bundle::Version() { return version; }

std::optional<std::string> Bundle::Read(const std::string& path) const {
    zip_stat_t status;
    if (zip_stat(_zip.get(), path.c_str(), 0, &status) != 0) return std::nullopt;
    const auto fail = [&](const char* why) { throw std::runtime_error(_name + ": " + path + ": " + why); };
    if (status.size > LARGEST_FILE) fail("too large");
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(_zip.get(), status.index, 0),
                                                                 zip_fclose);
    if (!file) fail(zip_strerror(_zip.get()));
    std::string content(status.size, '\0');
    size_t done = 0;
    while (done < content.size()) {
        const zip_int64_t got = zip_fread(file.get(), content.data() + done, content.size() - done);
        if (got <= 0) fail("damaged");
        done += static_cast<size_t>(got);
    }
    char beyond;  // Only at the end is the checksum compared.
    if (zip_fread(file.get(), &beyond, 1) != 0) fail("damaged");
    return content;
}

std::string Bundle::Pack(const std::map<std::string, std::string>& files) {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &error);
    if (!target) throw std::runtime_error(Message(error));
    zip_source_keep(target);  // It holds the result when the archive is closed.
    const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> result(target, zip_source_free);
    zip_t* archive = Open(target, ZIP_CREATE | ZIP_TRUNCATE, "bundle");
    const auto check = [archive](bool done) {
        if (done) return;
        const std::string message = zip_strerror(archive);
        zip_discard(archive);
        throw std::runtime_error(message);
    };
    for (const auto& [path, content] : files) {
        zip_source_t* source = zip_source_buffer(archive, content.data(), content.size(), 0);
        check(source != nullptr);
        const zip_int64_t index = zip_file_add(archive, path.c_str(), source, ZIP_FL_ENC_UTF_8);
        if (index < 0) zip_source_free(source);
        check(index >= 0);
        const auto added = static_cast<zip_uint64_t>(index);
        check(zip_set_file_compression(archive, added, ZIP_CM_DEFLATE, 9) == 0);
        check(zip_file_set_dostime(archive, added, 0, 0x21, 0) == 0);  // 1980-01-01, not the time of packing.
    }
    check(zip_close(archive) == 0);

    zip_stat_t status;
    zip_source_stat(target, &status);
    std::string bytes(status.size, '\0');
    if (zip_source_open(target) != 0 ||
        zip_source_read(target, bytes.data(), bytes.size()) != static_cast<zip_int64_t>(bytes.size()))
        throw std::runtime_error("a packed bundle cannot be read back");
    zip_source_close(target);
    return bytes;
}

}  // namespace platform
