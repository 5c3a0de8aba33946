/*
 * Writes and reads a picture as a series of LZ4-packed sizes. PackPicture halves until the picture
 * is small; UnpackPicture walks over the sizes, picks one and unpacks just that, feeding its
 * strips straight into Picture::Reduced if the result is to be smaller. All reading goes through
 * TakeBytes, which shortens the view it is given and throws when too little is left.
 */
#include "platform/render/PackedPicture.h"

#include <lz4.h>
#include <lz4hc.h>
#include <glm/common.hpp>

#include <cstring>
#include <stdexcept>

namespace platform {

namespace {
// After this mark the sizes follow, the largest first: width, height and a block. That holds a block for each strip.
// A block is the count of its bytes, and those.
constexpr std::string_view PACKED_MARK = "pixels 1\n";
constexpr int STRIP_ROWS = 16, LONGEST_PACKED_SIDE = 8192;
constexpr int MOST_PIXELS_UNHALVED = 120 * 120;

void AppendNumber(std::string& file, int32_t number) {
    file.append(reinterpret_cast<const char*>(&number), sizeof number);
}
void AppendBlock(std::string& file, std::string_view block) {
    AppendNumber(file, static_cast<int32_t>(block.size()));
    file += block;
}

[[noreturn]] void FailToUnpack() { throw std::runtime_error("no picture that can be read"); }

std::string_view TakeBytes(std::string_view& file, size_t count) {
    if (count > file.size()) FailToUnpack();
    const std::string_view bytes = file.substr(0, count);
    file.remove_prefix(count);
    return bytes;
}
int32_t TakeNumber(std::string_view& file) {
    int32_t number = 0;
    std::memcpy(&number, TakeBytes(file, sizeof number).data(), sizeof number);
    return number;
}
// A negative count turns into a huge size_t, which TakeBytes refuses.
std::string_view TakeBlock(std::string_view& file) { return TakeBytes(file, static_cast<size_t>(TakeNumber(file))); }

// The last strip may be lower: 40 rows make strips of 16, 16 and 8.
int BytesOfStrip(ivec2 size, int top) { return std::min(STRIP_ROWS, size.y - top) * size.x * 4; }

// One of a file's sizes.
struct PackedSize {
    // The members are initialised in the order of their declaration, which therefore has to match
    // the order in the file.
    explicit PackedSize(std::string_view& file) : size{TakeNumber(file), TakeNumber(file)}, strips(TakeBlock(file)) {
        if (glm::clamp(size, 1, LONGEST_PACKED_SIDE) != size) FailToUnpack();
    }
    // Strips can be unpacked only in order. `into` needs room for the strip's rows; anything but
    // exactly their bytes is an error. After a lower last strip unpackedRows lies beyond the
    // height.
    void UnpackNextStrip(uint32_t* into) {
        const std::string_view strip = TakeBlock(strips);
        const int bytes = BytesOfStrip(size, unpackedRows);
        unpackedRows += STRIP_ROWS;
        if (LZ4_decompress_safe(strip.data(), reinterpret_cast<char*>(into), static_cast<int>(strip.size()), bytes) !=
            bytes)
            FailToUnpack();
    }
    // Reduced by less than this, it would be softer than one made from the next larger size.
    bool IsFineEnoughFor(ivec2 to) const { return size == to || (size.x * 5 >= to.x * 7 && size.y * 5 >= to.y * 7); }

    ivec2 size;
    std::string_view strips;
    int unpackedRows = 0;
};

// The buffer fits the worst case of the first strip, and no other has more rows.
std::string PackStrips(const Picture& picture) {
    std::string strips, strip(static_cast<size_t>(LZ4_compressBound(BytesOfStrip(picture.size, 0))), 0);
    for (int top = 0; top < picture.size.y; top += STRIP_ROWS) {
        const auto* rows = reinterpret_cast<const char*>(&picture.pixels[static_cast<size_t>(top * picture.size.x)]);
        const int length = LZ4_compress_HC(rows, strip.data(), BytesOfStrip(picture.size, top),
                                           static_cast<int>(strip.size()), LZ4HC_CLEVEL_MIN);
        AppendBlock(strips, {strip.data(), static_cast<size_t>(length)});
    }
    return strips;
}
}  // namespace

std::string PackPicture(Picture picture) {
    // Rounding up keeps a side from becoming 0. A picture of 480 by 480 is stored at 480, 240 and
    // 120, where its 14400 pixels end the loop.
    for (std::string file(PACKED_MARK);; picture = picture.Resized((picture.size + 1) / 2)) {
        AppendNumber(file, picture.size.x);
        AppendNumber(file, picture.size.y);
        AppendBlock(file, PackStrips(picture));
        if (picture.pixels.size() <= MOST_PIXELS_UNHALVED) return file;
    }
}

Picture UnpackPicture(std::string_view file, ivec2 size) {
    if (TakeBytes(file, PACKED_MARK.size()) != PACKED_MARK) FailToUnpack();
    PackedSize best(file);
    // The sizes shrink, so the last that is fine enough is the smallest. For a width of 100 at
    // least 140 is needed: of 480, 240 and 120 this takes 240.
    while (!file.empty())
        if (const PackedSize smaller(file); smaller.IsFineEnoughFor(size)) best = smaller;

    if (best.size != size && size.x <= best.size.x && size.y <= best.size.y) {
        std::vector<uint32_t> strip(static_cast<size_t>(best.size.x * STRIP_ROWS));
        // Works because Reduced asks from the top down: a row stays readable until one from the
        // next strip is wanted, which overwrites the buffer.
        const auto rows = [&](int y) {
            while (y >= best.unpackedRows) best.UnpackNextStrip(strip.data());
            return &strip[static_cast<size_t>(y % STRIP_ROWS * best.size.x)];
        };
        return Picture::Reduced(best.size, rows, size);
    }
    Picture whole(best.size);
    while (best.unpackedRows < whole.size.y) best.UnpackNextStrip(&whole.At(0, best.unpackedRows));
    if (whole.size == size) return whole;
    return whole.Resized(size);
}

}  // namespace platform
