#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "runtime/fields_fwd.h"

namespace Engine {
class Image;
class Sprite;
} // namespace Engine

namespace Nuvo {

/// Fades out the old sprite of an image and fades in the new one. It works by itself for a sprite widget on the same
/// node. For a widget on another node, the XML must call `OnSpriteUpdated` in the widget's event `onSpriteUpdated`.
class ImageWidgetFadeAnimation : public Component {
public:
    void OnSpriteUpdated(Ref<Sprite> oldSprite, Ref<Sprite> newSprite);
    void SetImage(Handle<Image> value) { image = std::move(value); }

    static void Describe(Fields<ImageWidgetFadeAnimation>& fields);
    static void Wire(ImageWidgetFadeAnimation& animation);

private:
    void FadeIn(const Ref<Sprite>& sprite);

    Handle<Image> image;
    float fadeInDuration = 0.75f;
    float fadeOutDuration = 0.5f;
    Tween transitionTweener;
};

} // namespace Nuvo
