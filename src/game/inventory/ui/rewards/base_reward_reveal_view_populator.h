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

/// Base of the views that reveal rewards from a chest. Each view is one step of the reveal. A tap opens the chest,
/// skips to the end of the animation, or leads to the next step. The arguments are those of
/// `RevealSequenceItem::ViewArgs`.
///
/// The chest is a 3D object on a stage within the view. A camera of the view renders the stage into a picture.
class BaseRewardRevealViewPopulator : public ViewWidgetPopulator {
public:
    static constexpr const char* DEFAULT_CHEST_ADDRESS = "Core/Unboxing/Boxes/Prefab/Furniture/FurniBox_T1";

    static void Describe(Fields<BaseRewardRevealViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    /// Overrides must call this function, and start the intro animation afterwards.
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

    /// Whether this step has something to reveal. Returns false if the tables lack the reward. The step is then
    /// skipped.
    virtual bool HasContent() const;
    /// Fills the widget data. This function runs again after another view has covered this one, and must not start
    /// animations again then.
    virtual void PopulateContentDetails();
    virtual std::string GetDefaultChestAddress() const { return DEFAULT_CHEST_ADDRESS; }

    /// Handles a tap anywhere on the screen.
    virtual void OnContinue();
    /// Hides everything that the animation of the content will show.
    virtual void Reset();
    virtual Routine PlayIntroAnimation();
    virtual void PlayOpenChestAnimation();
    virtual Routine StartContentAnimation();
    /// Shows the content of this step. Must set `isAnimationFinished` at the end, and do nothing if it is already set.
    virtual Routine PlayContentAnimation() = 0;
    virtual void SkipToChestOpening();
    /// Ends the animation of the content. Overrides must call this function, and then show the content in its final
    /// state.
    virtual void SkipToFinish();
    /// Ends this step of the reveal, and begins the next one.
    virtual void Exit();

    /// Hides the chest for the rest of this step, even if the chest is still loading.
    void HideChest();
    void ShowChestShadow(bool isShown) const;

    /// Writes the number and the name of the rarity into the widget data.
    void PopulateRarity(int rarity) const;

    static Tween FadeCanvasGroup(const Handle<CanvasGroup>& group, float from, float to, float seconds, float delay = 0,
                                 const Callback<>& onComplete = {});
    /// Converts x and y from fractions of the content area's size to units. For example, an x of 0.5 becomes half of
    /// the area's width. The result is still relative to the parent node.
    Vector3 GetAbsolutePosition(Vector3 relative) const;
    float GetAbsolutePositionY(float relative) const;
    /// Shows the node and everything below it in the picture of the view's camera.
    static void ShowOnStage(SceneNode& node);

    /// Makes the tween a part of the content's animation, so that `EndTweens` ends it.
    void Play(const Tween& tween) { finishTweens.push_back(tween); }
    void EndTweens(Completing completing);

    /// The reward that this step reveals. Null if the step reveals several rewards.
    Ref<Reward> reward;
    Handle<Camera> rewardsRenderCamera;
    /// Shows how many steps are left in the reveal, including this one but not the summary.
    Handle<CanvasGroup> chestMeterCanvasGroup;
    /// Whether the chest stays closed until the player taps.
    bool requiresTapToOpen = true;
    bool isFirstToReveal = false;
    /// Whether the chest has moved into its place, or needn't do so.
    bool isReadyToOpen = false;
    bool isOpened = false;
    bool isAnimationFinished = false;

private:
    void ScalePictureToContentArea() const;
    void LoadChest(const std::string& address);
    void OnChestLoaded(const std::string& address, const Handle<RewardBoxController>& chest);
    void OnChestMissing(const std::string& address);
    /// Shows how many steps are left in the reveal, and a hint that the player can tap.
    void ShowRemainingRevealCount();

    Ref<Camera> cameraTemplate;
    /// The parent node of the camera, the chest and the characters.
    Handle<SceneNode> stage;
    Handle<RawImage> cameraRenderTarget;
    Handle<RenderTextureController> cameraRenderTextureController;
    Handle<RectTransform> contentRectTransform;
    /// How strongly the camera's field of view grows if the view's content area is taller than the texture into which
    /// the camera renders. At 1, it grows in proportion to the height, and at 0, not at all.
    float fieldOfViewGrowthByHeight = 0.55f;

    Handle<Renderer> shadowRenderer;
    Handle<SceneNode> chestTransform;
    Vector3 chestIntroStartPosition;
    Vector3 chestIntroDestinationPosition;
    float chestIntroMoveDuration = 0.5f;
    float chestMeterFadeInDuration = 0.5f;
    Handle<SceneNode> openChestParticleAnimation;
    float contentIntroOpenDelay = 0.5f;
    float contentIntroJumpDelay = 0.3f;

    /// The names of the rarities. The index is the rarity, and the last name is also used for all higher ones.
    std::vector<LocalizedString> rarityNames;

    RevealContinuation onNext;
    int remainingRevealCount = 0;
    std::optional<std::string> chestAddress;
    bool isChestRequested = false;
    bool isChestHidden = false;
    Handle<RewardBoxController> rewardBox;
    Tween preOpeningTweener;
    Ref<RunningRoutine> contentRoutine;
    std::vector<Tween> finishTweens;
};

} // namespace Pellory
