/*
 * Shows the sprite whose address is in the widget data, with a default sprite or a hidden image as
 * the fallback. `UpdateImage` compares the address with `shownSpriteName` and requests the sprite,
 * and `OnSpriteLoaded` later puts it on the image and records its name.
 */
#include "ui/widgets/display/image_widget.h"

#include "engine/canvas/image.h"
#include "engine/render/sprite.h"
#include "runtime/fields.h"

namespace Nuvo {

void ImageWidget::Setup(const ListRef&) {
    ObserveKey<&ImageWidget::UpdateImage>(imageDataKey);
    // A sprite that is already loaded by now must not be replaced by the default.
    if (!shownSpriteName)
        TrySetDefaultSprite();
}

void ImageWidget::Describe(Fields<ImageWidget>& fields) {
    fields.Inherit<AbstractSpriteWidget>()
        .Add("key", &ImageWidget::imageDataKey)
        .Add("image", &ImageWidget::image)
        .Add("defaultSprite", &ImageWidget::defaultSprite)
        .Add("hideWhileLoading", &ImageWidget::hideWhileLoading)
        .Add("onImageEnableUpdated", &ImageWidget::onImageEnableUpdated);
}

void ImageWidget::Wire(ImageWidget& widget) {
    widget.FindUnlessSet(widget.image);
}

void ImageWidget::OnSpriteLoaded(const std::string& name, const Ref<Sprite>& sprite) {
    if (!sprite) {
        // This also clears `shownSpriteName`, so the next update tries to load again, even if the
        // address is the same.
        TrySetDefaultSprite();
    } else if (image) {
        shownSpriteName = name;
        SetImageEnabled(true);
        SetSprite(image, sprite);
    }
}

void ImageWidget::UpdateImage() {
    const std::optional<Value> value = ReadKey(/*nameInLog=*/"ImageWidget", imageDataKey);
    if (!value)
        return;
    const auto name = value->TryAs<std::string>();
    // If "a" is shown and "b" arrives, "a" is forgotten at once, and "b" is recorded only after it
    // has loaded.
    if (name != shownSpriteName) {
        shownSpriteName.reset();
        if (hideWhileLoading)
            SetImageEnabled(false);
        else
            TrySetDefaultSprite();
    } else if (name && !wasDisabled) {
        // The image already shows this sprite. Only a widget that was disabled loads it again.
        return;
    }
    wasDisabled = false;
    // Without a name, this loads nothing, but a sprite that is still loading won't be shown any more.
    LoadSprite(name.value_or(""));
}

void ImageWidget::TrySetDefaultSprite() {
    shownSpriteName.reset();
    if (image && defaultSprite) {
        SetImageEnabled(true);
        SetSprite(image, defaultSprite);
    }
}

void ImageWidget::SetImageEnabled(bool enabled) {
    // Returning early when nothing changes keeps the event to real changes, so the old state is
    // `!enabled`.
    if (!image || image->IsEnabled() == enabled)
        return;
    image->SetEnabled(enabled);
    onImageEnableUpdated.Invoke(!enabled, enabled);
}

} // namespace Nuvo
