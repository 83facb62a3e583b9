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

/// How screens start a burst.
class BurstRewardRevealUtility {
public:
    /// A null origin is the middle of the screen. `onComplete` always runs.
    static void RevealRewards(const std::vector<Ref<Reward>>& rewards, const Handle<SceneNode>& originTransform,
                              Completion<> onComplete = {},
                              const Handle<Camera>& renderingCameraIfWorldPosition = nullptr);
};

/// Shows rewards being collected: their icons scatter from a point, then fly to where the HUD counts them.
/// Resources and points start together, and other rewards follow one by one. Bursts may overlap.
class RewardBurstController : public SingletonBehaviour<RewardBurstController> {
public:
    /// A target registered with these serves any type, or any id.
    static constexpr RewardType GENERIC_REWARD_TYPE = static_cast<RewardType>(-1);
    static constexpr int GENERIC_REWARD_ID = -1;

    void PlayAnimation(const std::vector<Ref<Reward>>& rewards, Handle<SceneNode> burstingPosition,
                       bool blocking = false, Completion<> animationFinishedCallback = {},
                       const Handle<Camera>& renderingCameraIfWorldPosition = nullptr,
                       const Handle<SceneNode>& targetPositionTransformOverride = nullptr);

    /// The most specific targets decide; if none of them is on the screen, it is the default one.
    Handle<SceneNode> GetRewardBurstTarget(RewardType rewardType, int rewardId) const;
    void SetRewardBurstTarget(RewardType rewardType, int rewardId, RewardBurstTarget& burstTarget);
    void RemoveRewardBurstTarget(RewardType rewardType, int rewardId, RewardBurstTarget& burstTarget);

    static void Describe(Fields<RewardBurstController>& fields);

    /// A currency has one more icon for each power of this.
    int amountToResourceIconLogBase = 4;
    /// Negative for no limit.
    int maxResourceIconCount = -1;

protected:
    void OnDestroy() override;

private:
    /// What one kind of reward bursts with.
    struct Emitter {
        Handle<ObjectPool> iconPool;
        Handle<ObjectPool> amountTextPool;
        Handle<RectTransform> burstArea;

        static void Describe(Fields<Emitter>& fields);
    };

    /// An icon or a text on its way.
    struct Flyer {
        Handle<SceneNode> node;
        Vector3 startPosition;
        Vector3 startScale;
        Vector3 scatteredPosition;
    };

    void MoveBurstAreaTo(const SceneNode& origin, const Handle<Camera>& renderingCamera);
    /// Rewards from a button at the edge burst no further than that.
    Vector3 KeptOnScreen(Vector3 position) const;
    void ChangeBlockingCount(int change);

    Routine AnimateCollectReward(RewardType rewardType, int rewardId, int64_t amount, float delay,
                                 Handle<SceneNode> targetPositionTransformOverride);
    Routine AnimateLastCollectReward(RewardType rewardType, int rewardId, int64_t amount, float delay, bool wasBlocking,
                                     Handle<SceneNode> targetPositionTransformOverride,
                                     Completion<> animationFinishedCallback);
    Routine Scatter(const std::vector<Flyer>& flyers) const;
    Routine FlyTo(const std::vector<Flyer>& flyers, Handle<SceneNode> target) const;

    int IconCountFor(int64_t amount) const;
    std::vector<Flyer> SpawnCurrency(RewardType rewardType, int rewardId, int64_t amount) const;
    std::vector<Flyer> SpawnGenericReward(RewardType rewardType, int rewardId, int64_t amount);

    /// Those of the resources with the ids 1 and up.
    std::vector<Emitter> resourceEmitters;
    Emitter premiumEmitter;
    Handle<ObjectPool> genericRewardIconPool;
    Handle<RectTransform> genericRewardBurstArea;

    /// Moves to each burst's origin, and carries the pools and the areas.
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
    float rewardsOtherThanResourceBurstingInterval = 0.5f;

    int blockingLayerCount = 0;
    Dictionary<RewardType, Dictionary<int, HashSet<Handle<RewardBurstTarget>>>> rewardBurstTargets;
};

} // namespace Pellory
