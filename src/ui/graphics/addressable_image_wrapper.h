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

/// Shows the sprite of an address in an image, which is hidden while that loads. A component holds it by `Ref`.
class AddressableImageWrapper : public Object {
public:
    explicit AddressableImageWrapper(Handle<Image> image = nullptr) : image(std::move(image)) {}

    /// Nothing leaves the image empty and hidden.
    void UpdateImage(const std::optional<std::string>& spriteAddress);

    static void Describe(Fields<AddressableImageWrapper>& fields);

private:
    void OnSpriteLoaded(const std::string& address, const Ref<Sprite>& sprite);
    void UnloadSprite();

    Handle<Image> image;
    std::optional<std::string> currentSpriteAddress;
};

} // namespace Nuvo
