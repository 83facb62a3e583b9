/*
 * Plays two short animations for a tap: points that float up, and ripples. The objects come from a
 * pool, so each Play first restores the scale and colour that an earlier run may have changed. It
 * then builds one tween sequence and calls Despawn when that sequence completes. Play doesn't
 * reset the node's position, so the caller has to place the node first.
 */
#include "game/minigame/ui/streamer/pooled_effects.h"

#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/random.h"

namespace Pellory {

void StreamerScoreEffect::Describe(Fields<StreamerScoreEffect>& fields) {
    // The durations, the scale target and the sideways offset are not listed, so they keep the
    // defaults from the header.
    fields.Inherit<PoolableObject>()
        .Add("text", &StreamerScoreEffect::scoreText)
        .Add("firstOffset", &StreamerScoreEffect::firstVerticalOffset)
        .Add("secondOffset", &StreamerScoreEffect::secondVerticalOffset)
        .Add("thirdOffset", &StreamerScoreEffect::thirdVerticalOffset)
        .Add("verticalCurve", &StreamerScoreEffect::animationVerticalCurve);
}

void StreamerScoreEffect::Play(int points, Color color) {
    // A gain needs its sign added: 5 becomes "+5", while -3 brings its own minus and 0 stays "0".
    scoreText->SetText(Format("{0}{1}", points > 0 ? "+" : "", points));
    scoreText->SetColor(color.WithAlpha(0));
    // An earlier run leaves the node at `scaleTarget`. With a scale of 0.2, TransformPoint below
    // would shrink the offset of 200 to 40.
    Node().SetLocalScale(Vector3::One());

    // The first two points each draw -30 or 0 on their own, so the text can sway to the left but
    // ends straight above its start.
    const auto randomLeftwardOffset = [this] {
        const bool driftsLeft = Random::Shared().Range(0, 2) == 0;
        return driftsLeft ? -maxSidewaysOffset : 0;
    };
    const std::vector<Vector3> path{Node().TransformPoint({randomLeftwardOffset(), firstVerticalOffset, 0}),
                                    Node().TransformPoint({randomLeftwardOffset(), secondVerticalOffset, 0}),
                                    Node().TransformPoint({0, thirdVerticalOffset, 0})};
    // With the default times, the text fades in and rises from 0 s, arrives at 0.6 s, starts to
    // fade out at 0.9 s and is gone at 1.15 s. The shrinking ends at 0.75 s, so it doesn't prolong
    // the sequence.
    Tweens::NewSequence()
        .Append(Tweens::Fade(*scoreText, 1, showDuration))
        .Join(Tweens::MoveAlong(Node(), path, movementDuration).WithEase(animationVerticalCurve))
        .Append(Tweens::Fade(*scoreText, 0, hideDuration).WithDelay(hideDelay))
        .Insert(0, Tweens::Scale(Node(), scaleTarget, scaleDuration).WithEase(Ease::InQuad))
        .OnComplete({this, [this] { Despawn(); }});
}

void StreamerTapEffect::TapImage::Describe(Fields<TapImage>& fields) {
    fields.Add("image", &TapImage::effectImage)
        .Add("delay", &TapImage::delay)
        .Add("showDuration", &TapImage::showDuration)
        .Add("hideDuration", &TapImage::hideDuration)
        .Add("color", &TapImage::initialColor);
}

void StreamerTapEffect::Describe(Fields<StreamerTapEffect>& fields) {
    fields.Inherit<PoolableObject>().Add("images", &StreamerTapEffect::images);
}

void StreamerTapEffect::Play() {
    const Sequence ripples = Tweens::NewSequence();
    for (const TapImage& image : images) {
        SceneNode& node = image.effectImage->Node();
        node.SetLocalScale({});
        // Brings back the alpha that the fade of an earlier run took to 0.
        image.effectImage->SetColor(image.initialColor);
        ripples.Insert(image.delay, Tweens::Scale(node, 1, image.showDuration));
        // With a delay of 0.1, a ripple is full size at 0.35 s and gone at 0.55 s. The ripple that
        // ends last decides when the object despawns.
        ripples.Insert(image.delay + image.showDuration, Tweens::Fade(*image.effectImage, 0, image.hideDuration));
    }
    ripples.OnComplete({this, [this] { Despawn(); }});
}

const Registration pooledEffects([](TypeRegistry& types) {
    types.Add<StreamerScoreEffect>().Add<StreamerTapEffect>();
});

} // namespace Pellory
