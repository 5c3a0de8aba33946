// make-picture FROM.png TO.pixels: stores a drawn picture in the form that the game reads.
#include "platform/render/PackedPicture.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

int main(int count, char** arguments) try {
    if (count != 3) throw std::invalid_argument("usage: make-picture FROM.png TO.pixels");
    std::ostringstream png;
    // Binary mode keeps the bytes as they are where text mode would translate line ends.
    png << std::ifstream(arguments[1], std::ios::binary).rdbuf();
    const std::string packed = platform::PackPicture(platform::Picture::Decode(png.view()));
    // A bare file name has no parent path; made absolute, it has one for create_directories.
    const std::filesystem::path to = std::filesystem::absolute(arguments[2]);
    create_directories(to.parent_path());
    if (!(std::ofstream(to, std::ios::binary) << packed << std::flush))
        throw std::runtime_error(to.string() + ": can't be written");
} catch (const std::exception& error) {
    // Run without arguments, arguments[1] is null and must not be streamed.
    std::cerr << "make-picture: " << (count > 1 ? arguments[1] : "") << ": " << error.what() << '\n';
    return 1;
}
