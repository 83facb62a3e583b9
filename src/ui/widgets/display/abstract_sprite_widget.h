#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Image;
class Sprite;
} // namespace Engine

namespace Nuvo {

/// The base class of widgets that load sprites by name. A loaded sprite is ignored if another one was requested in the
/// meantime. All loaded sprites are released when the widget is destroyed.
class AbstractSpriteWidget : public Widget {
public:
    static void Describe(Fields<AbstractSpriteWidget>& fields);

    /// Invoked with the old and the new sprite when the sprite has changed.
    SceneEvent<Ref<Sprite>, Ref<Sprite>> onSpriteUpdated{this};

protected:
    /// Loads a sprite, or nothing if `name` is empty. In both cases, an earlier sprite that is still loading will not
    /// be shown.
    void LoadSprite(const std::string& name);
    /// Called when the sprite that was requested last is loaded. `sprite` is null if loading has failed.
    virtual void OnSpriteLoaded(const std::string& name, const Ref<Sprite>& sprite) = 0;

    /// Changes the sprite of an image or a `SpriteRenderer`. Does nothing if `target` is null.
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
    std::string requestedName;
    /// The provider that has loaded the sprites. It must also release them when the widget is destroyed. It is stored
    /// because `GetAssetProvider` may return another one by then.
    Handle<AbstractWidgetAssetProvider> provider;
};

} // namespace Nuvo
