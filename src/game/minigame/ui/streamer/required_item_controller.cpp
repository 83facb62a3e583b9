/*
 * Counts the collected items of one requirement and shows the count as a ring. Setup has to come
 * first, because the counting and the queries read `requiredItem`. CollectBase and CollectBonus
 * raise two separate counters, and SetBonusModeEnabled resets both when bonus mode begins. The
 * class never switches the mode by itself: its caller asks whether a counter has reached its
 * target and then sets the mode.
 */
#include "game/minigame/ui/streamer/required_item_controller.h"

#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "engine/particles/interface_particles.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Pellory {

void RequiredItemController::Describe(Fields<RequiredItemController>& fields) {
    using Self = RequiredItemController;
    // The keys differ from several member names, and the punch scales and some durations are not
    // listed, so these keep their defaults from the header.
    fields.Add("iconImage", &Self::iconImage)
        .Add("progressImage", &Self::progressImage)
        .Add("glow", &Self::glow)
        .Add("frameRing", &Self::frameRingTransform)
        .Add("frameRingDuration", &Self::frameRingDuration)
        .Add("frameRingTargetRotation", &Self::frameRingTargetRotation)
        .Add("energyField", &Self::onBonusEnergyFieldParticleSystem)
        .Add("glowExplosion", &Self::bonusGlowExplosionParticleSystem)
        // The next two fields are colours.
        .Add("ringColor", &Self::blueProgressRing)
        .Add("bonusRingColor", &Self::pinkProgressRing)
        .Add("bonusPunchVibrato", &Self::bonusPunchVibrato)
        .Add("bonusPunchElasticity", &Self::bonusPunchElasticity);
}

// Also serves to reuse the controller for another requirement, so it clears counters, mode and
// looks. `required` must not be null, though its `item` may be, which leaves the icon without a
// sprite.
void RequiredItemController::Setup(const Ref<Streamer::RequiredItem>& required) {
    requiredItem = required;
    collectedBaseItems = collectedBonusItems = 0;
    bonusModeEnabled = false;
    Node().SetActive(true);
    // A fill that is still running for the earlier requirement would otherwise overwrite the 0 set
    // below.
    Tweens::KillAllOf(*progressImage);
    progressImage->SetFillAmount(0);
    progressImage->SetColor(blueProgressRing);
    iconImage->SetSprite(requiredItem->item ? requiredItem->item->sprite : nullptr);
    glow->SetAlpha(0);
    onBonusEnergyFieldParticleSystem->Stop();

    // The swing loops forever, so without this a second Setup would leave two tweens turning the
    // same ring.
    Tweens::KillAllOf(*frameRingTransform);
    frameRingTransform->SetLocalEulerAngles({0, 0, -frameRingTargetRotation});
    Tweens::RotateLocal(*frameRingTransform, Vector3(0, 0, frameRingTargetRotation), frameRingDuration)
        .WithLoops(Tween::forever, LoopType::Yoyo);
}

void RequiredItemController::Punch() {
    Tweens::KillAllOf(Node());
    // A punch that was cut off midway leaves the node at an odd scale. Going back to 1 keeps quick
    // taps from adding up.
    Node().SetLocalScale(Vector3::One());
    Tweens::PunchScale(Node(), collectItemPunchScale, collectItemPunchDuration);
}

void RequiredItemController::SetRingProgress(float amount) {
    // The getter supplies the present fill as the starting point, so the ring moves on from where
    // it stands.
    Tweens::Property(*progressImage, &Image::FillAmount, &Image::SetFillAmount, amount, collectItemDuration);
}

void RequiredItemController::CollectBase() {
    ++collectedBaseItems;
    Punch();
    // With a count of 4, the third item fills the ring to 0.75. The lower limit of 1 prevents a
    // division by zero when the count is 0.
    if (!bonusModeEnabled)
        SetRingProgress(static_cast<float>(collectedBaseItems) / std::max(requiredItem->count, 1));
}

void RequiredItemController::CollectBonus() {
    ++collectedBonusItems;
    Punch();
}

void RequiredItemController::SetBonusFX(bool isOn) {
    progressImage->SetColor(isOn ? pinkProgressRing : blueProgressRing);
    // Switching off leaves out the explosion and the glow, which belong to the start of bonus
    // mode.
    if (!isOn)
        return onBonusEnergyFieldParticleSystem->Stop();
    onBonusEnergyFieldParticleSystem->Play();
    bonusGlowExplosionParticleSystem->Play();
    Tweens::NewSequence()
        .Append(Tweens::Fade(*glow, 1, bonusGlowDuration))
        .Append(
            Tweens::PunchScale(Node(), bonusPunchScale, bonusPunchDuration, bonusPunchVibrato, bonusPunchElasticity))
        .Append(Tweens::Fade(*glow, 0, bonusGlowDuration));
}

void RequiredItemController::SetBonusModeEnabled(bool isEnabled) {
    SetBonusFX(isEnabled);
    // The old value is kept because the counters and the ring may change only on a real switch.
    // Enabling twice replays the effects but doesn't lose taps.
    const bool wasEnabled = bonusModeEnabled;
    bonusModeEnabled = isEnabled;
    if (isEnabled && !wasEnabled) {
        // Counts again from 0: the base items for the next bonus item, and the taps on this bonus item. The ring stays
        // full until bonus mode ends.
        collectedBaseItems = collectedBonusItems = 0;
    } else if (!isEnabled && wasEnabled) {
        // Base items that were tapped in bonus mode have been counted, but the ring only shows them from the next base
        // item on.
        SetRingProgress(0);
    }
}

const Registration requiredItemController([](TypeRegistry& types) { types.Add<RequiredItemController>(); });

} // namespace Pellory
