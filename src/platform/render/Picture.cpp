#include "platform/render/Picture.h"

#include <stb/stb_image.h>
#include <stb/stb_image_resize.h>
#include <stb/stb_image_write.h>

#include <algorithm>
#include <bit>
#include <memory>
#include <stdexcept>

namespace platform {

namespace {
constexpr int LONGEST_SIDE = 8192;

const stbi_uc* Bytes(std::string_view file) { return reinterpret_cast<const stbi_uc*>(file.data()); }

// Red, green and blue times `factor` / `divisor`.
uint32_t Scaled(uint32_t pixel, uint32_t factor, uint32_t divisor) {
    uint32_t result = pixel & 0xff000000;
    for (const int shift : {0, 8, 16})
        result |= std::min(255u, ((pixel >> shift & 255) * factor + divisor / 2) / divisor) << shift;
    return result;
}

// Calls `take` with each of `from` pixels in a line that pixel `index` of `to` covers, and with its share of it.
void ForCovered(int index, int from, int to, auto take) {
    const int begin = index * from, end = begin + from;  // In parts of which an old pixel has `to`.
    for (int old = begin / to; old * to < end; ++old)
        take(old,
             static_cast<float>(std::min(end, (old + 1) * to) - std::max(begin, old * to)) / static_cast<float>(from));
}

// Each new pixel is the mean of what it covers: as sharp as if it had been drawn at that size, and without halos.
// A window's first frame waits for this, and the library's general filter takes several times as long.
Picture Reduced(const Picture& picture, ivec2 to) {
    Picture result(to);
    std::vector<glm::vec4> row(static_cast<size_t>(picture.size.x));
    for (int y = 0; y < to.y; ++y) {
        std::ranges::fill(row, glm::vec4(0));
        ForCovered(y, picture.size.y, to.y, [&](int old, float share) {
            const uint32_t* pixel = picture.pixels.data() + static_cast<size_t>(old) * row.size();
            for (glm::vec4& sum : row)
                if (const uint32_t bytes = *pixel++) sum += glm::vec4(std::bit_cast<glm::u8vec4>(bytes)) * share;
        });
        for (int x = 0; x < to.x; ++x) {
            glm::vec4 sum(.5f);
            ForCovered(x, picture.size.x, to.x,
                       [&](int old, float share) { sum += row[static_cast<size_t>(old)] * share; });
            result.At(x, y) = std::bit_cast<uint32_t>(glm::u8vec4(sum));
        }
    }
    return result;
}
}  // namespace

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
    for (uint32_t& pixel : picture.pixels) pixel = *alpha++ * 0x01010101u;
    return picture;
}

Picture Picture::Resized(ivec2 to) const {
    if (to == size) return *this;
    if (to.x <= size.x && to.y <= size.y) return Reduced(*this, to);
    // The library is left only to enlarge: its filter fails an assertion for some reductions.
    if (to.x < size.x || to.y < size.y) return Reduced(*this, glm::min(to, size)).Resized(to);
    Picture result(to);
    stbir_resize_uint8_generic(reinterpret_cast<const uint8_t*>(pixels.data()), size.x, size.y, 0,
                               reinterpret_cast<uint8_t*>(result.pixels.data()), to.x, to.y, 0, 4, 3,
                               STBIR_FLAG_ALPHA_PREMULTIPLIED, STBIR_EDGE_CLAMP, STBIR_FILTER_TRIANGLE,
                               STBIR_COLORSPACE_LINEAR, nullptr);
    return result;
}

}  // namespace platform
