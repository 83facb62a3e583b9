/*
 * Moves tappable items across the play area, and plays their effects when they are collected. An
 * item goes through `Setup`, then `Play`, then `OnUpdate` in each frame, until it is tapped or its
 * path ends. `OnButtonClick` and `LeaveUntapped` report this through events, while `Collect` and
 * `Finish` show the item's end and run `onDone` once it has faded out. `Reset` stops the movement
 * and clears the events, so observers must be added again for the next use. The bonus item shares
 * the movement, but stays in play until its last crack.
 */
#include "game/minigame/ui/streamer/collectable_item.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "engine/particles/interface_particles.h"
#include "engine/particles/particle_system.h"
#include "engine/tween/tweens.h"
#include "game/core/audio/audio_controller.h"
#include "runtime/fields.h"
#include "runtime/random.h"

namespace Pellory {

using namespace Streamer;
using BonusItem = StreamerCollectableBonusItem;

// The durations, eases and punch values aren't added here, so they keep the defaults from the
// header. `contentRect` is missing too, because `Setup` provides it.
void StreamerCollectableItem::Describe(Fields<StreamerCollectableItem>& fields) {
    using Self = StreamerCollectableItem;
    fields.Inherit<PoolableObject>()
        .Add("canvasContainer", &Self::canvasContainer)
        .Add("iconImage", &Self::iconImage)
        .Add("glow", &Self::glow)
        .Add("verticalCurve", &Self::animationVerticalCurve)
        .Add("horizontalCurve", &Self::animationHorizontalCurve)
        .Add("alphaCurve", &Self::animationAlphaCurve)
        .Add("basicParticles", &Self::basicEmojiParticleSystem)
        .Add("negativeParticles", &Self::negativeEmojiParticleSystem)
        .Add("specialParticles", &Self::specialEmojiParticleSystem)
        .Add("specialAura", &Self::specialAuraParticleSystem)
        .Add("auraTrail", &Self::auraTrailParticleSystem);
}

// Must run before `Play`, which needs the schedule and the play area. It clears what an earlier
// use can leave behind, such as a running glow or active particles. The transparency isn't
// restored here, but by the first `MoveToPositionAt` in `Play`.
void StreamerCollectableItem::Setup(const Ref<Streamer::GameState>& run, const Ref<ScheduledItem>& scheduledItem,
                                    const Handle<RectTransform>& playArea) {
    state = run;
    schedule = scheduledItem;
    contentRect = playArea;
    iconImage->SetSprite(schedule->item ? schedule->item->sprite : nullptr);
    Tweens::KillAllOf(*glow);
    glow->SetAlpha(0);
    for (const auto& effect : {basicEmojiParticleSystem, negativeEmojiParticleSystem, specialEmojiParticleSystem})
        effect->Node().SetActive(false);
    // Copies the icon's sprite, so the icon must be set first.
    auraTrailParticleSystem->sprite = iconImage->GetSprite();
    specialAuraParticleSystem->Node().SetActive(ItemTypeExtension::GetCategoryType(schedule->type) ==
                                                ItemCategoryType::SPECIAL);
    SetInteractive(true);
}

void StreamerCollectableItem::SetSize(float side) {
    GetComponent<RectTransform>()->SetSizeDelta({side, side});
}

void StreamerCollectableItem::SetInteractive(bool interactive) {
    canvasContainer->SetInteractable(interactive);
    canvasContainer->SetBlocksRaycasts(interactive);
}

void StreamerCollectableItem::Play(double waitSeconds) {
    ChooseRandomPath();
    // As long as this is negative, the item stands still.
    elapsedSeconds = -waitSeconds;
    duration = schedule->GetRandomDuration();
    isMoving = true;
    Node().SetLocalScale(Vector3::One());
    // Places the item at once, so that it doesn't wait at its previous position. With a wait of 2
    // seconds, the time starts at -2 and the path begins when it reaches 0.
    MoveToPositionAt(elapsedSeconds);
}

void StreamerCollectableItem::ChooseRandomPath() {
    const Rect& area = contentRect->LocalRect();
    // The random values are fractions of the play area. If the area starts at x = -500 and is 1000
    // wide, 0.8 gives a start at 300.
    start = {area.x + area.width * schedule->GetRandomStartHorizontalPosition(),
             area.y + area.height * schedule->GetRandomStartVerticalPosition()};
    // The vertical target is either a distance from the start or a position in the play area.
    const float verticalBase = schedule->verticalTargetType == ScheduledItem::TargetType::DISTANCE ? start.y : area.y;
    const float horizontalOffset = area.width * schedule->GetRandomHorizontalOffset();
    const bool wouldLeaveArea = start.x + horizontalOffset > area.x + area.width;
    // Turns the offset around if it would cross the right edge. In an area from -500 to 500, a
    // start at 300 with an offset of 300 would end at 600, so the end becomes 0.
    end = {wouldLeaveArea ? start.x - horizontalOffset : start.x + horizontalOffset,
           verticalBase + area.height * schedule->GetRandomTargetVertical()};
    // An even number swaps the horizontal ends, so the item covers the same span in the other
    // direction. The vertical path stays as it is.
    const bool isMirrored = Random::Shared().Range(0, 100) % 2 == 0;
    if (isMirrored)
        std::swap(start.x, end.x);
}

void StreamerCollectableItem::OnUpdate() {
    // No time is added during a pause, so the item later continues from where it stopped.
    if (!isMoving || state->IsPaused())
        return;
    elapsedSeconds += Time::DeltaTime();
    MoveToPositionAt(elapsedSeconds);
    const bool hasReachedEnd = elapsedSeconds >= duration;
    if (hasReachedEnd)
        LeaveUntapped();
}

void StreamerCollectableItem::MoveToPositionAt(double seconds) {
    // The item goes through its vertical path once, and can meanwhile repeat the horizontal one. Without a
    // `loopDuration`, it doesn't move sideways. For a negative progress, the curves return their first values.
    const float loopDuration = schedule->horizontalLoopDuration;
    // With a loop of 2 seconds, 5 seconds give 2.5 loops and thus a progress of 0.5. The progress
    // falls back to 0 after each loop, so the item jumps sideways unless the horizontal curve ends
    // at the value it starts with.
    const auto loopProgress = loopDuration > 0 ? static_cast<float>(std::fmod(seconds / loopDuration, 1)) : 0;
    // A duration of 0 counts as a finished path, which also avoids a division by zero.
    const auto progress = duration > 0 ? static_cast<float>(seconds / duration) : 1;
    const Vector2 position{start.x + (end.x - start.x) * animationHorizontalCurve.Evaluate(loopProgress),
                           start.y + (end.y - start.y) * animationVerticalCurve.Evaluate(progress)};
    Node().SetLocalPosition(Vector3::FromXY(position, Node().LocalPosition().z));
    canvasContainer->SetAlpha(animationAlphaCurve.Evaluate(progress));
}

// Goes through world space into the local space of the play area, the same space in which
// `Collect` expects its `target`.
Vector2 StreamerCollectableItem::PositionInPlayArea() const {
    return contentRect->Node().InverseTransformPoint(Node().Position()).XY();
}

void StreamerCollectableItem::OnButtonClick() {
    if (state->IsPaused())
        return;
    // The event must come before `StopAnimation`, which by default calls `Reset` and so removes
    // the observers.
    CollectableItem::OnButtonClick();
    StopAnimation();
}

void StreamerCollectableItem::LeaveUntapped() {
    SetInteractive(false);
    isMoving = false;
    // Observers are told before `Reset` removes them.
    OnUnavailable.InvokeAndLogErrors(*this);
    Reset();
}

void StreamerCollectableItem::Reset() {
    isMoving = false;
    specialAuraParticleSystem->Node().SetActive(false);
    OnCollected.Clear();
    OnUnavailable.Clear();
}

void StreamerCollectableItem::PlayAll(std::initializer_list<Handle<InterfaceParticles>> effects) const {
    for (const Handle<InterfaceParticles>& effect : effects) {
        // `Setup` deactivates the nodes of the tap effects, so they have to be activated before
        // they can play.
        effect->Node().SetActive(true);
        effect->Play();
    }
}

void StreamerCollectableItem::PlayFeedback(bool glows) {
    Tweens::KillAllOf(*glow);
    glow->SetAlpha(0);
    if (glows)
        Tweens::NewSequence()
            .Append(Tweens::Fade(*glow, 1, glowDuration))
            .Append(Tweens::Fade(*glow, 0, itemFadeDuration));
    // A new tap can interrupt the previous punch. Restoring the scale first keeps the leftovers of
    // interrupted punches from adding up. `Collect` calls this before it starts to move the node,
    // so that the new movement isn't stopped here.
    Tweens::KillAllOf(Node());
    Node().SetLocalScale(Vector3::One());
    Tweens::PunchScale(Node(), collectItemPunchScale, collectItemPunchDuration, collectItemVibrato,
                       collectItemElasticity);
}

void StreamerCollectableItem::Collect(const OnDone& onDone, std::optional<Vector2> target) {
    // Stops the movement along the path, since the item now flies to `target` or fades out in place.
    Reset();
    SetInteractive(false);
    const ItemCategoryType category = ItemTypeExtension::GetCategoryType(schedule->type);
    PlayFeedback(/*glows=*/category == ItemCategoryType::SPECIAL);
    switch (category) {
    case ItemCategoryType::POSITIVE:
        AudioController::Play("stinger.minigame.item_collected");
        PlayAll({basicEmojiParticleSystem});
        break;
    case ItemCategoryType::NEGATIVE:
        AudioController::Play("stinger.minigame.negative_item_collected");
        PlayAll({negativeEmojiParticleSystem});
        break;
    case ItemCategoryType::SPECIAL:
        AudioController::Play("stinger.minigame.special_item_collected");
        PlayAll({specialEmojiParticleSystem});
        break;
    }
    if (!target)
        return Hide(onDone);
    // `target` is in the space of the play area, but the tweens move the node in the space of its
    // parent.
    const Vector3 localTarget =
        Node().Parent()->InverseTransformPoint(contentRect->Node().TransformPoint(Vector3::FromXY(*target, 0)));
    // The different eases bend the flight into a curve. Both tweens take equally long, so only the
    // vertical one starts the fade. With the default durations, `onDone` runs after 1 + 0.4
    // seconds, or after 0.4 seconds without a target.
    Tweens::MoveLocalX(Node(), localTarget.x, collectToTargetDuration).WithEase(collectToTargetEaseX);
    Tweens::MoveLocalY(Node(), localTarget.y, collectToTargetDuration)
        .WithEase(collectToTargetEaseY)
        .OnComplete({this, [this, onDone] { Hide(onDone); }});
}

void StreamerCollectableItem::Hide(const OnDone& onDone) {
    // Ends an earlier fade, so that two fades don't work on the same transparency.
    Tweens::KillAllOf(*canvasContainer);
    Tweens::Fade(*canvasContainer, 0, collectItemDuration).OnComplete({this, [this, onDone] { onDone(*this); }});
}

void BonusItem::Describe(Fields<BonusItem>& fields) {
    fields.Inherit<StreamerCollectableItem>()
        .Add("crackImage", &BonusItem::crackImage)
        .Add("crackSprites", &BonusItem::crackSprites)
        .Add("endExplosion", &BonusItem::bonusEndExplosionParticleSystem)
        .Add("idleParticles", &BonusItem::bonusIdleParticleSystem);
}

void BonusItem::Setup(const Ref<Streamer::GameState>& run, const Ref<ScheduledItem>& scheduledItem,
                      const Handle<RectTransform>& playArea) {
    StreamerCollectableItem::Setup(run, scheduledItem, playArea);
    crackImage->SetAlpha(0);
    crackIndex = 0;
    bonusEndExplosionParticleSystem->Node().SetActive(false);
    bonusIdleParticleSystem->Node().SetActive(true);
}

/// Can run several times for the same item. Only the last crack lets it burst, and then `onDone` runs.
void BonusItem::Collect(const OnDone& onDone, std::optional<Vector2>) {
    PlayFeedback(/*glows=*/true);
    PlayAll({basicEmojiParticleSystem, specialEmojiParticleSystem});
    // With three sprites, the first two taps raise `crackIndex` to 1 and 2, and the third raises
    // it to 3 and lets the item burst. Without sprites, the first tap does so.
    if (crackIndex < crackSprites.size()) {
        AudioController::Play("stinger.minigame.bonus_item_tap");
        crackImage->SetAlpha(1);
        crackImage->SetSprite(crackSprites[crackIndex++]);
    }
    if (crackIndex == crackSprites.size())
        PlayCollectedBonusFX(onDone);
}

void BonusItem::PlayCollectedBonusFX(const OnDone& onDone) {
    AudioController::Play("stinger.minigame.bonus_item_collected");
    PlayAll({bonusEndExplosionParticleSystem});
    bonusIdleParticleSystem->Node().SetActive(false);
    Finish(onDone);
}

// Replaces the inherited version, which calls `Collect` and would here only add a crack. This one
// fades the item out at once, however many cracks it has.
void BonusItem::Finish(const OnDone& onDone) {
    Reset();
    SetInteractive(false);
    Hide(onDone);
}

const Registration collectableItem([](TypeRegistry& types) {
    types.Add<StreamerCollectableItem>().Add<StreamerCollectableBonusItem>();
});

} // namespace Pellory
