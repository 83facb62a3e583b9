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

/// The place of one piece of furniture. Widget data decides what stands there; this orders it for drawing and
/// animates it. Its node rests at its parent's origin.
class FurnitureSlotController final : public Component {
public:
    /// The slot's id.
    std::string SlotKey() const;

    /// Hops. From the first time on, a change of piece is animated.
    void Select(bool showHighlight);
    void Show(float duration);
    void Hide(float duration);
    void ShowBadge(float duration) { FadeBadge(1, duration); }
    void HideBadge(float duration) { FadeBadge(0, duration); }

    void Upgrade(float delay);
    /// Lifts the piece away, and leaves it invisible.
    void CompleteRenovation(float duration, Callback<> onComplete);
    /// Brings that piece back, unless another has taken its place by then.
    void RestoreAfterRenovation(float duration, float delay);
    void RevealRewards(const std::vector<Ref<Reward>>& rewards);
    void RevealStatusGainedRewards(int statusGained);
    void Buy();

    static void Describe(Fields<FurnitureSlotController>& fields);

    /// For the slot's preview of its piece, and for its list of pieces.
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
    /// Where rewards burst from.
    Handle<SceneNode> slotFocusTransform;
    Handle<Renderer> highlightRenderer;
    Handle<PrefabWidget> prefabWidget;
    Handle<CanvasGroup> slotBadgeCanvas;
    Handle<ParticleSystem> buyParticles;

    int defaultRenderOrder = 0;
    int highlightRenderOrderOffset = -5;
    /// By the names of the renderers' nodes, whatever their case.
    Dictionary<std::string, int> renderOrders;

    /// Where a new piece drops in from, and an old one rises to.
    Vector3 equipTargetPosition{0, 0.05f, 0};
    float equipDuration = 0.65f;
    Ease equipEase = Ease::OutBounce;
    float unequipDuration = 0.25f;
    Ease unequipEase = Ease::OutSine;
    float selectDuration = 0.15f;
    float selectPower = 0.05f;
    int selectJumps = 1;
    float upgradeDuration = 1;
    float upgradePower = 0.05f;
    int upgradeJumps = 1;
    Ease upgradeEase = Ease::OutBounce;
    bool ignoreRenovation = false;

    Tween equipTween;
    Tween unequipTween;
    Tween pieceFade;
    /// Hidden until the old one has gone.
    Handle<SceneNode> waitingPiece;
    bool hasSubscribedToPrefabEvents = false;
};

} // namespace Pellory
