#include <libdeflate.h>
#include <png.h>

#include <cstring>
#include <memory>

#include "Engine/Graphics/Bitmap.h"

namespace quenrel {

namespace {

constexpr uint32_t kLargestSide = 4096;
constexpr size_t kDensestPacking = 1032;  // the format knows no better

void AppendNumber(std::string& out, uint32_t value) {
    for (int shift = 24; shift >= 0; shift -= 8) out.push_back(static_cast<char>(value >> shift));
}

void AppendChunk(std::string& out, const char* type, std::string_view data) {
    AppendNumber(out, static_cast<uint32_t>(data.size()));
    const size_t start = out.size();
    out.append(type, 4).append(data);
    AppendNumber(out, libdeflate_crc32(0, out.data() + start, out.size() - start));
}

void TakeBytes(png_structp png, png_bytep out, size_t count) {
    auto& bytes = *static_cast<std::string_view*>(png_get_io_ptr(png));
    if (count > bytes.size()) png_error(png, "cut short");
    std::memcpy(out, bytes.data(), count);
    bytes.remove_prefix(count);
}

// The library jumps back here from a mistake, so nothing in this function may need destroying.
bool ReadPixels(png_structp png, png_infop info, size_t fileSize, Bitmap& bitmap) {
    if (setjmp(png_jmpbuf(png))) return false;
    png_set_user_limits(png, kLargestSide, kLargestSide);
    png_set_keep_unknown_chunks(png, PNG_HANDLE_CHUNK_NEVER, nullptr, -1);  // packed texts and profiles too
    png_read_info(png, info);
    const png_uint_32 width = png_get_image_width(png, info), height = png_get_image_height(png, info);
    if (png_get_rowbytes(png, info) * height > fileSize * kDensestPacking) return false;

    png_set_expand(png);
    png_set_scale_16(png);
    png_set_gray_to_rgb(png);
    png_set_add_alpha(png, 0xFF, PNG_FILLER_AFTER);
    const int passes = png_set_interlace_handling(png);
    png_read_update_info(png, info);
    bitmap.width = static_cast<int>(width);
    bitmap.height = static_cast<int>(height);
    bitmap.pixels.resize(size_t{width} * height);
    for (int pass = 0; pass < passes; ++pass) {
        // The file's first row is the top one.
        for (int y = bitmap.height; y-- > 0;) png_read_row(png, &bitmap.At(0, y).r, nullptr);
    }
    png_read_end(png, nullptr);
    return true;
}

}  // namespace

std::optional<Bitmap> DecodePng(std::string_view bytes) {
    png_structp png = png_create_read_struct(
        PNG_LIBPNG_VER_STRING, nullptr, [](png_structp failed, png_const_charp) { png_longjmp(failed, 1); },
        [](png_structp, png_const_charp) {});
    png_infop info = png_create_info_struct(png);
    png_set_read_fn(png, &bytes, TakeBytes);
    Bitmap bitmap;
    const bool isSound = info && ReadPixels(png, info, bytes.size(), bitmap);
    png_destroy_read_struct(&png, &info, nullptr);
    return isSound ? std::optional(std::move(bitmap)) : std::nullopt;
}

// A row is stored as it is, or as its difference to the one above or to its own pixels on the left: whichever changes
// least often from one pixel to the next. Drawings are flat, so that mostly the bare row packs best, and a quarter
// smaller than after the choice that libpng makes among all five of the format's filters.
std::string EncodePng(const Bitmap& bitmap) {
    const auto width = static_cast<size_t>(bitmap.width), height = static_cast<size_t>(bitmap.height);
    const bool opaque = std::all_of(bitmap.pixels.begin(), bitmap.pixels.end(), [](Rgba8 p) { return p.a == 255; });
    const size_t channels = opaque ? 3 : 4, size = width * channels;

    // The rows, each after its filter's number; then the row above, this one, and its two differences.
    std::vector<uint8_t> rows((size + 1) * height), scratch(4 * size);
    uint8_t *above = scratch.data(), *row = above + size, *up = row + size, *left = up + size;
    uint8_t* out = rows.data();
    for (size_t y = height; y-- > 0;) {
        const Rgba8* pixels = &bitmap.pixels[y * width];
        for (size_t x = 0; x < width; ++x) std::memcpy(row + x * channels, &pixels[x], channels);
        for (size_t i = 0; i < size; ++i) up[i] = static_cast<uint8_t>(row[i] - above[i]);
        std::copy_n(row, std::min(channels, size), left);
        for (size_t i = channels; i < size; ++i) left[i] = static_cast<uint8_t>(row[i] - row[i - channels]);

        const std::pair<uint8_t, const uint8_t*> ways[] = {
            {PNG_FILTER_VALUE_NONE, row}, {PNG_FILTER_VALUE_UP, up}, {PNG_FILTER_VALUE_SUB, left}};
        size_t fewest = SIZE_MAX;
        for (const auto& [filter, bytes] : ways) {
            size_t changes = 0;
            for (size_t i = channels; i < size; ++i) changes += bytes[i] != bytes[i - channels];
            if (changes >= fewest) continue;
            fewest = changes;
            *out = filter;
            std::copy_n(bytes, size, out + 1);
        }
        out += size + 1;
        std::copy_n(row, size, above);
    }

    const std::unique_ptr<libdeflate_compressor, void (*)(libdeflate_compressor*)> compressor(
        libdeflate_alloc_compressor(6), libdeflate_free_compressor);
    std::string packed(libdeflate_zlib_compress_bound(compressor.get(), rows.size()), '\0');
    packed.resize(libdeflate_zlib_compress(compressor.get(), rows.data(), rows.size(), packed.data(), packed.size()));

    std::string header;
    AppendNumber(header, static_cast<uint32_t>(width));
    AppendNumber(header, static_cast<uint32_t>(height));
    header.append({8, static_cast<char>(opaque ? PNG_COLOR_TYPE_RGB : PNG_COLOR_TYPE_RGBA), 0, 0, 0});
    std::string png = "\x89PNG\r\n\x1a\n";
    png.reserve(packed.size() + 100);
    AppendChunk(png, "IHDR", header);
    AppendChunk(png, "IDAT", packed);
    AppendChunk(png, "IEND", "");
    return png;
}

}  // namespace quenrel
