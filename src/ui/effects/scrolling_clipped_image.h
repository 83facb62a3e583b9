#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/dictionary.h"

namespace Engine {
class RawImage;
} // namespace Engine

namespace Nuvo {

/// Lets the texture of a raw image scroll endlessly. Images with the same material scroll together, at the speed of the
/// first one.
class ScrollingClippedImageInstance : public Component {
public:
    static void Describe(Fields<ScrollingClippedImageInstance>& fields);

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class ScrollingClippedImageController;

    void SubscribeToMaterial();
    void ShowOffset(Vector2 offset) const;

    Handle<RawImage> targetImage;
    /// How many times per second the texture scrolls by its own width and height.
    Vector2 animationSpeed;
    std::string materialProperty = "_MainTex";

    bool started = false;
    std::string materialName;
};

/// Scrolls the materials of all `ScrollingClippedImageInstance`s, each once per frame. There must be exactly one
/// controller for all images.
class ScrollingClippedImageController : public SingletonBehaviour<ScrollingClippedImageController> {
public:
    void SubscribeToMaterial(const std::string& materialName, ScrollingClippedImageInstance& image);
    /// Stops scrolling the material for this image. If no other image uses the material, its texture moves back to the
    /// original position.
    void UnsubscribeFromMaterial(const std::string& materialName, ScrollingClippedImageInstance& image);

protected:
    void OnCreate() override;

private:
    /// The images that share one material.
    struct ImageGroup {
        std::vector<Handle<ScrollingClippedImageInstance>> images;
        Vector2 offset;
    };

    void OnUpdate() override;

    /// The keys are the names of the materials.
    Dictionary<std::string, ImageGroup> imageGroups;
};

} // namespace Nuvo
