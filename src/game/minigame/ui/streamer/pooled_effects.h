#pragma once

#include "engine/math/animation_curve.h"
#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "foundation/pools/poolable_object.h"

namespace Engine {
class Image;
class Text;
} // namespace Engine

namespace Pellory {

/// Shows the points of a tap, which rise and fade out. Then it despawns itself.
class StreamerScoreEffect final : public PoolableObject {
public:
    void Play(int points, Color color);

    static void Describe(Fields<StreamerScoreEffect>& fields);

private:
    Handle<Text> scoreText;
    // The text rises through three points. This and the next two fields are the heights of these points above the place
    // where the text appears, in interface units.
    float firstVerticalOffset = 40;
    float secondVerticalOffset = 80;
    float thirdVerticalOffset = 200;
    float maxSidewaysOffset = 30;
    AnimationCurve animationVerticalCurve;
    Vector3 scaleTarget{0.2f, 0.2f, 0.2f};
    float showDuration = 0.25f;
    float scaleDuration = 0.75f;
    float hideDelay = 0.3f;
    float hideDuration = 0.25f;
    float movementDuration = 0.6f;
};

/// Shows ripples where the player has tapped the screen. Then it despawns itself.
class StreamerTapEffect final : public PoolableObject {
public:
    struct TapImage {
        static void Describe(Fields<TapImage>& fields);

        Handle<Image> effectImage;
        float delay = 0;
        float showDuration = 0.25f;
        float hideDuration = 0.2f;
        Color initialColor = Color::White();
    };

    void Play();

    static void Describe(Fields<StreamerTapEffect>& fields);

private:
    std::vector<TapImage> images;
};

} // namespace Pellory
