#pragma once

#include "runtime/ref.h"
#include "ui/assets/asset_manager.h"

namespace Engine {
class CanvasGroup;
class Image;
class Sprite;
} // namespace Engine

namespace Pellory {

/// Loads a picture for a pointer. The image is invisible until the picture has loaded. Requesting the same picture
/// again does nothing.
class ImageLoader final : public Object {
public:
    ImageLoader(Handle<Image> image, Handle<CanvasGroup> canvasGroup);

    /// Loads and shows the picture with this asset address. If the address is null or empty, this only removes the
    /// current picture.
    void UpdateImage(const std::optional<std::string>& address);
    void UpdateImage(const AssetReference& reference);
    void UnloadCurrentImage();

private:
    struct Source {
        std::string address;
        bool isReference = false;

        bool operator==(const Source&) const = default;
    };

    void Show(const Source& newSource);
    void OnSpriteLoaded(const Source& loadedSource, const Ref<Sprite>& sprite);

    Handle<Image> image;
    Handle<CanvasGroup> canvasGroup;
    Source source;
    Ref<Sprite> currentSprite;
};

} // namespace Pellory
