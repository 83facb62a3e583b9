/*
 * Keeps at most one loaded sprite in an image and releases it when another is requested. Both
 * `UpdateImage` overloads lead to `Show`, which records the request, removes the old sprite and
 * starts loading. `OnSpriteLoaded` then accepts the result only if that request is still the
 * current one.
 */
#include "game/realm/scene/pointers/image_loader.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/render/sprite.h"

namespace Pellory {

ImageLoader::ImageLoader(Handle<Image> image, Handle<CanvasGroup> canvasGroup)
    : image(std::move(image)), canvasGroup(std::move(canvasGroup)) {
    // The parameter with the same name has been moved from, so the member must be used.
    if (this->canvasGroup)
        this->canvasGroup->SetAlpha(0);
}

void ImageLoader::UpdateImage(const std::optional<std::string>& address) {
    Show({address.value_or("")});
}

void ImageLoader::UpdateImage(const AssetReference& reference) {
    Show({reference.address, /*isReference=*/true});
}

void ImageLoader::UnloadCurrentImage() {
    if (!currentSprite)
        return;
    // The image lets go of the sprite before it is released.
    if (image)
        image->SetSprite(nullptr);
    AssetManager::Release(std::exchange(currentSprite, nullptr));
}

void ImageLoader::Show(const Source& newSource) {
    if (source == newSource)
        return;
    // Recorded before loading starts, because `OnSpriteLoaded` compares against it. If A is
    // requested and then B, a late A no longer matches and is released.
    source = newSource;
    if (canvasGroup)
        canvasGroup->SetAlpha(0);
    UnloadCurrentImage();
    if (newSource.address.empty())
        return;
    const AssetCallback<Sprite> onLoaded{this,
                                         [this, newSource](Ref<Sprite> sprite) { OnSpriteLoaded(newSource, sprite); }};
    // An `AddressableMapping` may replace a plain address, but not a reference.
    if (newSource.isReference)
        AssetManager::LoadAsset<Sprite>(AssetReference{newSource.address}, onLoaded);
    else
        AssetManager::LoadAsset<Sprite>(newSource.address, onLoaded);
}

void ImageLoader::OnSpriteLoaded(const Source& loadedSource, const Ref<Sprite>& sprite) {
    // Releases the picture if another one was requested in the meantime, or if the image already shows a picture.
    if (!image || loadedSource != source || currentSprite)
        return AssetManager::Release(sprite);
    currentSprite = sprite;
    image->SetSprite(sprite);
    if (canvasGroup)
        canvasGroup->SetAlpha(sprite ? 1 : 0);
}

} // namespace Pellory
