#include "game/inventory/ui/rewards/base_reward_reveal_view_populator.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/raw_image.h"
#include "engine/data/instantiate.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/tween/tweens.h"
#include "foundation/logging/logging.h"
#include "foundation/ui/transform_extension.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/inventory/scene/reward_box_controller.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"
#include "ui/graphics/render_texture_controller.h"

namespace Pellory {
namespace {

/// The distance between the 3D scenes of two successive views.
constexpr float stageDistance = 4000;

} // namespace

void BaseRewardRevealViewPopulator::RuntimeInitialize() {
    AddCallback("on_continue", &BaseRewardRevealViewPopulator::OnContinue);
}

void BaseRewardRevealViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, std::ignore, remainingRevealCount, chestAddress, onNext, Optional(isFirstToReveal));
    reward = args.Get(0).AsOrDefault<Ref<Reward>>();
    // Only the first view moves a closed chest into its place. In the following views, the chest is already there, and
    // the next reward comes out without a tap.
    if (!isFirstToReveal)
        requiresTapToOpen = false;
    isReadyToOpen = !isFirstToReveal;

    // The 3D scenes of successive views stand side by side, because both are visible while one view replaces the other.
    stage->SetLocalPosition(Vector3::Right() * (stageDistance * static_cast<float>(remainingRevealCount)));
    rewardsRenderCamera = Instantiate(*cameraTemplate, stage);
    cameraRenderTextureController->Setup(rewardsRenderCamera);
    ScalePictureToContentArea();
    ShowChestShadow(false);
    chestMeterCanvasGroup->SetAlpha(0);
}

// On a tall screen, the picture gets both a larger size and a larger scale, so it reaches beyond the content area. A
// wider field of view makes up for a part of this.
void BaseRewardRevealViewPopulator::ScalePictureToContentArea() const {
    const float height = contentRectTransform->Height();
    const Vector2 textureSize = cameraRenderTarget->GetTexture()->Size().ToFloat();
    const float scale = height / textureSize.y;
    RectTransform& picture = cameraRenderTarget->GetRectTransform();
    picture.Node().SetLocalScale(Vector3::One() * scale);
    picture.SetSizeDelta({textureSize.x / textureSize.y * height, height});
    const float fieldOfViewFactor = 1 + (scale - 1) * fieldOfViewGrowthByHeight;
    rewardsRenderCamera->SetFieldOfView(rewardsRenderCamera->FieldOfView() * fieldOfViewFactor);
}

bool BaseRewardRevealViewPopulator::HasContent() const {
    return !reward || ICloneableRewardInfoExtensions::GetDetail(*reward);
}

void BaseRewardRevealViewPopulator::StartRuntimePopulating() {
    if (!HasContent()) {
        Logging::LogError("There is nothing to reveal for this reward: ({0}, {1})", reward->rewardType,
                          reward->rewardId);
        // Skips the animation with which a subclass may end its step, because nothing is visible yet.
        return BaseRewardRevealViewPopulator::Exit();
    }
    PopulateContentDetails();
    SetDirty();
}

void BaseRewardRevealViewPopulator::PopulateContentDetails() {
    widgetData["reward_reveal_number"] = remainingRevealCount;
    const bool isFirstCall = !std::exchange(isChestRequested, true);
    if (isFirstCall)
        LoadChest(chestAddress.value_or(""));
}

// The following functions load, show and hide the chest.

void BaseRewardRevealViewPopulator::LoadChest(const std::string& address) {
    if (address.empty())
        return OnChestMissing(address);
    AssetManager::Instantiate<RewardBoxController>(
        address, /*releaseOnDestroy=*/true,
        {this, [this, address](Handle<RewardBoxController> chest) { OnChestLoaded(address, chest); }}, chestTransform);
}

void BaseRewardRevealViewPopulator::OnChestLoaded(const std::string& address,
                                                  const Handle<RewardBoxController>& chest) {
    if (IsDestroyed())
        return;
    if (!chest) {
        Logging::LogError("Reward Box is null! There was a problem loading reward box from: {0}", address);
        return OnChestMissing(address);
    }
    rewardBox = chest;
    // Only the first view of a reveal begins with a closed chest. The player may have opened it before it was loaded.
    rewardBox->Reset(/*isClosed=*/isFirstToReveal && !isOpened);
    ShowOnStage(rewardBox->Node());
}

void BaseRewardRevealViewPopulator::OnChestMissing(const std::string& address) {
    const std::string defaultAddress = GetDefaultChestAddress();
    if (address != defaultAddress)
        return LoadChest(defaultAddress);
    // Not even the default chest can be loaded. Goes on without a chest after a short delay, as if the player had
    // tapped.
    isReadyToOpen = true;
    const auto goOnWithoutChest = [this] {
        const bool hasPlayerTapped = isOpened || isAnimationFinished;
        if (!hasPlayerTapped)
            OnContinue();
    };
    Tweens::After(contentIntroJumpDelay, {this, goOnWithoutChest}, TimeBase::Real);
}

void BaseRewardRevealViewPopulator::HideChest() {
    isChestHidden = true;
    if (rewardBox)
        rewardBox->Hide();
    ShowChestShadow(false);
    chestMeterCanvasGroup->SetAlpha(0);
}

void BaseRewardRevealViewPopulator::ShowChestShadow(bool isShown) const {
    if (shadowRenderer)
        shadowRenderer->OwnMaterial()->SetColor(Material::colorProperty, isShown ? Color::White() : Color{0, 0, 0, 0});
}

// The following functions are the steps of the animation.

void BaseRewardRevealViewPopulator::Reset() {
    chestMeterCanvasGroup->SetAlpha(isAnimationFinished && !isChestHidden ? 1 : 0);
    if (openChestParticleAnimation)
        openChestParticleAnimation->SetActive(false);
}

Routine BaseRewardRevealViewPopulator::PlayIntroAnimation() {
    Reset();
    co_await Until([this] { return static_cast<bool>(rewardBox); });
    // If this step reveals a hero, it may have reached the hero before the chest was loaded.
    if (isChestHidden) {
        rewardBox->Hide();
        co_return;
    }
    rewardBox->Show();
    ShowChestShadow(true);
    // The chest appears in its place at once if this isn't the first view, or if the player has already tapped.
    if (isReadyToOpen) {
        chestTransform->SetLocalPosition(chestIntroDestinationPosition);
        PlayOpenChestAnimation();
        co_return;
    }
    chestTransform->SetLocalPosition(chestIntroStartPosition);
    preOpeningTweener = Tweens::MoveLocal(*chestTransform, chestIntroDestinationPosition, chestIntroMoveDuration)
                            .WithEase(Ease::OutBounce)
                            .OnComplete({this, &BaseRewardRevealViewPopulator::PlayOpenChestAnimation});
}

// Begins to reveal the content, or lets the closed chest wait for a tap. `OnContinue` then clears `requiresTapToOpen`,
// and calls this function again.
void BaseRewardRevealViewPopulator::PlayOpenChestAnimation() {
    if (isOpened)
        return;
    if (rewardBox)
        rewardBox->Idle();
    preOpeningTweener = {}; // It has ended, or never began.
    isReadyToOpen = true;
    if (requiresTapToOpen)
        return ShowRemainingRevealCount();
    isOpened = true;
    // This routine also animates the chest, if it has been loaded.
    contentRoutine = StartRoutine(StartContentAnimation());
}

Routine BaseRewardRevealViewPopulator::StartContentAnimation() {
    // The first view of the reveal opens the chest, so it only hops in the later ones.
    if (rewardBox)
        isFirstToReveal ? rewardBox->Open() : rewardBox->Jump();
    co_await Seconds(isFirstToReveal ? contentIntroOpenDelay : contentIntroJumpDelay);
    if (openChestParticleAnimation)
        openChestParticleAnimation->SetActive(true);
    // The player may have skipped the animation before it began. The count is already visible then.
    if (!isAnimationFinished)
        ShowRemainingRevealCount();
    co_await PlayContentAnimation();
}

void BaseRewardRevealViewPopulator::ShowRemainingRevealCount() {
    Play(FadeCanvasGroup(chestMeterCanvasGroup, chestMeterCanvasGroup->Alpha(), 1, chestMeterFadeInDuration));
}

void BaseRewardRevealViewPopulator::SkipToChestOpening() {
    isReadyToOpen = true;
    preOpeningTweener.Kill(Completing::Yes);
    PlayOpenChestAnimation();
}

void BaseRewardRevealViewPopulator::OnContinue() {
    const bool opensChest = std::exchange(requiresTapToOpen, false);
    if (opensChest)
        isReadyToOpen ? PlayOpenChestAnimation() : SkipToChestOpening();
    else if (isAnimationFinished)
        Exit();
    else
        SkipToFinish();
}

void BaseRewardRevealViewPopulator::SkipToFinish() {
    isAnimationFinished = true;
    StopRoutine(contentRoutine);
    EndTweens(Completing::No);
    if (!isChestHidden)
        chestMeterCanvasGroup->SetAlpha(1);
}

void BaseRewardRevealViewPopulator::Exit() {
    onNext.InvokeIfSet(GetViewController());
}

// The following functions are helpers for the subclasses.

void BaseRewardRevealViewPopulator::PopulateRarity(int rarity) const {
    widgetData["rarity_number"] = rarity;
    if (rarityNames.empty()) {
        widgetData["rarity_text"] = "";
        return;
    }
    const size_t nameIndex = std::clamp<size_t>(std::max(rarity, 0), 0, rarityNames.size() - 1);
    widgetData["rarity_text"] = rarityNames[nameIndex].ToString();
}

void BaseRewardRevealViewPopulator::EndTweens(Completing completing) {
    for (const Tween& tween : std::exchange(finishTweens, {}))
        tween.Kill(completing);
}

Tween BaseRewardRevealViewPopulator::FadeCanvasGroup(const Handle<CanvasGroup>& group, float from, float to,
                                                     float seconds, float delay, const Callback<>& onComplete) {
    group->SetAlpha(from);
    return Tweens::Fade(*group, to, seconds).WithDelay(delay).OnComplete(onComplete);
}

// Converts fractions of the content area's size to units, for local positions.
Vector3 BaseRewardRevealViewPopulator::GetAbsolutePosition(Vector3 relative) const {
    return {relative.x * contentRectTransform->Width(), GetAbsolutePositionY(relative.y), relative.z};
}

float BaseRewardRevealViewPopulator::GetAbsolutePositionY(float relative) const {
    return relative * contentRectTransform->Height();
}

void BaseRewardRevealViewPopulator::ShowOnStage(SceneNode& node) {
    TransformExtension::RecursiveSetLayer(node, "Rewards");
}

void BaseRewardRevealViewPopulator::Describe(Fields<BaseRewardRevealViewPopulator>& fields) {
    using Self = BaseRewardRevealViewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("camera", &Self::cameraTemplate)
        .Add("stage", &Self::stage)
        .Add("picture", &Self::cameraRenderTarget)
        .Add("pictureTexture", &Self::cameraRenderTextureController)
        .Add("contentArea", &Self::contentRectTransform)
        .Add("cameraAspectProgressionMultiplier", &Self::fieldOfViewGrowthByHeight)
        .Add("shadow", &Self::shadowRenderer)
        .Add("chest", &Self::chestTransform)
        .Add("chestIntroStartPosition", &Self::chestIntroStartPosition)
        .Add("chestIntroDestinationPosition", &Self::chestIntroDestinationPosition)
        .Add("chestIntroMoveDuration", &Self::chestIntroMoveDuration)
        .Add("chestMeter", &Self::chestMeterCanvasGroup)
        .Add("chestMeterFadeInDuration", &Self::chestMeterFadeInDuration)
        .Add("openChestParticles", &Self::openChestParticleAnimation)
        .Add("rarityNames", &Self::rarityNames)
        .Add("contentIntroOpenDelay", &Self::contentIntroOpenDelay)
        .Add("contentIntroJumpDelay", &Self::contentIntroJumpDelay);
}

} // namespace Pellory
