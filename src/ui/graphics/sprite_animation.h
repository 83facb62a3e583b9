#pragma once

#include "engine/render/sprite.h"
#include "engine/scene/component.h"

namespace Engine {
class Image;
} // namespace Engine

namespace Nuvo {

/// Shows one sprite after another in the image on its node. The first sprite is never put there, so a
/// loop resumes at the second, and holds the last for two periods.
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
