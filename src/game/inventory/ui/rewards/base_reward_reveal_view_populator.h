#pragma once

#include "engine/math/color.h"
#include "engine/tween/tween.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/inventory/ui/rewards/reward_reveal_factories.h"

namespace Engine {
class Camera;
class CanvasGroup;
class RawImage;
class Renderer;
} // namespace Engine

namespace Nuvo {
class RenderTextureController;
}

namespace Pellory {

class RewardBoxController;

/// A step of a chest's reveal: the chest drops in or jumps, opens, and shows what this step is about. A tap opens it,
/// the next skips to the end, and one more leaves. The arguments are those of `RevealSequenceItem::ViewArgs`.
///
/// The chest stands on a stage among the interface, which a camera of the view's own shows in a picture.
class BaseRewardRevealViewPopulator : public ViewWidgetPopulator {
public:
    static constexpr const char* DEFAULT_CHEST_ADDRESS = "Core/Unboxing/Boxes/Prefab/Furniture/FurniBox_T1";

    static void Describe(Fields<BaseRewardRevealViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    /// An override starts the intro, after this.
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

    /// False for a reward that the tables lack, whose step is passed over.
    virtual bool HasContent() const;
    /// Runs again whenever something has covered the view. What plays meanwhile plays on.
    virtual void PopulateContentDetails();
    virtual std::string GetDefaultChestAddress() const { return DEFAULT_CHEST_ADDRESS; }

    /// The player tapped anywhere.
    virtual void OnContinue();
    /// Hides what the content animation brings.
    virtual void Reset();
    virtual Routine PlayIntroAnimation();
    virtual void PlayOpenChestAnimation();
    virtual Routine StartContentAnimation();
    /// It sets `isAnimationFinished` at its end, and does nothing when that is set already.
    virtual Routine PlayContentAnimation() = 0;
    virtual void SkipToChestOpening();
    /// An override brings the content to its final state, after this.
    virtual void SkipToFinish();
    /// To the next step.
    virtual void Exit();

    /// For good, even if it has yet to load.
    void HideChest();
    void SetShadowColor(Color color) const;

    /// Its name and its number.
    void WriteRarity(int rarity) const;

    static Tween FadeCanvasGroup(const Handle<CanvasGroup>& group, float from, float to, float seconds, float delay = 0,
                                 const Callback<>& onComplete = {});
    /// From fractions of the content area.
    Vector3 GetAbsolutePosition(Vector3 relative) const;
    float GetAbsolutePositionY(float relative) const;
    /// In the picture of the view's camera, with all beneath it.
    static void ShowOnStage(SceneNode& node);

    /// What belongs to the content's animation; see `EndTweens`.
    void Play(const Tween& tween) { finishTweens.push_back(tween); }
    void EndTweens(Completing completing);

    /// Null when this step has several.
    Ref<Reward> reward;
    Handle<Camera> rewardsRenderCamera;
    Handle<CanvasGroup> chestMeterCanvasGroup;
    /// Whether the chest still waits for the player.
    bool requiresTapToOpen = true;
    bool isFirstToReveal = false;
    bool isReadyToOpen = false;
    bool isOpened = false;
    bool isAnimationFinished = false;

private:
    void FitPicture() const;
    void LoadChest(const std::string& address);
    void OnChestLoaded(const std::string& address, const Handle<RewardBoxController>& chest);
    void OnChestMissing(const std::string& address);
    /// How many steps are left, and that a tap leads on.
    void ShowChestMeter();

    Ref<Camera> cameraTemplate;
    /// What the camera, the chest and any character stand under.
    Handle<SceneNode> stage;
    Handle<RawImage> cameraRenderTarget;
    Handle<RenderTextureController> cameraRenderTextureController;
    Handle<RectTransform> contentRectTransform;
    /// How far the camera's view widens on a screen that is taller than the picture was made for.
    float cameraAspectProgressionMultiplier = 0.55f;

    Handle<Renderer> shadowRenderer;
    Handle<SceneNode> chestTransform;
    Vector3 chestIntroStartPosition;
    Vector3 chestIntroDestinationPosition;
    float chestIntroMoveDuration = 0.5f;
    float chestMeterFadeInDuration = 0.5f;
    Handle<SceneNode> openChestParticleAnimation;
    float contentIntroOpenDelay = 0.5f;
    float contentIntroJumpDelay = 0.3f;

    /// By rarity; the last stands for all above.
    std::vector<LocalizedString> rarityNames;

    RevealContinuation onNext;
    int itemRevealCount = 0;
    std::optional<std::string> chestAddress;
    bool isChestRequested = false;
    bool isChestHidden = false;
    Handle<RewardBoxController> rewardBox;
    Tween preOpeningTweener;
    Ref<RunningRoutine> contentRoutine;
    std::vector<Tween> finishTweens;
};

} // namespace Pellory
