/*
 * Opens a font file, turns text into positioned glyphs with HarfBuzz, and draws these glyphs with
 * FreeType. `Font::Open` loads the same file into both libraries, so the glyph numbers from
 * `Shape` can be passed to `Rasterise`. `Shape` measures in ems and is independent of the font
 * size, while `Rasterise` gets the size in pixels. Fonts with colour pictures of fixed sizes go
 * through `RasterisePicture`, which rescales a stored picture, and all others through
 * `RasteriseOutline`. Both return an empty bitmap if FreeType reports an error.
 */
#include "engine/text/font.h"

#include <freetype/freetype.h>
#include <freetype/ftoutln.h>
#include <hb.h>

#include <mutex>

namespace Engine {
namespace {

// Turns a C function that frees a resource into a deleter for `std::unique_ptr`. The function is
// part of the type, so no pointer to it has to be stored.
template <auto release>
struct Releaser {
    void operator()(auto* resource) const { release(resource); }
};

template <class T, auto release>
using Owned = std::unique_ptr<T, Releaser<release>>;

// HarfBuzz returns whole numbers, so a fine scale keeps rounding errors small. An advance of 8192
// units is 0.5 em.
constexpr int shapingUnitsPerEm = 1 << 14;
// FreeType expects sizes and distances in 64ths of a pixel, so 12.5 pixels are passed as 800.
constexpr float freeTypeUnitsPerPixel = 64;

int RoundToInt(float number) {
    return static_cast<int>(std::lround(number));
}

// The blob and the face are released at the end of this function. HarfBuzz counts references, so
// the returned font keeps them alive.
Owned<hb_font_t, hb_font_destroy> OpenForShaping(const std::filesystem::path& file) {
    const Owned<hb_blob_t, hb_blob_destroy> blob(hb_blob_create_from_file(file.c_str()));
    const Owned<hb_face_t, hb_face_destroy> face(hb_face_create(blob.get(), /*index=*/0));
    Owned<hb_font_t, hb_font_destroy> font(hb_font_create(face.get()));
    hb_font_set_scale(font.get(), shapingUnitsPerEm, shapingUnitsPerEm);
    return font;
}

GlyphBitmap RasteriseOutline(FT_Face face, uint32_t glyph, float emPixels, float shift) {
    // Light hinting changes the shape of glyphs only vertically. So their widths still match those that were used for
    // the layout.
    const int height = RoundToInt(emPixels * freeTypeUnitsPerPixel);
    // A width of 0 means the same as the height, and a resolution of 0 means 72 dpi, where one
    // point is one pixel. Embedded bitmaps are excluded because the shift below needs an outline.
    if (FT_Set_Char_Size(face, /*char_width=*/0, height, /*horz_resolution=*/0, /*vert_resolution=*/0) ||
        FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP))
        return {};
    // The shift must come before rendering, which replaces the outline by pixels. A shift of 0.25
    // pixels moves it by 16 units.
    FT_Outline_Translate(&face->glyph->outline, RoundToInt(shift * freeTypeUnitsPerPixel), 0);
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_LIGHT))
        return {};

    const FT_Bitmap& coverage = face->glyph->bitmap;
    GlyphBitmap bitmap{.size = {static_cast<int>(coverage.width), static_cast<int>(coverage.rows)},
                       .bearing = {face->glyph->bitmap_left, face->glyph->bitmap_top}};
    bitmap.pixels.reserve(coverage.width * coverage.rows);
    for (int y = 0; y < bitmap.size.y; ++y) {
        // The pixels are white, with the coverage as alpha. Rows in the buffer may be padded, so
        // they are `pitch` bytes apart rather than `width`.
        for (int x = 0; x < bitmap.size.x; ++x)
            bitmap.pixels.push_back({255, 255, 255, coverage.buffer[y * coverage.pitch + x]});
    }
    return bitmap;
}

/// Returns the average colour of a part of a picture. Each pixel of the picture consists of blue, green, red and alpha,
/// and its colour is premultiplied by alpha.
Color32 AverageOf(const FT_Bitmap& picture, Vector2 min, Vector2 max) {
    // Returns how much of a pixel lies within a range. For the range from 2.25 to 5, pixel 2
    // counts with 0.75 and pixel 3 with 1.
    const auto overlap = [](int cell, float from, float to) {
        return std::min<float>(cell + 1, to) - std::max<float>(cell, from);
    };
    // Only the part inside the picture counts, also for `area` below. So the edges don't fade
    // because of pixels that don't exist.
    min = Vector2::Max(min, {});
    max = Vector2::Min(max, {static_cast<float>(picture.width), static_cast<float>(picture.rows)});
    float blue = 0, green = 0, red = 0, alpha = 0;
    for (int y = static_cast<int>(min.y); y < max.y; ++y) {
        for (int x = static_cast<int>(min.x); x < max.x; ++x) {
            const float weight = overlap(x, min.x, max.x) * overlap(y, min.y, max.y);
            const uint8_t* pixel = picture.buffer + y * picture.pitch + x * 4;
            blue += pixel[0] * weight;
            green += pixel[1] * weight;
            red += pixel[2] * weight;
            alpha += pixel[3] * weight;
        }
    }
    // Without any alpha there is no colour to recover, and the division below would be by 0.
    if (alpha <= 0)
        return {255, 255, 255, 0};
    const float area = (max.x - min.x) * (max.y - min.y);
    // Dividing by the sum of alpha undoes the premultiplication. An opaque red pixel and a
    // transparent one of equal weight give a red of 255 / 255 = 1 and an alpha of 255 / 2 / 255 =
    // 0.5, so the red doesn't get darker.
    return Color32::From({red / alpha, green / alpha, blue / alpha, alpha / area / 255});
}

GlyphBitmap RasterisePicture(FT_Face face, uint32_t glyph, float emPixels) {
    if (FT_Select_Size(face, /*strike_index=*/0) || FT_Load_Glyph(face, glyph, FT_LOAD_COLOR) ||
        face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
        return {};

    const FT_Bitmap& picture = face->glyph->bitmap;
    // If the stored picture is made for 100 pixels per em and 50 are requested, the scale is 0.5,
    // and a picture of 120 by 100 pixels becomes 60 by 50.
    const float scale = emPixels / face->size->metrics.y_ppem;
    GlyphBitmap bitmap{
        .size = {std::max(RoundToInt(picture.width * scale), 1), std::max(RoundToInt(picture.rows * scale), 1)},
        .bearing = {RoundToInt(face->glyph->bitmap_left * scale), RoundToInt(face->glyph->bitmap_top * scale)}};
    // Uses the rounded size, so that the result spans the whole picture. The minimum size of 1
    // above prevents a division by 0.
    const Vector2 step{picture.width / bitmap.size.ToFloat().x, picture.rows / bitmap.size.ToFloat().y};
    // Each pixel of the result is the average of an area of the picture. This area is at least one pixel wide and high,
    // so that an enlarged picture looks smooth.
    const Vector2 reach = Vector2::Max(step, Vector2::One()) / 2;
    bitmap.pixels.reserve(bitmap.size.x * bitmap.size.y);
    for (int y = 0; y < bitmap.size.y; ++y) {
        for (int x = 0; x < bitmap.size.x; ++x) {
            // At half size, `step` is 2 and `reach` is 1, so pixel 0 averages the range from 0 to
            // 2. At double size, they are 0.5 and 0.5, so pixel 0 covers -0.25 to 0.75, which
            // `AverageOf` cuts off at 0.
            const Vector2 center{(x + 0.5f) * step.x, (y + 0.5f) * step.y};
            bitmap.pixels.push_back(AverageOf(picture, center - reach, center + reach));
        }
    }
    return bitmap;
}

} // namespace

// Members are destroyed in reverse order. `library` must stay the first one, because
// `FT_Done_FreeType` also frees its faces, and `FT_Done_Face` would then get a freed face.
struct Font::Faces {
    Owned<FT_LibraryRec_, FT_Done_FreeType> library;
    Owned<FT_FaceRec_, FT_Done_Face> drawingFace;
    Owned<hb_font_t, hb_font_destroy> shapingFont;
    Owned<hb_buffer_t, hb_buffer_destroy> shapingBuffer{hb_buffer_create()};
    /// Protects `drawingFace`, which can only draw one glyph at a time.
    std::mutex mutex;
};

std::unique_ptr<Font> Font::Open(const std::filesystem::path& file) {
    auto faces = std::make_unique<Faces>();
    FT_Library library = nullptr;
    if (FT_Init_FreeType(&library))
        return nullptr;
    // Owned from here on, so that the early return below frees it.
    faces->library.reset(library);

    FT_Face face = nullptr;
    if (FT_New_Face(library, file.c_str(), /*face_index=*/0, &face))
        return nullptr;
    faces->drawingFace.reset(face);
    faces->shapingFont = OpenForShaping(file);
    return std::unique_ptr<Font>(new Font(std::move(faces)));
}

Font::Font(std::unique_ptr<Faces> faces) : faces(std::move(faces)) {}

Font::~Font() = default;

// `RasterisePicture` needs a stored size to select, so a colour font without fixed sizes is drawn
// from outlines.
bool Font::HasColors() const {
    return FT_HAS_COLOR(faces->drawingFace) && FT_HAS_FIXED_SIZES(faces->drawingFace);
}

bool Font::HasCharacter(char32_t codePoint) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(faces->shapingFont.get(), codePoint, &glyph);
}

float Font::Ascent() const {
    return static_cast<float>(faces->drawingFace->ascender) / faces->drawingFace->units_per_EM;
}

// FreeType gives the descender as a negative number below the baseline. With -500 of 2000 units,
// the result is 0.25.
float Font::Descent() const {
    return static_cast<float>(-faces->drawingFace->descender) / faces->drawingFace->units_per_EM;
}

std::vector<FontGlyph> Font::Shape(std::u16string_view units) const {
    // Optional ligatures are disabled, except in emoji fonts. They would turn a typed "->" into an arrow, and the caret
    // could not stand between the letters of "fi".
    static constexpr hb_feature_t features[] = {
        {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('c', 'a', 'l', 't'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
    };
    hb_buffer_t* buffer = faces->shapingBuffer.get();
    hb_buffer_clear_contents(buffer);
    // Invisible characters, such as joiners, then leave no blank glyphs behind. `Emoji` relies on
    // this when it checks that a text gives exactly one glyph.
    hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
    hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(units.data()), std::ssize(units),
                        /*item_offset=*/0, /*item_length=*/-1);
    // The direction is set first because the next call only guesses what is still unset, such as
    // the script.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    const bool isEmojiFont = HasColors();
    hb_shape(faces->shapingFont.get(), buffer, features, isEmojiFont ? 0 : std::size(features));

    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, nullptr);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
    const auto inEms = [](hb_position_t length) { return static_cast<float>(length) / shapingUnitsPerEm; };
    std::vector<FontGlyph> glyphs(hb_buffer_get_length(buffer));
    for (size_t i = 0; i < glyphs.size(); ++i) {
        // After shaping, `codepoint` holds the number of the glyph, no longer a character.
        // `cluster` is the index of the UTF-16 unit where the glyph's text begins.
        glyphs[i] = {.id = infos[i].codepoint,
                     .cluster = static_cast<int>(infos[i].cluster),
                     .advance = inEms(positions[i].x_advance),
                     .offset = {inEms(positions[i].x_offset), inEms(positions[i].y_offset)}};
    }
    return glyphs;
}

GlyphBitmap Font::Rasterise(uint32_t glyph, float emPixels, float shift) const {
    // The lock lasts until the pixels are copied, because the next glyph loaded into this face
    // overwrites them. `shift` has no effect on colour pictures.
    const std::lock_guard lock(faces->mutex);
    FT_Face face = faces->drawingFace.get();
    return HasColors() ? RasterisePicture(face, glyph, emPixels) : RasteriseOutline(face, glyph, emPixels, shift);
}

} // namespace Engine
