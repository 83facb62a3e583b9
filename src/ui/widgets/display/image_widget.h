#pragma once

#include "ui/widgets/display/abstract_sprite_widget.h"

namespace Nuvo {

/// Shows on an image the sprite whose address is in the data.
class ImageWidget : public AbstractSpriteWidget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<ImageWidget>& fields);
    static void Wire(ImageWidget& widget);

    WidgetDataKey imageDataKey;
    Handle<Image> image;
    /// Shown while loading, and when the load fails.
    Ref<Sprite> defaultSprite;
    bool hideWhileLoading = false;
    SceneEvent<bool, bool> onImageEnableUpdated{this};

protected:
    void OnDisable() override { mustReload = true; }
    void OnSpriteLoaded(const std::string& name, const Ref<Sprite>& sprite) override;

private:
    void UpdateImage();
    void TrySetDefaultSprite();
    void SetImageEnabled(bool enabled);

    /// Of the loaded sprite on show, if one is.
    std::optional<std::string> previousSpriteName;
    bool mustReload = false;
};

} // namespace Nuvo
