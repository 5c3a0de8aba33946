/*
 * Decodes, encodes and scales pictures whose colours are multiplied by their alpha. Decode
 * multiplies after the library has read a file, and EncodePng divides again, since a PNG stores
 * plain colours. Resized sends every reduction to Reduced, which averages in whole numbers with
 * the shares from SharesOf, and leaves enlarging to the library.
 */
#include "platform/render/Picture.h"

#include <stb/stb_image.h>
#include <stb/stb_image_resize.h>
#include <stb/stb_image_write.h>
#include <glm/common.hpp>

#include <algorithm>
#include <cstring>
#include <memory>
#include <stdexcept>

namespace platform {

namespace {
constexpr int LONGEST_SIDE = 8192;

const stbi_uc* Bytes(std::string_view file) { return reinterpret_cast<const stbi_uc*>(file.data()); }

// Red, green and blue times `factor` / `divisor`.
uint32_t Scaled(uint32_t pixel, uint32_t factor, uint32_t divisor) {
    uint32_t result = pixel & 0xff000000;
    // Rounds to the nearest: 200 at alpha 128 becomes 100. The limit matters when dividing by
    // alpha, where a colour greater than its alpha would run into the next channel.
    for (const int shift : {0, 8, 16})
        result |= std::min(255u, ((pixel >> shift & 255) * factor + divisor / 2) / divisor) << shift;
    return result;
}

// An old pixel of a line, and its share in a new one. The shares of each new pixel add up to WHOLE.
struct Share {
    // Small enough that a full channel, 255 * 256 = 65280, still fits the 16 bits of a sum in
    // Reduced.
    static constexpr int WHOLE = 256;
    int old;
    uint16_t amount;
    bool isLast;
};
// Rounds the running total and not the single share, so no rounding error adds up. From 3 pixels
// to 2, the first new one gets 171 of old pixel 0 and 85 of pixel 1, the second 85 of pixel 1 and
// 171 of pixel 2.
std::vector<Share> SharesOf(int from, int to) {
    std::vector<Share> shares;
    for (int begin = 0; begin < from * to; begin += from) {  // In parts of which an old pixel has `to`.
        for (int old = begin / to, given = 0; given < Share::WHOLE; ++old) {
            const int reached = (std::min(from, (old + 1) * to - begin) * Share::WHOLE + from / 2) / from;
            shares.push_back({old, static_cast<uint16_t>(reached - given), reached == Share::WHOLE});
            given = reached;
        }
    }
    return shares;
}
}  // namespace

// A window's first frame waits for this, and the library's general filter takes many times as long.
Picture Picture::Reduced(ivec2 from, const Rows& rows, ivec2 to) {
    Picture result(to);
    uint32_t* next = result.pixels.data();
    const std::vector<Share> across = SharesOf(from.x, to.x);
    // One new line in the making: for each channel of the old width, the weighted sum of the rows
    // so far.
    std::vector<uint16_t> sums(static_cast<size_t>(from.x) * 4);
    // A row on the border of two new lines has a share in both and is asked for twice in a row.
    for (const Share down : SharesOf(from.y, to.y)) {
        const auto* byte = reinterpret_cast<const uint8_t*>(rows(down.old));
        for (uint16_t& sum : sums) sum += static_cast<uint16_t>(*byte++ * down.amount);
        if (!down.isLast) continue;
        // Red beside blue and green beside alpha, with 32 bits for each.
        constexpr uint64_t EVERY_OTHER = 0xffff'0000'ffff, HALVES = 0x8000'0000'8000;
        // Starting at one half rounds the shift by 16 below. A channel reaches at most 65280 * 256
        // and that half, so it can't carry into its neighbour's 32 bits.
        uint64_t even = HALVES, odd = HALVES;
        for (const Share& share : across) {
            uint64_t channels = 0;
            std::memcpy(&channels, &sums[static_cast<size_t>(share.old) * 4], sizeof channels);
            even += (channels & EVERY_OTHER) * share.amount;
            odd += (channels >> 16 & EVERY_OTHER) * share.amount;
            if (!share.isLast) continue;
            // Leaves red and green in the two lowest bytes and blue and alpha in the two from bit
            // 32; the next line moves the latter down beside them.
            const uint64_t pairs = (even >> 16 & EVERY_OTHER) | (odd >> 16 & EVERY_OTHER) << 8;
            *next++ = static_cast<uint32_t>(pairs | pairs >> 16);
            even = odd = HALVES;
        }
        std::ranges::fill(sums, 0);
    }
    return result;
}

// Reads just the header. A side beyond LONGEST_SIDE counts as no picture, which also keeps Decode
// from allocating memory for it.
ivec2 Picture::SizeOf(std::string_view file) {
    ivec2 size{0};
    const bool known = stbi_info_from_memory(Bytes(file), static_cast<int>(file.size()), &size.x, &size.y, nullptr);
    return known && size.x <= LONGEST_SIDE && size.y <= LONGEST_SIDE ? size : ivec2(0);
}

Picture Picture::Decode(std::string_view file) {
    ivec2 size = SizeOf(file);
    const std::unique_ptr<void, void (*)(void*)> read(
        size.x > 0 ? stbi_load_from_memory(Bytes(file), static_cast<int>(file.size()), &size.x, &size.y, nullptr, 4)
                   : nullptr,
        stbi_image_free);
    if (!read) throw std::runtime_error("no picture that can be read");
    Picture picture(size);
    const auto* from = static_cast<const uint32_t*>(read.get());
    std::transform(from, from + picture.pixels.size(), picture.pixels.begin(), [](uint32_t pixel) {
        const uint32_t alpha = pixel >> 24;
        return alpha == 255 ? pixel : alpha == 0 ? 0 : Scaled(pixel, alpha, 255);
    });
    return picture;
}

std::string Picture::EncodePng() const {
    std::vector<uint32_t> plain = pixels;
    // Alpha 0 can't be divided by and 255 would change nothing.
    for (uint32_t& pixel : plain)
        if (const uint32_t alpha = pixel >> 24; alpha != 0 && alpha != 255) pixel = Scaled(pixel, 255, alpha);
    std::string file;
    const auto append = [](void* to, void* bytes, int count) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), static_cast<size_t>(count));
    };
    stbi_write_force_png_filter = 1;  // Trying all five for each row takes three times as long.
    stbi_write_png_to_func(append, &file, size.x, size.y, 4, plain.data(), size.x * 4);
    return file;
}

Picture Picture::WhiteWithAlpha(ivec2 size, const uint8_t* alpha) {
    Picture picture(size);
    // Copies the alpha into all four bytes, which is white already multiplied: 0x80 becomes
    // 0x80808080.
    for (uint32_t& pixel : picture.pixels) pixel = *alpha++ * 0x01010101u;
    return picture;
}

// If one side shrinks and the other grows, it reduces first and then enlarges: 100 by 50 goes to
// 50 by 100 by way of 50 by 50.
Picture Picture::Resized(ivec2 to) const {
    if (to == size) return *this;
    if (to.x <= size.x && to.y <= size.y)
        return Reduced(
            size, [this](int y) { return &pixels[static_cast<size_t>(y * size.x)]; }, to);
    // The library is left only to enlarge: its filter fails an assertion for some reductions.
    if (to.x < size.x || to.y < size.y) return Resized(glm::min(to, size)).Resized(to);
    Picture result(to);
    // Strides of 0 mean rows without gaps, and 4, 3 are the number of channels and the index of
    // alpha. The linear colour space averages the bytes as they are, just as Reduced does.
    stbir_resize_uint8_generic(reinterpret_cast<const uint8_t*>(pixels.data()), size.x, size.y, 0,
                               reinterpret_cast<uint8_t*>(result.pixels.data()), to.x, to.y, 0, 4, 3,
                               STBIR_FLAG_ALPHA_PREMULTIPLIED, STBIR_EDGE_CLAMP, STBIR_FILTER_TRIANGLE,
                               STBIR_COLORSPACE_LINEAR, nullptr);
    return result;
}

}  // namespace platform
