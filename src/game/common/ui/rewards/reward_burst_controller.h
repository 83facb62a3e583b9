#pragma once

#include "engine/math/animation_curve.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/records/reward_type.h"
#include "runtime/callback.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Engine {
class Camera;
class RectTransform;
} // namespace Engine

namespace Nuvo {
class AbstractWidgetAssetProvider;
class ObjectPool;
} // namespace Nuvo

namespace Pellory {

class RewardBurstTarget;
struct Reward;

/// Shows collected rewards with `RewardBurstController`, if that exists.
class BurstRewardRevealUtility {
public:
    /// Lets the rewards fly from `originTransform`, or from the middle of the screen if it is null. `onComplete` runs
    /// even if nothing could be shown.
    static void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Handle<SceneNode>& originTransform,
                              Completion<> onComplete = {}, const Handle<Camera>& cameraIfOriginIsInScene = nullptr);
};

/// Shows that the player collects rewards: the icons scatter from a point, and then fly to where the interface shows
/// the amounts. Several such bursts can run at the same time.
class RewardBurstController : public SingletonBehaviour<RewardBurstController> {
public:
    /// A `RewardBurstTarget` with this type is for all types of rewards that have no target of their own. A target with
    /// the id `GENERIC_REWARD_ID` is for all rewards of its type that have none.
    static constexpr RewardType GENERIC_REWARD_TYPE = static_cast<RewardType>(-1);
    static constexpr int GENERIC_REWARD_ID = -1;

    void PlayAnimation(const std::vector<Ref<Reward>>& rewards, Handle<SceneNode> burstingPosition,
                       bool blocking = false, Completion<> animationFinishedCallback = {},
                       const Handle<Camera>& cameraIfOriginIsInScene = nullptr,
                       const Handle<SceneNode>& targetPositionTransformOverride = nullptr);

    /// Returns the place to which this reward flies: a target for it that is on the screen, or else the default target.
    Handle<SceneNode> GetRewardBurstTarget(RewardType rewardType, int rewardId) const;
    void SetRewardBurstTarget(RewardType rewardType, int rewardId, RewardBurstTarget& burstTarget);
    void RemoveRewardBurstTarget(RewardType rewardType, int rewardId, RewardBurstTarget& burstTarget);

    static void Describe(Fields<RewardBurstController>& fields);

    /// The base of the logarithm that turns the amount of a currency into a number of icons.
    int amountToResourceIconLogBase = 4;
    /// The greatest number of icons for a currency. Negative if there is no limit.
    int maxResourceIconCount = -1;

protected:
    void OnDestroy() override;

private:
    /// The pools for the icons and the amount of one currency, and the area into which the icons scatter.
    struct Emitter {
        Handle<ObjectPool> iconPool;
        Handle<ObjectPool> amountTextPool;
        Handle<RectTransform> burstArea;

        static void Describe(Fields<Emitter>& fields);
    };

    /// A flying icon or text.
    struct Flyer {
        Handle<SceneNode> node;
        Vector3 startPosition;
        Vector3 startScale;
        Vector3 scatteredPosition;
    };

    void MoveBurstAreaTo(const SceneNode& origin, const Handle<Camera>& renderingCamera);
    /// Returns `position`, moved inwards if it is outside the screen or near its edge.
    Vector3 ClampToScreen(Vector3 position) const;
    void ChangeTapBlockerCount(int change);

    Routine AnimateCollectReward(RewardType rewardType, int rewardId, int64_t amount, float delay,
                                 Handle<SceneNode> targetPositionTransformOverride);
    Routine AnimateLastCollectReward(RewardType rewardType, int rewardId, int64_t amount, float delay, bool blocksTaps,
                                     Handle<SceneNode> targetPositionTransformOverride,
                                     Completion<> animationFinishedCallback);
    Routine Scatter(const std::vector<Flyer>& flyers) const;
    Routine FlyTo(const std::vector<Flyer>& flyers, Handle<SceneNode> target) const;

    int IconCountFor(int64_t amount) const;
    std::vector<Flyer> SpawnCurrency(RewardType rewardType, int rewardId, int64_t amount) const;
    std::vector<Flyer> SpawnGenericReward(RewardType rewardType, int rewardId, int64_t amount);

    /// The first emitter is for the resource with the id 1, and so on.
    std::vector<Emitter> resourceEmitters;
    Emitter premiumEmitter;
    Handle<ObjectPool> genericRewardIconPool;
    Handle<RectTransform> genericRewardBurstArea;

    /// The node that contains the pools of icons and the areas into which the icons scatter. It moves to the place
    /// where each burst begins.
    Handle<SceneNode> burstArea;
    Handle<SceneNode> defaultRewardBurstOrigin;
    Handle<SceneNode> defaultRewardBurstTarget;
    Handle<RectTransform> canvasRect;
    Handle<SceneNode> blockingLayer;
    Ref<AbstractWidgetAssetProvider> assetProvider;

    float resourceBurstDuration = 0;
    float resourceMoveDuration = 0;
    Vector3 resourceBurstTargetScale = Vector3::One();
    AnimationCurve resourceBurstCurve;
    AnimationCurve resourceBurstScaleCurve;
    AnimationCurve resourceMoveCurve;
    float secondsBetweenOtherRewards = 0.5f;

    int tapBlockerCount = 0;
    Dictionary<RewardType, Dictionary<int, HashSet<Handle<RewardBurstTarget>>>> rewardBurstTargets;
};

} // namespace Pellory
