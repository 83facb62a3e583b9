#pragma once

#include "runtime/ref.h"
#include "ui/assets/asset_manager.h"

namespace Engine {
class CanvasGroup;
class Image;
class Sprite;
} // namespace Engine

namespace Pellory {

/// Loads one of a pointer's pictures, which is invisible until it has arrived. Asking for the same again costs nothing.
class ImageLoader final : public Object {
public:
    ImageLoader(Handle<Image> image, Handle<CanvasGroup> group);

    /// Nothing, or an empty text, leaves it without a picture.
    void UpdateImage(const std::optional<std::string>& address);
    void UpdateImage(const AssetReference& reference);
    void UnloadCurrentImage();

private:
    struct Source {
        std::string address;
        bool isReference = false;

        bool operator==(const Source&) const = default;
    };

    void Show(const Source& wanted);
    void OnSpriteLoaded(const Source& loaded, const Ref<Sprite>& sprite);

    Handle<Image> image;
    Handle<CanvasGroup> group;
    Source source;
    Ref<Sprite> currentSprite;
};

} // namespace Pellory
