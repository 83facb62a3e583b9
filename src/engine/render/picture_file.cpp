#include "engine/render/picture_file.h"

#include "engine/render/sdl_support.h"
#include "runtime/console.h"
#include "runtime/fields.h"
#include "runtime/files.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

#include <SDL_image.h>
#include <pugixml.hpp>

#include <algorithm>
#include <sstream>

namespace Engine {
namespace {

SdlOwned<SDL_RWops> StreamOf(std::string_view bytes) {
    return Own(SDL_RWFromConstMem(bytes.data(), CheckedCast<int>(bytes.size())));
}

/// Gives fully transparent pixels the colour of a visible neighbour. Texture filtering mixes the colours of adjacent
/// pixels, so another colour would show at the edges.
void BleedEdges(Bitmap& bitmap) {
    const std::ptrdiff_t count = std::ssize(bitmap.pixels);
    Color32* pixels = bitmap.pixels.data();
    for (std::ptrdiff_t i = 0; i < count; ++i) {
        if (pixels[i].a > 0)
            continue;
        // At an end of the row, one of these is the pixel itself, which has no visible colour.
        const std::ptrdiff_t column = i % bitmap.size.x, left = column > 0 ? i - 1 : i,
                             right = column + 1 < bitmap.size.x ? i + 1 : i;
        for (const std::ptrdiff_t other : {left, right, i - bitmap.size.x, i + bitmap.size.x}) {
            if (other >= 0 && other < count && pixels[other].a > 0)
                pixels[i] = {pixels[other].r, pixels[other].g, pixels[other].b, 0};
        }
    }
}

Bitmap ToBitmap(const SdlOwned<SDL_Surface>& source) {
    Bitmap bitmap{{source->w, source->h}, std::vector<Color32>(static_cast<size_t>(source->w) * source->h)};
    SDL_SetSurfaceBlendMode(source.get(), SDL_BLENDMODE_NONE);
    SDL_BlitSurface(source.get(), nullptr, SurfaceOf(bitmap).get(), nullptr);
    BleedEdges(bitmap);
    return bitmap;
}

/// Converts an SVG drawing to pixels, at the drawing's own size.
Bitmap RasteriseSvg(std::string_view source) {
    return ToBitmap(Own(IMG_LoadSVG_RW(StreamOf(source).get())));
}

class SvgTexture final : public Texture {
public:
    SvgTexture(pugi::xml_node root, Vector2Int size) : Texture(Bitmap{.size = size}) {
        for (const char* name : {"width", "height", "preserveAspectRatio"})
            root.remove_attribute(name);
        // Lets `Rasterise` stretch the drawing.
        root.append_attribute("preserveAspectRatio") = "none";
        if (!root.attribute("viewBox"))
            root.append_attribute("viewBox") = Format("0 0 {0} {1}", size.x, size.y).c_str();
        std::ostringstream text;
        root.print(text, "", pugi::format_raw);
        sourceWithoutSize = text.str();
    }

    bool IsRasterisedOnDemand() const override { return true; }

    Bitmap Rasterise(float scale) const override {
        // Stretches the drawing to whole pixels. Otherwise, it would cover its last row or column only partly, which
        // would look like a stray line.
        const Vector2 size = Size().ToFloat() * scale;
        const std::string sizeAttributes =
            Format(R"( width="{0}" height="{1}")", std::max(RoundToInt(size.x), 1), std::max(RoundToInt(size.y), 1));
        std::string source = sourceWithoutSize;
        source.insert(source.find(' '), sizeAttributes);
        return RasteriseSvg(source);
    }

private:
    std::string sourceWithoutSize;
};

Ref<Sprite> ReadSvg(const std::string& source) {
    pugi::xml_document document;
    if (const pugi::xml_parse_result result = document.load_buffer(source.data(), source.size()); !result)
        throw DataError(result.description());
    const pugi::xml_node root = document.document_element();
    Vector2Int size{root.attribute("width").as_int(), root.attribute("height").as_int()};
    if (size.x <= 0 || size.y <= 0) {
        if (!root.attribute("viewBox"))
            throw DataError("the drawing has no size");
        // SDL takes a missing width or height from the view box.
        size = RasteriseSvg(source).size;
    }
    const auto readAttribute = [&]<class T>(const char* name, T& target) {
        if (const pugi::xml_attribute attribute = root.attribute(name))
            target = FromValue<T>(attribute.value(), name);
    };
    const Ref<Sprite> sprite = New<Sprite>(New<SvgTexture>(root, size));
    readAttribute("data-border", sprite->border);
    readAttribute("data-pivot", sprite->pivot);
    readAttribute("data-pixels-per-unit", sprite->pixelsPerUnit);
    return sprite;
}

} // namespace

Ref<Sprite> PictureFile::LoadSprite(const std::filesystem::path& path) {
    try {
        const std::string content = ReadFile(path);
        return path.extension() == ".svg" ? ReadSvg(content) : New<Sprite>(Decode(content));
    } catch (const Error& error) {
        Console::LogError("Cannot read the picture " + path.string() + ": " + error.what());
        return Sprite::Fallback();
    }
}

Ref<Texture> PictureFile::LoadTexture(const std::filesystem::path& path) {
    return LoadSprite(path)->GetTexture();
}

Ref<Texture> PictureFile::Decode(std::string_view bytes) {
    const SdlOwned<SDL_RWops> stream = StreamOf(bytes);
    const bool isPng = IMG_isPNG(stream.get());
    if (!isPng && !IMG_isJPG(stream.get()))
        throw IoError("The content is neither PNG nor JPEG");
    return New<Texture>(ToBitmap(Own(isPng ? IMG_LoadPNG_RW(stream.get()) : IMG_LoadJPG_RW(stream.get()))));
}

void PictureFile::SavePng(Bitmap bitmap, const std::filesystem::path& path) {
    if (IMG_SavePNG(SurfaceOf(bitmap).get(), path.c_str()) != 0)
        throw IoError("Cannot write " + path.string() + ": " + SDL_GetError());
}

} // namespace Engine
