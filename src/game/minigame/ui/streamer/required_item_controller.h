#pragma once

#include "engine/scene/component.h"
#include "game/minigame/model/level.h"

namespace Engine {
class Graphic;
class Image;
class InterfaceParticles;
} // namespace Engine

namespace Pellory {

/// A picture in a ring. The ring fills as the player collects items of one type, and releases a bonus item when it is
/// full. While the bonus item is in the play area, the ring stays full and has another colour.
class RequiredItemController final : public Component {
public:
    void Setup(const Ref<Streamer::RequiredItem>& required);
    /// Hides this item's ring, which marks the items that the player must collect.
    void Disable() { Node().SetActive(false); }

    void CollectBase();
    void CollectBonus();
    void SetBonusModeEnabled(bool isEnabled);

    bool HasCollectedAllRequiredItems() const { return collectedBaseItems >= requiredItem->count; }
    bool HasCollectedAllBonusItems() const { return collectedBonusItems >= requiredItem->bonusCount; }
    bool BonusModeEnabled() const { return bonusModeEnabled; }
    bool IsFor(Streamer::ItemType type) const {
        return Node().IsActiveSelf() && requiredItem && requiredItem->type == type;
    }
    const Ref<Streamer::RequiredItem>& Required() const { return requiredItem; }

    static void Describe(Fields<RequiredItemController>& fields);

private:
    void SetRingProgress(float amount);
    void SetBonusFX(bool isOn);
    void Punch();

    Handle<Image> iconImage;
    Handle<Image> progressImage;
    Handle<Graphic> glow;
    Handle<SceneNode> frameRingTransform;
    Handle<InterfaceParticles> onBonusEnergyFieldParticleSystem;
    Handle<InterfaceParticles> bonusGlowExplosionParticleSystem;
    Color blueProgressRing;
    Color pinkProgressRing;

    Vector3 collectItemPunchScale{0.05f, 0.05f, 0.05f};
    float collectItemPunchDuration = 0.35f;
    float collectItemDuration = 0.4f;
    float frameRingDuration = 1;
    float frameRingTargetRotation = 360;
    float bonusGlowDuration = 0.5f;
    Vector3 bonusPunchScale{0.05f, 0.05f, 0.05f};
    float bonusPunchDuration = 0.4f;
    int bonusPunchVibrato = 10;
    float bonusPunchElasticity = 10;

    Ref<Streamer::RequiredItem> requiredItem;
    bool bonusModeEnabled = false;
    int collectedBaseItems = 0;
    int collectedBonusItems = 0;
};

} // namespace Pellory
