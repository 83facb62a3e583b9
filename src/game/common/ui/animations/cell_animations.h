#pragma once

#include "engine/math/color.h"
#include "engine/tween/sequence.h"
#include "ui/widgets/collections/list_widget.h"

namespace Engine {
class CanvasGroup;
class RectTransform;
} // namespace Engine

namespace Pellory {

/// The list of an errand's rewards. It also plays the animation for collecting them: a banner covers the cell's title,
/// the rewards slide in, and the whole cell fades out.
class ErrandCellAnimationBehaviour : public ListWidget {
public:
    void UpdateFromCollection() override;

    void PlayOnCollectAnimation();
    bool AnimationEnded() const { return animationEnded; }
    bool IsPlaying() const { return sequence && !animationEnded; }
    /// Stops the animation, and makes the cell and its title visible again.
    void Reset();

    static void Describe(Fields<ErrandCellAnimationBehaviour>& fields);

protected:
    void OnDisable() override;

private:
    void SetRewardImagesInitialState();
    void AddRewardSteps() const;

    Handle<CanvasGroup> mainCanvasGroup;
    Handle<CanvasGroup> titleCanvasGroup;
    Handle<RectTransform> rarityBanner;
    Handle<RectTransform> rewardGroupRectTransform;
    Handle<SceneNode> rewardsInitialPositionTransform;
    Color initialRewardImageColor = Color::White().WithAlpha(0);
    float rarityBannerMoveDuration = 0.5f;
    float titleFadeDuration = 0.5f;
    float rewardImageFadeDuration = 0.5f;
    float rewardImageMoveDuration = 0.5f;
    float showRewardImageDelay = 0.8f;
    float intervalRewardImageDelay = 0.2f;
    float mainCanvasGroupFadeDuration = 0.5f;
    float mainCanvasGroupFadeDelay = 1;

    /// The banner's original width. Not set before the first animation.
    std::optional<float> bannerWidth;
    Sequence sequence;
    bool animationEnded = false;
};

NAMED_ENUM(ResearchType, ONGOING, RECOMMENDED);

/// Animates the cell of a research. The cell of a recommended research slides in when it appears. The cell of an
/// ongoing research slides out when the research is finished.
class ResearchCellAnimationBehaviour : public Component {
public:
    void PlayRecommendedAnimation();
    /// Slides the cell of a finished research out. Further calls do nothing until the cell has been reset. Disabling
    /// the cell resets it.
    void PlayFinishOnGoingAnimation();
    /// Whether the cell of an ongoing research is sliding out.
    bool IsPlaying() const { return animationStarted && !animationEnded; }
    void ResetOnGoingAnimation();

    static void Describe(Fields<ResearchCellAnimationBehaviour>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    RectTransform& Cell() const;
    void HideCompleteIcon();
    void SetupResearchRecommended();

    ResearchType researchType = ResearchType::ONGOING;
    Handle<CanvasGroup> mainCanvasGroup;
    Handle<CanvasGroup> titleCanvasGroup;
    Handle<RectTransform> rarityBanner;
    Handle<SceneNode> researchIconTransform;
    Handle<SceneNode> completeIconTransform;
    float rarityBannerMoveDuration = 0.5f;
    float titleFadeDuration = 0.5f;
    float mainCanvasGroupExitMoveDuration = 0.8f;
    float mainCanvasGroupExitDelay = 0.8f;
    float completeIconScaleDuration = 0.5f;
    float researchIconMoveDuration = 0.5f;
    float researchIconMoveDelay = 0.5f;
    float startMainCanvasMoveDuration = 0.8f;

    float bannerWidth = 0;
    /// The normal position of the cell. This is an anchored position, because the local position isn't known yet when
    /// the cell is enabled.
    Vector2 cellPosition;
    Vector3 researchIconPosition;
    Sequence sequence;
    bool animationStarted = false;
    bool animationEnded = false;
};

} // namespace Pellory
