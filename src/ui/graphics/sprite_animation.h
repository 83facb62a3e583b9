#pragma once

#include "engine/render/sprite.h"
#include "engine/scene/component.h"

namespace Engine {
class Image;
} // namespace Engine

namespace Nuvo {

/// Shows a series of sprites, one after another, in the image on its node. The image must already show the first sprite
/// at the start, because the animation only sets the other ones, even when it repeats.
class SpriteAnimation : public Component {
public:
    void Play() { SetEnabled(true); }

    static void Describe(Fields<SpriteAnimation>& fields);

protected:
    void OnStart() override;

private:
    void OnUpdate() override;

    float speed = 1;
    int frameRate = 30;
    bool loop = true;
    std::vector<Ref<Sprite>> sprites;

    Handle<Image> image;
    float elapsedTime = 0;
    size_t currentFrame = 0;
};

} // namespace Nuvo
