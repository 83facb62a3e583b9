#pragma once

#include "engine/math/color.h"
#include "engine/tween/sequence.h"
#include "ui/widgets/collections/list_widget.h"

namespace Engine {
class CanvasGroup;
class RectTransform;
} // namespace Engine

namespace Pellory {

/// The list of an errand's rewards, which also plays the errand's collection: a banner sweeps over the cell,
/// the rewards slide in, and all fades.
class ErrandCellAnimationBehaviour : public ListWidget {
public:
    void UpdateFromCollection() override;

    void PlayOnCollectAnimation();
    bool AnimationEnded() const { return animationEnded; }
    bool IsPlaying() const { return sequence && !animationEnded; }
    /// Shows the cell again.
    void Reset();

    static void Describe(Fields<ErrandCellAnimationBehaviour>& fields);

protected:
    void OnDisable() override;

private:
    void SetRewardImagesInitialState();
    void AddRewardSteps() const;

    Handle<CanvasGroup> mainCanvasGroup;
    Handle<CanvasGroup> titleCanvasGroup;
    Handle<RectTransform> rarityRectTransform;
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

    /// Known from the first animation on.
    std::optional<float> bannerWidth;
    Sequence sequence;
    bool animationEnded = false;
};

NAMED_ENUM(ResearchType, ONGOING, RECOMMENDED);

/// A recommended research slides in when it is enabled; an ongoing one leaves when it is completed.
class ResearchCellAnimationBehaviour : public Component {
public:
    void PlayRecommendedAnimation();
    /// Does nothing more until the cell has been reset, as it is when it is disabled.
    void PlayFinishOnGoingAnimation();
    /// Whether an ongoing research is on its way out.
    bool IsPlaying() const { return animationStarted && !animationEnded; }
    void ResetOnGoingAnimation();

    static void Describe(Fields<ResearchCellAnimationBehaviour>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    RectTransform& Cell() const;
    void SetupResearchRecommended();

    ResearchType researchType = ResearchType::ONGOING;
    Handle<CanvasGroup> mainCanvasGroup;
    Handle<CanvasGroup> titleCanvasGroup;
    Handle<RectTransform> rarityRectTransform;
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
    /// Anchored, since a cell is enabled before it has been laid out.
    Vector2 cellPosition;
    Vector3 researchIconPosition;
    Sequence sequence;
    bool animationStarted = false;
    bool animationEnded = false;
};

} // namespace Pellory
