#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <string>

namespace Engine {
class Image;
class Sprite;
} // namespace Engine

namespace Nuvo {

/// Loads a sprite by its address and shows it in an image. The image is hidden while the sprite is loading. Components
/// have this object as a `Ref` field.
class AddressableImageWrapper : public Object {
public:
    explicit AddressableImageWrapper(Handle<Image> image = nullptr) : image(std::move(image)) {}

    /// Loads and shows the sprite with this address. Null removes the loaded sprite and hides the image.
    void UpdateImage(const std::optional<std::string>& spriteAddress);

    static void Describe(Fields<AddressableImageWrapper>& fields);

private:
    void OnSpriteLoaded(const std::string& address, const Ref<Sprite>& sprite);
    void UnloadSprite();

    Handle<Image> image;
    std::optional<std::string> currentSpriteAddress;
};

} // namespace Nuvo
