#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Image;
class Sprite;
} // namespace Engine

namespace Nuvo {

/// Loads sprites by name, heeds only the last that it asked for, and releases them when it goes.
class AbstractSpriteWidget : public Widget {
public:
    static void Describe(Fields<AbstractSpriteWidget>& fields);

    /// With the old sprite and the new one, when they differ.
    SceneEvent<Ref<Sprite>, Ref<Sprite>> onSpriteUpdated{this};

protected:
    /// An empty name loads nothing, but still makes earlier loads stale.
    void LoadSprite(const std::string& name);
    /// The sprite is null when the load failed.
    virtual void OnSpriteLoaded(const std::string& name, const Ref<Sprite>& sprite) = 0;

    /// For an image or a sprite renderer, which may be missing.
    template <class Target>
    void SetSprite(const Handle<Target>& target, const Ref<Sprite>& sprite) {
        if (!target || target->GetSprite() == sprite)
            return;
        const Ref<Sprite> previous = target->GetSprite();
        target->SetSprite(sprite);
        onSpriteUpdated.Invoke(previous, sprite);
    }

    void OnDestroy() override;

private:
    std::string wantedName;
    /// Remembered, since by its destruction the widget may have lost its populator.
    Handle<AbstractWidgetAssetProvider> provider;
};

} // namespace Nuvo
