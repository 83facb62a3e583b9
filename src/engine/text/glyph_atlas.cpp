#include "engine/text/glyph_atlas.h"

#include "engine/text/font.h"

namespace Engine {
namespace {

// Pages are small, because creating a large one would take too long within a frame.
constexpr Vector2Int pageSize{512, 128};
constexpr int maxPages = 128;
/// The empty pixels between glyphs. They prevent texture filtering from mixing in a neighbouring glyph.
constexpr int gap = 1;

} // namespace

GlyphAtlas& GlyphAtlas::Shared() {
    static GlyphAtlas atlas;
    return atlas;
}

const GlyphAtlas::Entry& GlyphAtlas::Find(const Font& font, uint32_t glyph, float emPixels, int subpixelStep) {
    // Sizes are rounded to quarters of a pixel, so that similar sizes can share a picture.
    const int sizeInQuarterPixels = static_cast<int>(std::clamp(emPixels, 1.0f, largestEmPixels) * 4 + 0.5f);
    const Key key{&font, glyph, sizeInQuarterPixels, subpixelStep};
    if (const auto found = entries.find(key); found != entries.end())
        return found->second;
    Entry entry = Draw(key);
    return entries.emplace(key, std::move(entry)).first->second;
}

size_t GlyphAtlas::KeyHash::operator()(const Key& key) const {
    const size_t variant = static_cast<size_t>(key.sizeInQuarterPixels) * subpixelSteps + key.subpixelStep;
    return std::hash<const Font*>()(key.font) ^ (variant << 16 | key.glyph);
}

GlyphAtlas::Entry GlyphAtlas::Draw(const Key& key) {
    const GlyphBitmap bitmap = key.font->Rasterise(key.glyph, key.sizeInQuarterPixels / 4.0f,
                                                   static_cast<float>(key.subpixelStep) / subpixelSteps);
    // A new page can be higher than `pageSize`, but not wider.
    if (bitmap.pixels.empty() || bitmap.size.x > pageSize.x - 2 * gap)
        return {};
    const Vector2Int corner = Allocate(bitmap.size);
    page->SetPixels(corner, bitmap.size, bitmap.pixels);
    const Vector2 topLeft = bitmap.bearing.ToFloat();
    const Vector2 size = bitmap.size.ToFloat();
    return {page, page->UvOf(corner, bitmap.size), {topLeft.x, topLeft.y - size.y, size.x, size.y}};
}

Vector2Int GlyphAtlas::Allocate(Vector2Int size) {
    const bool fitsIntoRow = cursor.x + size.x + gap <= pageSize.x;
    if (!fitsIntoRow) {
        cursor = {gap, cursor.y + rowHeight + gap};
        rowHeight = 0;
    }
    const bool fitsOnPage = page && cursor.y + size.y + gap <= page->Height();
    if (!fitsOnPage)
        StartPage(std::max(pageSize.y, size.y + 2 * gap));
    rowHeight = std::max(rowHeight, size.y);
    const Vector2Int corner = cursor;
    cursor.x += size.x + gap;
    return corner;
}

void GlyphAtlas::StartPage(int height) {
    // Forgets all glyphs if there are too many pages. Meshes can still use the old pages.
    if (++pageCount > maxPages) {
        entries.clear();
        pageCount = 1;
    }
    page = New<Texture>(Vector2Int{pageSize.x, height});
    cursor = {gap, gap};
    rowHeight = 0;
}

} // namespace Engine
