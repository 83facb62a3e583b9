#include "game/realm/scene/pointers/image_loader.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/render/sprite.h"

namespace Pellory {

ImageLoader::ImageLoader(Handle<Image> image, Handle<CanvasGroup> group)
    : image(std::move(image)), group(std::move(group)) {
    if (this->group)
        this->group->SetAlpha(0);
}

void ImageLoader::UpdateImage(const std::optional<std::string>& address) {
    Show({address.value_or("")});
}

void ImageLoader::UpdateImage(const AssetReference& reference) {
    Show({reference.address, true});
}

void ImageLoader::UnloadCurrentImage() {
    if (!currentSprite)
        return;
    if (image)
        image->SetSprite(nullptr);
    AssetManager::Release(std::exchange(currentSprite, nullptr));
}

void ImageLoader::Show(const Source& wanted) {
    if (source == wanted)
        return;
    source = wanted;
    if (group)
        group->SetAlpha(0);
    UnloadCurrentImage();
    if (wanted.address.empty())
        return;
    const AssetCallback<Sprite> show{this, [this, wanted](Ref<Sprite> sprite) { OnSpriteLoaded(wanted, sprite); }};
    if (wanted.isReference)
        AssetManager::LoadAsset<Sprite>(AssetReference{wanted.address}, show);
    else
        AssetManager::LoadAsset<Sprite>(wanted.address, show);
}

void ImageLoader::OnSpriteLoaded(const Source& loaded, const Ref<Sprite>& sprite) {
    // Releases the picture if another one was requested in the meantime, or if the image already shows a picture.
    if (!image || loaded != source || currentSprite)
        return AssetManager::Release(sprite);
    currentSprite = sprite;
    image->SetSprite(sprite);
    if (group)
        group->SetAlpha(sprite ? 1 : 0);
}

} // namespace Pellory
