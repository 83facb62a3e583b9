#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/dictionary.h"

namespace Engine {
class RawImage;
} // namespace Engine

namespace Nuvo {

/// Has the texture of a raw image scroll for ever. Images whose materials have one name scroll
/// together, at the speed of the first.
class ScrollingClippedImageInstance : public Component {
public:
    static void Describe(Fields<ScrollingClippedImageInstance>& fields);

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class ScrollingClippedImageController;

    void Subscribe();
    void ShowOffset(Vector2 offset) const;

    Handle<RawImage> targetImage;
    /// Textures a second.
    Vector2 animationSpeed;
    std::string materialProperty = "_MainTex";

    bool started = false;
    std::string materialName;
};

/// Moves each scrolling material once a frame. A scene needs one.
class ScrollingClippedImageController : public SingletonBehaviour<ScrollingClippedImageController> {
public:
    void SubscribeToMaterial(const std::string& materialName, ScrollingClippedImageInstance& image);
    /// When the last one leaves, the material is put back.
    void UnsubscribeFromMaterial(const std::string& materialName, ScrollingClippedImageInstance& image);

protected:
    void OnCreate() override;

private:
    struct Subscription {
        std::vector<Handle<ScrollingClippedImageInstance>> images;
        Vector2 offset;
    };

    void OnUpdate() override;

    Dictionary<std::string, Subscription> subscriptions;
};

} // namespace Nuvo
