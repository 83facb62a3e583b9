#pragma once

#include "ui/widgets/display/abstract_sprite_widget.h"

namespace Nuvo {

/// Shows a sprite on an image. The address of the sprite is in the widget data.
class ImageWidget : public AbstractSpriteWidget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<ImageWidget>& fields);
    static void Wire(ImageWidget& widget);

    WidgetDataKey imageDataKey;
    Handle<Image> image;
    /// The sprite that is shown at first, and if loading fails. It is also shown while another sprite is loading,
    /// unless `hideWhileLoading` is true.
    Ref<Sprite> defaultSprite;
    bool hideWhileLoading = false;
    SceneEvent<bool, bool> onImageEnableUpdated{this};

protected:
    void OnDisable() override { wasDisabled = true; }
    void OnSpriteLoaded(const std::string& name, const Ref<Sprite>& sprite) override;

private:
    void UpdateImage();
    void TrySetDefaultSprite();
    void SetImageEnabled(bool enabled);

    /// The address of the loaded sprite. Null until the sprite for the current address is loaded.
    std::optional<std::string> shownSpriteName;
    /// Whether the widget was disabled since the last update. The next update then loads the sprite even if the image
    /// already shows it.
    bool wasDisabled = false;
};

} // namespace Nuvo
