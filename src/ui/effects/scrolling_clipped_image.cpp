/*
 * Scrolls the textures of raw images by moving the texture offset of their materials. Images
 * subscribe under the name of their material, and the controller keeps a group for each name, with
 * its images and their shared offset. In each update, it advances this offset and lets the first
 * image of the group write it to the material. `OnUpdate` relies on groups never being empty, so a
 * group is removed together with its last image.
 */
#include "ui/effects/scrolling_clipped_image.h"

#include "engine/canvas/raw_image.h"
#include "engine/frame/frame_time.h"
#include "engine/render/material.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Nuvo {
namespace {

// Drops the whole part but keeps the sign: 1.25 becomes 0.25, and -1.25 becomes -0.25. This stops
// the offset from growing until a float is too coarse for smooth movement.
float Wrapped(float offset) {
    return offset > 1 || offset < 0 ? offset - std::trunc(offset) : offset;
}

} // namespace

void ScrollingClippedImageInstance::OnStart() {
    if (!targetImage) {
        Logging::LogError(this, "ScrollingClippedImageInstance: Missing target image!");
        Destroy();
        return;
    }
    // Lets the controller scroll the image's material. From now on, `OnEnable` does this, too.
    SubscribeToMaterial();
    started = true;
}

void ScrollingClippedImageInstance::OnEnable() {
    // Does nothing until `OnStart` has checked the image and subscribed for the first time.
    if (started && targetImage)
        SubscribeToMaterial();
}

void ScrollingClippedImageInstance::OnDisable() {
    if (ScrollingClippedImageController* controller = ScrollingClippedImageController::TryInstance())
        controller->UnsubscribeFromMaterial(materialName, *this);
}

void ScrollingClippedImageInstance::SubscribeToMaterial() {
    // The name is stored so that `OnDisable` leaves the group that was joined here, even if the
    // image has another material by then.
    materialName = targetImage->GetMaterial()->Name();
    ScrollingClippedImageController::Instance().SubscribeToMaterial(materialName, *this);
}

void ScrollingClippedImageInstance::ShowOffset(Vector2 offset) const {
    if (targetImage && targetImage->GetMaterial())
        targetImage->GetMaterial()->SetTextureOffset(materialProperty, offset);
}

void ScrollingClippedImageInstance::Describe(Fields<ScrollingClippedImageInstance>& fields) {
    fields.Add("image", &ScrollingClippedImageInstance::targetImage)
        .Add("speed", &ScrollingClippedImageInstance::animationSpeed)
        .Add("property", &ScrollingClippedImageInstance::materialProperty);
}

void ScrollingClippedImageController::SubscribeToMaterial(const std::string& materialName,
                                                          ScrollingClippedImageInstance& image) {
    auto& images = imageGroups[materialName].images;
    // An image that subscribes again isn't added twice.
    if (std::ranges::count(images, Handle<ScrollingClippedImageInstance>(&image)) == 0)
        images.emplace_back(&image);
    SetEnabled(true);
}

void ScrollingClippedImageController::UnsubscribeFromMaterial(const std::string& materialName,
                                                              ScrollingClippedImageInstance& image) {
    // This check must come first, because `[]` would create an empty group for an unknown name.
    if (!imageGroups.Contains(materialName))
        return;
    auto& images = imageGroups[materialName].images;
    std::erase(images, Handle<ScrollingClippedImageInstance>(&image));
    if (!images.empty())
        return;
    imageGroups.Remove(materialName);
    // Resets the offset of the material, which all these images shared.
    image.ShowOffset({});
    SetEnabled(!imageGroups.IsEmpty());
}

void ScrollingClippedImageController::OnCreate() {
    // The first controller stays in charge. A later one destroys itself before it can replace the
    // instance.
    if (HasInstance() && TryInstance() != this) {
        Logging::LogError(this, "ScrollingClippedImageController: Second instance attempting to awaken!");
        Destroy();
        return;
    }
    SetInstance(this);
    // Without images, there is nothing to scroll.
    SetEnabled(!imageGroups.IsEmpty());
}

void ScrollingClippedImageController::OnUpdate() {
    for (auto& [materialName, group] : imageGroups) {
        // All images of a group have the same material, so it is enough to move it for the first one.
        const ScrollingClippedImageInstance& firstImage = *group.images.front();
        // At a speed of 0.5 and a frame of 0.02 seconds, 0.995 becomes 1.005, which wraps to
        // 0.005. If the first image leaves, the next one's speed applies from the current offset.
        const Vector2 moved = group.offset + firstImage.animationSpeed * Time::DeltaTime();
        group.offset = {Wrapped(moved.x), Wrapped(moved.y)};
        firstImage.ShowOffset(group.offset);
    }
}

} // namespace Nuvo
