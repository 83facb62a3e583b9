#pragma once

#include "engine/input/handlers.h"
#include "engine/math/animation_curve.h"
#include "engine/tween/sequence.h"
#include "foundation/pools/poolable_object.h"
#include "game/minigame/model/level.h"

namespace Engine {
class CanvasGroup;
class Graphic;
class Image;
class InterfaceParticles;
class ParticleSystem;
class RectTransform;
} // namespace Engine

namespace Pellory {

/// An object that the player can tap. The tap counts when the finger goes down, not when it is lifted.
class CollectableItem : public PoolableObject, public IPressHandler {
public:
    void OnPointerDown(const PointerEvent&) override { OnButtonClick(); }
    void OnPointerUp(const PointerEvent&) override {}

    Event<CollectableItem&> OnCollected;

protected:
    virtual void OnButtonClick() { OnCollected.InvokeAndLogErrors(*this); }
};

/// An emoji that crosses the play area. The code that spawns it decides what a tap does, and despawns it.
class StreamerCollectableItem : public CollectableItem {
public:
    using OnDone = Callback<void(StreamerCollectableItem&)>;

    using CollectableItem::Setup;
    virtual void Setup(const Ref<Streamer::GameState>& run, const Ref<Streamer::ScheduledItem>& schedule,
                       const Handle<RectTransform>& playArea);
    void SetSize(float side);
    /// Starts the movement after this time.
    void Play(double waitSeconds);

    /// Plays the effects of a tap. An ordinary item also moves to `target` if that is set, fades out, and then calls
    /// `onDone`.
    virtual void Collect(const OnDone& onDone, std::optional<Vector2> target = std::nullopt);
    /// Removes the item from the play area. Calls `onDone` when the item has faded out.
    virtual void Finish(const OnDone& onDone) { Collect(onDone); }
    void Hide(const OnDone& onDone);
    /// Stops the movement, and removes all observers of the item's events.
    void Reset();

    const Ref<Streamer::ScheduledItem>& Schedule() const { return schedule; }
    /// The item's position in the play area.
    Vector2 PositionInPlayArea() const;

    static void Describe(Fields<StreamerCollectableItem>& fields);

    /// Invoked when the item has reached the end of its path.
    Event<StreamerCollectableItem&> OnUnavailable;

protected:
    void OnButtonClick() override;
    void OnUpdate() override;
    virtual void StopAnimation() { Reset(); }

    void SetInteractive(bool interactive);
    /// Plays a short change of size, and also a glow if `glows` is set.
    void PlayFeedback(bool glows);
    void PlayAll(std::initializer_list<Handle<InterfaceParticles>> effects) const;

    Ref<Streamer::GameState> state;
    Ref<Streamer::ScheduledItem> schedule;
    Handle<InterfaceParticles> basicEmojiParticleSystem;
    Handle<InterfaceParticles> specialEmojiParticleSystem;

private:
    void ChooseRandomPath();
    /// Gives the item the place and the transparency that it has after this time on its path.
    void MoveToPositionAt(double seconds);
    void LeaveUntapped();

    Handle<CanvasGroup> canvasContainer;
    Handle<Image> iconImage;
    Handle<Graphic> glow;
    Handle<RectTransform> contentRect;
    AnimationCurve animationVerticalCurve;
    AnimationCurve animationHorizontalCurve;
    AnimationCurve animationAlphaCurve;

    Vector3 collectItemPunchScale{0.05f, 0.05f, 0.05f};
    float collectItemPunchDuration = 0.35f;
    float collectItemDuration = 0.4f;
    int collectItemVibrato = 1;
    float collectItemElasticity = 0.4f;
    float collectToTargetDuration = 1;
    Ease collectToTargetEaseX = Ease::OutCubic;
    Ease collectToTargetEaseY = Ease::InCubic;
    float glowDuration = 0.5f;
    float itemFadeDuration = 0.5f;
    Handle<InterfaceParticles> negativeEmojiParticleSystem;
    Handle<InterfaceParticles> specialAuraParticleSystem;
    /// Particles behind the aura, which show the item's own picture.
    Handle<ParticleSystem> auraTrailParticleSystem;

    bool isMoving = false;
    double elapsedSeconds = 0;
    float duration = 0;
    Vector2 start;
    Vector2 end;
};

/// A bonus item. Each tap cracks it a little more, until it bursts.
class StreamerCollectableBonusItem final : public StreamerCollectableItem {
public:
    using StreamerCollectableItem::Setup;
    void Setup(const Ref<Streamer::GameState>& run, const Ref<Streamer::ScheduledItem>& schedule,
               const Handle<RectTransform>& playArea) override;
    void Collect(const OnDone& onDone, std::optional<Vector2> target = std::nullopt) override;
    void Finish(const OnDone& onDone) override;

    static void Describe(Fields<StreamerCollectableBonusItem>& fields);

protected:
    /// Does nothing, because a bonus item keeps moving after a tap and can be tapped again.
    void StopAnimation() override {}

private:
    void PlayCollectedBonusFX(const OnDone& onDone);

    Handle<Image> crackImage;
    std::vector<Ref<Sprite>> crackSprites;
    Handle<InterfaceParticles> bonusEndExplosionParticleSystem;
    Handle<InterfaceParticles> bonusIdleParticleSystem;
    size_t crackIndex = 0;
};

} // namespace Pellory
