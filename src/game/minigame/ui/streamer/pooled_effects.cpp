#include "game/minigame/ui/streamer/pooled_effects.h"

#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/random.h"

namespace Pellory {

using Score = StreamerScoreEffect;
using Tap = StreamerTapEffect;

void Score::Describe(Fields<Score>& fields) {
    fields.Inherit<PoolableObject>()
        .Add("text", &Score::scoreText)
        .Add("firstOffset", &Score::firstVerticalOffset)
        .Add("secondOffset", &Score::secondVerticalOffset)
        .Add("thirdOffset", &Score::thirdVerticalOffset)
        .Add("verticalCurve", &Score::animationVerticalCurve);
}

void Score::Play(int points, Color color) {
    scoreText->SetText(Format("{0}{1}", points > 0 ? "+" : "", points));
    scoreText->SetColor(color.WithAlpha(0));
    Node().SetLocalScale(Vector3::One());

    const auto drawAside = [this] { return sideways * Random::Shared().Range(-1, 1); };
    const std::vector<Vector3> path{Node().TransformPoint({drawAside(), firstVerticalOffset, 0}),
                                    Node().TransformPoint({drawAside(), secondVerticalOffset, 0}),
                                    Node().TransformPoint({0, thirdVerticalOffset, 0})};
    Tweens::NewSequence()
        .Append(Tweens::Fade(*scoreText, 1, showDuration))
        .Join(Tweens::MoveAlong(Node(), path, movementDuration).WithEase(animationVerticalCurve))
        .Append(Tweens::Fade(*scoreText, 0, hideDuration).WithDelay(hideDelay))
        .Insert(0, Tweens::Scale(Node(), scaleTarget, scaleDuration).WithEase(Ease::InQuad))
        .OnComplete({this, [this] { Despawn(); }});
}

void Tap::TapImage::Describe(Fields<TapImage>& fields) {
    fields.Add("image", &TapImage::effectImage)
        .Add("delay", &TapImage::delay)
        .Add("showDuration", &TapImage::showDuration)
        .Add("hideDuration", &TapImage::hideDuration)
        .Add("color", &TapImage::initialColor);
}

void Tap::Describe(Fields<Tap>& fields) {
    fields.Inherit<PoolableObject>().Add("images", &Tap::images);
}

void Tap::Play() {
    const Sequence ripples = Tweens::NewSequence();
    for (const TapImage& image : images) {
        SceneNode& node = image.effectImage->Node();
        node.SetLocalScale({});
        image.effectImage->SetColor(image.initialColor);
        ripples.Insert(image.delay, Tweens::Scale(node, 1, image.showDuration));
        ripples.Insert(image.delay + image.showDuration, Tweens::Fade(*image.effectImage, 0, image.hideDuration));
    }
    ripples.OnComplete({this, [this] { Despawn(); }});
}

const Registration pooledEffects([](TypeRegistry& types) {
    types.Add<StreamerScoreEffect>().Add<StreamerTapEffect>();
});

} // namespace Pellory
