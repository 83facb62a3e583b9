#include "ui/graphics/addressable_image_wrapper.h"

#include "engine/canvas/image.h"
#include "engine/render/sprite.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Nuvo {

void AddressableImageWrapper::UpdateImage(const std::optional<std::string>& spriteAddress) {
    if (spriteAddress == currentSpriteAddress)
        return;
    image->SetEnabled(false);
    UnloadSprite();
    currentSpriteAddress = spriteAddress;
    if (spriteAddress) {
        const auto show = [this, address = *spriteAddress](Ref<Sprite> sprite) { OnSpriteLoaded(address, sprite); };
        AssetManager::LoadAsset<Sprite>(*spriteAddress, {this, show});
    }
}

void AddressableImageWrapper::OnSpriteLoaded(const std::string& address, const Ref<Sprite>& sprite) {
    if (!sprite || !image || address != currentSpriteAddress) {
        AssetManager::Release(sprite);
        return;
    }
    // Releases the sprite that the image already shows. It shows one if the same address was requested twice, with
    // another address in between. The sprite was then loaded twice, and each load must be released.
    UnloadSprite();
    image->SetSprite(sprite);
    image->SetEnabled(true);
}

void AddressableImageWrapper::UnloadSprite() {
    AssetManager::Release(image->GetSprite());
    image->SetSprite(nullptr);
}

void AddressableImageWrapper::Describe(Fields<AddressableImageWrapper>& fields) {
    fields.Add("image", &AddressableImageWrapper::image);
}

} // namespace Nuvo
