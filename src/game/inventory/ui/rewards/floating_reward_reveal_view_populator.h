#pragma once

#include "game/inventory/ui/rewards/base_reward_reveal_view_populator.h"

namespace Pellory {

/// Shows one reward as a large picture that flies out of the chest and floats above it.
class FloatingRewardRevealViewPopulator : public BaseRewardRevealViewPopulator {
public:
    static void Describe(Fields<FloatingRewardRevealViewPopulator>& fields);

protected:
    void RuntimeSetup(const ValueList& args) override;
    void Reset() override;
    Routine PlayContentAnimation() override;
    void SkipToFinish() override;
    void Exit() override;

private:
    void SetBackgroundAlpha(float alpha) const;
    void FadeBackground(float from, float to, float seconds, const Callback<>& onComplete = {});
    void StartFloating();

    Handle<CanvasGroup> backgroundCanvasGroup;
    /// Optional.
    Handle<CanvasGroup> animatedBackground;
    float backgroundFadeInDuration = 0.4f;
    float exitFadeOutDuration = 0.25f;

    Handle<CanvasGroup> itemHeaderCanvasGroup;
    Handle<CanvasGroup> itemImageCanvasGroup;
    Handle<SceneNode> itemTransform;
    // Positions are fractions of the content area.
    Vector3 itemIntroStartPosition;
    Vector3 itemIntroTargetPosition;
    float itemIntroMoveDuration = 0.5f;
    Vector3 itemIntroStartScale;
    Vector3 itemIntroTargetScale = Vector3::One();
    float itemIntroScaleDuration = 0.5f;
    /// Where it turns while it floats.
    Vector3 itemIdlePositionOffset;
    float itemIdleDuration = 0.5f;

    bool onExitStarted = false;
};

/// For what has a reward cell: gems, experience, special items.
class SingleRewardRevealViewPopulator final : public FloatingRewardRevealViewPopulator {
protected:
    void PopulateContentDetails() override;
};

class FurnitureRewardRevealViewPopulator final : public FloatingRewardRevealViewPopulator {
public:
    /// The slot group of all that heroes use.
    static constexpr const char* RAZEZE_FURNITURE_SLOT_TYPE = "bedroom";

protected:
    void PopulateContentDetails() override;
};

} // namespace Pellory
