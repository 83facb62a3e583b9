#pragma once

#include "engine/math/color.h"
#include "engine/tween/tween.h"
#include "runtime/dictionary.h"
#include "ui/camera/camera_focus_sources.h"

namespace Engine {
class Canvas;
class CanvasGroup;
class ParticleSystem;
class Renderer;
} // namespace Engine

namespace Nuvo {
class PrefabWidget;
} // namespace Nuvo

namespace Pellory {

struct Reward;

/// Animates the furniture in one slot of a room, and sets its drawing order. The component's node must be at the origin
/// of its parent.
class FurnitureSlotController final : public Component {
public:
    /// Returns the slot's id.
    std::string SlotKey() const;

    /// Makes the furniture jump a little. After the first call, the slot also animates changes of the furniture.
    void Select(bool showHighlight);
    void Show(float duration);
    void Hide(float duration);
    void ShowBadge(float duration) { FadeBadge(1, duration); }
    void HideBadge(float duration) { FadeBadge(0, duration); }

    void Upgrade(float delay);
    /// Moves the furniture up and fades it out. It stays invisible until `RestoreAfterRenovation` is called.
    void CompleteRenovation(float duration, Callback<> onComplete);
    /// Fades in the furniture that `CompleteRenovation` has hidden, after a delay in seconds. Has no effect if new
    /// furniture replaces it during the delay.
    void RestoreAfterRenovation(float duration, float delay);
    void RevealRewards(const std::vector<Ref<Reward>>& rewards);
    void RevealStatusGainedRewards(int statusGained);
    void Buy();

    static void Describe(Fields<FurnitureSlotController>& fields);

    /// The camera's target while the popup with the furniture in this slot is open. The next target is for the other
    /// views about the slot, such as the list from which the player chooses furniture.
    CameraFocusTargetContainer primaryViewCameraFocusTarget;
    CameraFocusTargetContainer secondaryViewCameraFocusTarget;

protected:
    void OnCreate() override;

private:
    using Renderers = std::vector<Handle<Renderer>>;

    void UpdateRenderQueue();
    void OnPrefabAdded(Handle<SceneNode> piece);
    void OnPrefabWillBeRemoved(Handle<SceneNode> piece, Callback<> cancelRemoval);
    void Equip(SceneNode& piece);
    void Unequip(const Handle<SceneNode>& piece);
    void FinishUnequip(const Handle<SceneNode>& piece);

    Tween TweenColor(Renderers renderers, Color start, Color target, float duration);
    void FadePiece(Color start, Color target, float duration);
    void FadeBadge(float alpha, float duration);

    Handle<Canvas> slotCanvas;
    /// The node from which rewards fly to the counters at the top of the screen.
    Handle<SceneNode> slotFocusTransform;
    Handle<Renderer> highlightRenderer;
    Handle<PrefabWidget> prefabWidget;
    Handle<CanvasGroup> slotBadgeCanvas;
    Handle<ParticleSystem> buyParticles;

    int defaultRenderOrder = 0;
    int highlightRenderOrderOffset = -5;
    /// Maps the names of the renderers' nodes to sorting orders. Upper and lower case are treated as equal.
    Dictionary<std::string, int> renderOrders;

    /// New furniture drops into the slot from this position, and old furniture rises to it.
    Vector3 hiddenPosition{0, 0.05f, 0};
    float equipDuration = 0.65f;
    Ease equipEase = Ease::OutBounce;
    float unequipDuration = 0.25f;
    Ease unequipEase = Ease::OutSine;
    float selectDuration = 0.15f;
    float selectJumpHeight = 0.05f;
    int selectJumps = 1;
    float upgradeDuration = 1;
    float upgradeJumpHeight = 0.05f;
    int upgradeJumps = 1;
    Ease upgradeEase = Ease::OutBounce;
    bool ignoreRenovation = false;

    Tween equipTween;
    Tween unequipTween;
    Tween pieceFade;
    /// The new furniture, which is hidden until the old furniture has disappeared.
    Handle<SceneNode> waitingPiece;
    bool hasSubscribedToPrefabEvents = false;
};

} // namespace Pellory
