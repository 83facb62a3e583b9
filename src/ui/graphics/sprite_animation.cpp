#include "ui/graphics/sprite_animation.h"

#include "engine/canvas/image.h"
#include "engine/frame/frame_time.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"

namespace Nuvo {

void SpriteAnimation::OnStart() {
    image = GetComponent<Image>();
    if (sprites.empty()) {
        Logging::LogError(this, "Failed to load sprite sheet");
        SetEnabled(false);
    }
}

void SpriteAnimation::OnUpdate() {
    elapsedTime += Time::DeltaTime() * speed;
    if (elapsedTime < 1 / static_cast<float>(frameRate))
        return;
    elapsedTime = 0;
    // The animation begins with the second sprite, and so does each repetition. Before each repetition, the last sprite
    // stays for two frames instead.
    if (++currentFrame < sprites.size())
        image->SetSprite(sprites[currentFrame]);
    else if (loop)
        currentFrame = 0;
    else
        SetEnabled(false);
}

void SpriteAnimation::Describe(Fields<SpriteAnimation>& fields) {
    fields.Add("sprites", &SpriteAnimation::sprites)
        .Add("frameRate", &SpriteAnimation::frameRate)
        .Add("speed", &SpriteAnimation::speed)
        .Add("loop", &SpriteAnimation::loop);
}

} // namespace Nuvo
