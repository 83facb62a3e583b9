/*
 * Replaces an abrupt change of sprite with two fades in a row: the old sprite fades out, and its
 * completion callback swaps in the new one and fades that in. Both fades share
 * `transitionTweener`, so a later change can stop whichever is running.
 */
#include "ui/widgets/display/image_widget_fade_animation.h"

#include "engine/canvas/image.h"
#include "engine/render/sprite.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "ui/widgets/display/abstract_sprite_widget.h"

namespace Nuvo {

void ImageWidgetFadeAnimation::OnSpriteUpdated(Ref<Sprite> oldSprite, Ref<Sprite> newSprite) {
    // Otherwise, the fade of an earlier change could go on changing the same alpha value.
    transitionTweener.Kill();
    // The image already has the new sprite, so it gets the old one back until this has faded out.
    image->SetSprite(std::move(oldSprite));
    // The callback holds its own copy of `newSprite`, because the parameter no longer exists when
    // the fade ends.
    transitionTweener =
        Tweens::Fade(*image, /*alpha=*/0, fadeOutDuration).OnComplete({this, [this, newSprite] { FadeIn(newSprite); }});
}

void ImageWidgetFadeAnimation::Describe(Fields<ImageWidgetFadeAnimation>& fields) {
    fields.Add("image", &ImageWidgetFadeAnimation::image)
        .Add("fadeInDuration", &ImageWidgetFadeAnimation::fadeInDuration)
        .Add("fadeOutDuration", &ImageWidgetFadeAnimation::fadeOutDuration);
}

void ImageWidgetFadeAnimation::Wire(ImageWidgetFadeAnimation& animation) {
    // Includes inactive nodes, so an image that is hidden during wiring is found too.
    if (!animation.image)
        animation.image = animation.GetComponentInChildren<Image>(Inactive::Include);
    if (const auto widget = animation.GetComponent<AbstractSpriteWidget>())
        widget->onSpriteUpdated.Add({&animation, &ImageWidgetFadeAnimation::OnSpriteUpdated});
}

void ImageWidgetFadeAnimation::FadeIn(const Ref<Sprite>& sprite) {
    image->SetSprite(sprite);
    transitionTweener = Tweens::Fade(*image, /*alpha=*/1, fadeInDuration);
}

} // namespace Nuvo
