#include "game/common/ui/animations/cell_animations.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

#include <ranges>

namespace Pellory {
namespace {

/// Disabling an errand's cell stops its animation, but not within this time after the animation has begun. The list may
/// disable its cells for a moment while it is refreshed.
constexpr float disableGraceSeconds = 0.1f;
constexpr float exitInCellWidths = 1.25f;

void SetBannerSize(RectTransform& banner, float width) {
    banner.SetSizeWithCurrentAnchors(0, width);
}

/// Returns the first part of the animations for errands and for research: the title fades out while the banner grows
/// over it.
Sequence CoverTitle(CanvasGroup& title, float fadeSeconds, RectTransform& banner, float width, float growSeconds) {
    return Tweens::NewSequence()
        .Append(Tweens::Fade(title, 0, fadeSeconds))
        .Join(
            Tweens::Property(banner, &RectTransform::Width, &SetBannerSize, width, growSeconds).WithEase(Ease::InBack));
}

} // namespace

void ErrandCellAnimationBehaviour::UpdateFromCollection() {
    ListWidget::UpdateFromCollection();
    if (!sequence)
        rewardGroupRectTransform->Node().SetActive(false);
}

void ErrandCellAnimationBehaviour::PlayOnCollectAnimation() {
    sequence.Kill();
    animationEnded = false;
    // Remembers the banner's normal width, because the animation changes it.
    if (!bannerWidth)
        bannerWidth = rarityBanner->Width();
    SetRewardImagesInitialState();

    // In the end, the banner extends beyond the edge of the cell.
    const float widthAtEnd = mainCanvasGroup->GetRectTransform().Width() + *bannerWidth;
    sequence = CoverTitle(*titleCanvasGroup, titleFadeDuration, *rarityBanner, widthAtEnd, rarityBannerMoveDuration);
    AddRewardSteps();
    sequence.Append(Tweens::Fade(*mainCanvasGroup, 0, mainCanvasGroupFadeDuration).WithDelay(mainCanvasGroupFadeDelay))
        .WithTarget(*this)
        .OnComplete({this, [this] { animationEnded = true; }});
}

void ErrandCellAnimationBehaviour::Reset() {
    sequence.Kill();
    titleCanvasGroup->SetAlpha(1);
    mainCanvasGroup->SetAlpha(1);
    if (bannerWidth)
        SetBannerSize(*rarityBanner, *bannerWidth);
}

void ErrandCellAnimationBehaviour::Describe(Fields<ErrandCellAnimationBehaviour>& fields) {
    using Self = ErrandCellAnimationBehaviour;
    fields.Inherit<ListWidget>()
        .Add("mainCanvasGroup", &Self::mainCanvasGroup)
        .Add("titleCanvasGroup", &Self::titleCanvasGroup)
        .Add("rarityRectTransform", &Self::rarityBanner)
        .Add("rewardGroupRectTransform", &Self::rewardGroupRectTransform)
        .Add("rewardsInitialPositionTransform", &Self::rewardsInitialPositionTransform)
        .Add("initialRewardImageColor", &Self::initialRewardImageColor)
        .Add("rarityBannerMoveDuration", &Self::rarityBannerMoveDuration)
        .Add("titleFadeDuration", &Self::titleFadeDuration)
        .Add("rewardImageFadeDuration", &Self::rewardImageFadeDuration)
        .Add("rewardImageMoveDuration", &Self::rewardImageMoveDuration)
        .Add("showRewardImageDelay", &Self::showRewardImageDelay)
        .Add("intervalRewardImageDelay", &Self::intervalRewardImageDelay)
        .Add("mainCanvasGroupFadeDuration", &Self::mainCanvasGroupFadeDuration)
        .Add("mainCanvasGroupFadeDelay", &Self::mainCanvasGroupFadeDelay);
}

void ErrandCellAnimationBehaviour::OnDisable() {
    // Ends the animation and resets the cell, because the list may use the cell for another errand. But if the
    // animation has only just begun, it may continue, because lists also disable their cells for a moment while they
    // are refreshed.
    if (sequence && sequence.Elapsed() <= disableGraceSeconds)
        return;
    animationEnded = true;
    Reset();
}

void ErrandCellAnimationBehaviour::SetRewardImagesInitialState() {
    rewardGroupRectTransform->Node().SetActive(true);
    for (const Handle<Image>& image : rewardGroupRectTransform->Node().GetComponentsInChildren<Image>()) {
        image->SetColor(initialRewardImageColor);
        image->Node().SetPosition(rewardsInitialPositionTransform->Position());
    }
}

void ErrandCellAnimationBehaviour::AddRewardSteps() const {
    const auto images = rewardGroupRectTransform->Node().GetComponentsInChildren<Image>();
    float start = showRewardImageDelay;
    // The images slide in from the left, the rightmost one first. Each ends in the middle of its own parent node.
    for (const Handle<Image>& image : images | std::views::reverse) {
        sequence.Insert(start, Tweens::MoveLocalX(image->Node(), 0, rewardImageMoveDuration).WithEase(Ease::OutBack));
        // The colour of an image begins to change some time after the image has begun to move.
        start += intervalRewardImageDelay;
        sequence.Insert(start, Tweens::Recolor(*image, Color::White(), rewardImageFadeDuration));
    }
}

void ResearchCellAnimationBehaviour::PlayRecommendedAnimation() {
    sequence = Tweens::NewSequence().Append(
        Tweens::MoveAnchoredY(Cell(), cellPosition.y, startMainCanvasMoveDuration).WithEase(Ease::OutBack));
}

void ResearchCellAnimationBehaviour::PlayFinishOnGoingAnimation() {
    if (animationStarted)
        return;
    animationStarted = true;
    RectTransform& cell = Cell();
    // Remembers the layout for `ResetOnGoingAnimation`.
    cellPosition = cell.AnchoredPosition();
    researchIconPosition = researchIconTransform->LocalPosition();
    bannerWidth = rarityBanner->Width();

    const Tween centerIcon =
        Tweens::MoveLocalX(*researchIconTransform, cell.LocalRect().Center().x, researchIconMoveDuration);
    const Tween leave =
        Tweens::MoveAnchoredX(cell, cellPosition.x + exitInCellWidths * cell.Width(), mainCanvasGroupExitMoveDuration);
    // Shows that the ongoing research is finished: the banner grows until it is at least as wide as the cell, the icon
    // moves to the middle, a tick appears, and the cell leaves.
    const float widthAtEnd = cell.Width() + bannerWidth;
    sequence = CoverTitle(*titleCanvasGroup, titleFadeDuration, *rarityBanner, widthAtEnd, rarityBannerMoveDuration);
    sequence.Insert(researchIconMoveDelay, centerIcon.WithEase(Ease::OutBack))
        .Append(Tweens::Scale(*completeIconTransform, 1, completeIconScaleDuration).WithEase(Ease::OutBack))
        .Insert(mainCanvasGroupExitDelay, leave.WithEase(Ease::InBack))
        .WithTarget(*this)
        .OnComplete({this, [this] { animationEnded = true; }});
}

void ResearchCellAnimationBehaviour::ResetOnGoingAnimation() {
    sequence.Kill();
    animationEnded = false;
    if (!animationStarted)
        return;
    animationStarted = false;
    titleCanvasGroup->SetAlpha(1);
    mainCanvasGroup->SetAlpha(1);
    researchIconTransform->SetLocalPosition(researchIconPosition);
    Cell().SetAnchoredPosition(cellPosition);
    SetBannerSize(*rarityBanner, bannerWidth);
    HideCompleteIcon();
}

void ResearchCellAnimationBehaviour::Describe(Fields<ResearchCellAnimationBehaviour>& fields) {
    using Self = ResearchCellAnimationBehaviour;
    fields.Add("researchType", &Self::researchType)
        .Add("mainCanvasGroup", &Self::mainCanvasGroup)
        .Add("titleCanvasGroup", &Self::titleCanvasGroup)
        .Add("rarityRectTransform", &Self::rarityBanner)
        .Add("researchIconTransform", &Self::researchIconTransform)
        .Add("completeIconTransform", &Self::completeIconTransform)
        .Add("rarityBannerMoveDuration", &Self::rarityBannerMoveDuration)
        .Add("titleFadeDuration", &Self::titleFadeDuration)
        .Add("mainCanvasGroupExitMoveDuration", &Self::mainCanvasGroupExitMoveDuration)
        .Add("mainCanvasGroupExitDelay", &Self::mainCanvasGroupExitDelay)
        .Add("completeIconScaleDuration", &Self::completeIconScaleDuration)
        .Add("researchIconMoveDuration", &Self::researchIconMoveDuration)
        .Add("researchIconMoveDelay", &Self::researchIconMoveDelay)
        .Add("startMainCanvasMoveDuration", &Self::startMainCanvasMoveDuration);
}

void ResearchCellAnimationBehaviour::OnEnable() {
    if (researchType == ResearchType::RECOMMENDED) {
        SetupResearchRecommended();
        PlayRecommendedAnimation();
    } else { // The cells of recommended researches have no such icon.
        HideCompleteIcon();
    }
}

void ResearchCellAnimationBehaviour::OnDisable() {
    if (researchType == ResearchType::RECOMMENDED)
        sequence.Complete();
    else
        ResetOnGoingAnimation();
}

RectTransform& ResearchCellAnimationBehaviour::Cell() const {
    return mainCanvasGroup->GetRectTransform();
}

void ResearchCellAnimationBehaviour::HideCompleteIcon() {
    completeIconTransform->SetLocalScale(Vector3::Zero());
}

void ResearchCellAnimationBehaviour::SetupResearchRecommended() {
    // Moves the cell above its place. `PlayRecommendedAnimation` then moves it back down.
    cellPosition = Cell().AnchoredPosition();
    Cell().SetAnchoredPosition(cellPosition + Vector2{0, rarityBanner->Height() + 1});
}

const Registration cellAnimations([](TypeRegistry& types) {
    types.Add<ErrandCellAnimationBehaviour>().Add<ResearchCellAnimationBehaviour>();
});

} // namespace Pellory
