#include "game/common/ui/rewards/reward_burst_controller.h"

#include "engine/camera/camera.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "engine/render/sprite.h"
#include "engine/text/text.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/logging/logging.h"
#include "foundation/pools/object_pool.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/rewards/reward_burst_components.h"
#include "game/inventory/model/inventory_reward_detail_factories.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/random.h"
#include "ui/widgets/abstract_widget_asset_provider.h"

#include <algorithm>

namespace Pellory {
namespace {

bool IsCurrency(RewardType type) {
    return type == RewardType::RESOURCE || type == RewardType::PREMIUM;
}

/// Returns the index of the reward whose animation counts as the end of the burst. This is the last reward, or the one
/// before it if only the last one is a currency. Currencies fly at once, while the other rewards fly one after another.
size_t IndexOfLastToFinish(const std::vector<Ref<Reward>>& rewards) {
    const auto firstCurrency = std::ranges::find_if(rewards, IsCurrency, &Reward::GetRewardType);
    const size_t last = rewards.size() - 1;
    return last > 0 && firstCurrency == rewards.end() - 1 ? last - 1 : last;
}

Vector3 RandomPointIn(const RectTransform& area, float depth) {
    const auto corners = area.WorldCorners();
    Random& random = Random::Shared();
    return {random.Range(corners[0].x, corners[2].x), random.Range(corners[0].y, corners[2].y), depth};
}

/// Calls `step` in every frame with the fraction of the duration that has passed. The last call passes at least 1.
Routine EachFrame(float duration, std::function<void(float)> step) {
    const double start = Time::GameTime();
    for (float fraction = 0; fraction < 1;) {
        fraction = duration > 0 ? static_cast<float>(Time::GameTime() - start) / duration : 1;
        step(fraction);
        co_await NextFrame();
    }
}

void ReturnToPool(SceneNode& node) {
    RectTransform::Of(node)->SetAnchoredPosition({});
    node.SetLocalScale(Vector3::One());
    node.GetComponent<BasePoolableObject>()->Despawn();
}

} // namespace

void BurstRewardRevealUtility::RevealRewards(const std::vector<Ref<Reward>>& rewards,
                                             const Handle<SceneNode>& originTransform, Completion<> onComplete,
                                             const Handle<Camera>& cameraIfOriginIsInScene) {
    if (RewardBurstController* controller = RewardBurstController::TryInstance())
        controller->PlayAnimation(rewards, originTransform, /*blocking=*/false, onComplete, cameraIfOriginIsInScene);
    else
        onComplete();
}

void RewardBurstController::PlayAnimation(const std::vector<Ref<Reward>>& rewards, Handle<SceneNode> burstingPosition,
                                          bool blocking, Completion<> animationFinishedCallback,
                                          const Handle<Camera>& cameraIfOriginIsInScene,
                                          const Handle<SceneNode>& targetPositionTransformOverride) {
    if (rewards.empty())
        return animationFinishedCallback();
    if (burstingPosition)
        MoveBurstAreaTo(*burstingPosition, cameraIfOriginIsInScene);
    else
        MoveBurstAreaTo(*defaultRewardBurstOrigin, /*renderingCamera=*/nullptr);
    // Blocks taps until the burst is complete. This must happen before the loop, because a burst with nothing to show
    // can end within the loop, and then unblocks the taps.
    if (blocking)
        ChangeTapBlockerCount(+1);

    const size_t indexOfLastToFinish = IndexOfLastToFinish(rewards);
    // Currencies ignore the delay and fly at once. The other rewards follow them, one after another.
    float delay = std::ranges::any_of(rewards, IsCurrency, &Reward::GetRewardType) ? secondsBetweenOtherRewards : 0;
    for (size_t index = 0; index < rewards.size(); ++index) {
        const Reward& reward = *rewards[index];
        StartRoutine(index == indexOfLastToFinish
                         ? AnimateLastCollectReward(reward.rewardType, reward.rewardId, reward.amount, delay, blocking,
                                                    targetPositionTransformOverride, animationFinishedCallback)
                         : AnimateCollectReward(reward.rewardType, reward.rewardId, reward.amount, delay,
                                                targetPositionTransformOverride));
        if (!IsCurrency(reward.rewardType))
            delay += secondsBetweenOtherRewards;
    }
}

Handle<SceneNode> RewardBurstController::GetRewardBurstTarget(RewardType rewardType, int rewardId) const {
    const auto findOrUseGeneric = [](const auto& map, auto key, auto genericKey) {
        return map.Find(map.Contains(key) ? key : genericKey);
    };
    const auto* targetsById = findOrUseGeneric(rewardBurstTargets, rewardType, GENERIC_REWARD_TYPE);
    const auto* targets = targetsById ? findOrUseGeneric(*targetsById, rewardId, GENERIC_REWARD_ID) : nullptr;
    if (targets) {
        for (const Handle<RewardBurstTarget>& target : *targets) {
            if (target && target->IsOnScreen())
                return &target->Node();
        }
    }
    return defaultRewardBurstTarget;
}

void RewardBurstController::SetRewardBurstTarget(RewardType rewardType, int rewardId, RewardBurstTarget& burstTarget) {
    rewardBurstTargets[rewardType][rewardId].Add(&burstTarget);
}

void RewardBurstController::RemoveRewardBurstTarget(RewardType rewardType, int rewardId,
                                                    RewardBurstTarget& burstTarget) {
    auto* targetsById = rewardBurstTargets.Find(rewardType);
    if (auto* targets = targetsById ? targetsById->Find(rewardId) : nullptr)
        targets->Remove(&burstTarget);
}

void RewardBurstController::Describe(Fields<RewardBurstController>& fields) {
    using Self = RewardBurstController;
    fields.Add("resources", &Self::resourceEmitters)
        .Add("premium", &Self::premiumEmitter)
        .Add("genericIcons", &Self::genericRewardIconPool)
        .Add("genericArea", &Self::genericRewardBurstArea)
        .Add("burstArea", &Self::burstArea)
        .Add("defaultOrigin", &Self::defaultRewardBurstOrigin)
        .Add("defaultTarget", &Self::defaultRewardBurstTarget)
        .Add("canvasRect", &Self::canvasRect)
        .Add("blockingLayer", &Self::blockingLayer)
        .Add("assetProvider", &Self::assetProvider)
        .Add("burstDuration", &Self::resourceBurstDuration)
        .Add("moveDuration", &Self::resourceMoveDuration)
        .Add("burstScale", &Self::resourceBurstTargetScale)
        .Add("burstCurve", &Self::resourceBurstCurve)
        .Add("burstScaleCurve", &Self::resourceBurstScaleCurve)
        .Add("moveCurve", &Self::resourceMoveCurve)
        .Add("iconLogBase", &Self::amountToResourceIconLogBase)
        .Add("maxIconCount", &Self::maxResourceIconCount)
        .Add("interval", &Self::secondsBetweenOtherRewards);
}

void RewardBurstController::Emitter::Describe(Fields<Emitter>& fields) {
    fields.Add("icons", &Emitter::iconPool).Add("amounts", &Emitter::amountTextPool).Add("area", &Emitter::burstArea);
}

void RewardBurstController::OnDestroy() {
    assetProvider->ReleaseAssetsWithContext(*this);
    SingletonBehaviour::OnDestroy();
}

void RewardBurstController::MoveBurstAreaTo(const SceneNode& origin, const Handle<Camera>& renderingCamera) {
    if (!renderingCamera)
        return burstArea->SetPosition(origin.Position());
    // `origin` is part of the scene, so this finds the place on the screen where the camera shows it.
    const Vector3 viewportPoint = renderingCamera->WorldToViewportPoint(origin.Position());
    const Rect screen = canvasRect->LocalRect();
    burstArea->SetPosition(canvasRect->Node().TransformPoint(
        {screen.x + screen.width * viewportPoint.x, screen.y + screen.height * viewportPoint.y, 0}));
}

Vector3 RewardBurstController::ClampToScreen(Vector3 position) const {
    constexpr float margin = 60;
    const Rect screen = canvasRect->LocalRect();
    const Vector3 local = canvasRect->Node().InverseTransformPoint(position);
    return canvasRect->Node().TransformPoint({Clamp(local.x, screen.x + margin, screen.XMax() - margin),
                                              Clamp(local.y, screen.y + margin, screen.YMax() - margin), local.z});
}

void RewardBurstController::ChangeTapBlockerCount(int change) {
    tapBlockerCount += change;
    blockingLayer->SetActive(tapBlockerCount > 0);
}

Routine RewardBurstController::AnimateCollectReward(RewardType rewardType, int rewardId, int64_t amount, float delay,
                                                    Handle<SceneNode> targetPositionTransformOverride) {
    const bool isCurrency = IsCurrency(rewardType);
    // Currencies fly at once, and the other rewards follow them.
    if (!isCurrency)
        co_await Seconds(delay);
    // All premium rewards have the same targets.
    const int targetId = rewardType == RewardType::PREMIUM ? PremiumRewardDetailFactory::PREMIUM_REWARD_ID : rewardId;
    const Handle<SceneNode> target =
        targetPositionTransformOverride ? targetPositionTransformOverride : GetRewardBurstTarget(rewardType, targetId);
    if (!target)
        co_return;
    std::vector<Flyer> flyers =
        isCurrency ? SpawnCurrency(rewardType, rewardId, amount) : SpawnGenericReward(rewardType, rewardId, amount);
    if (flyers.empty())
        co_return;
    for (Flyer& flyer : flyers)
        flyer.scatteredPosition = ClampToScreen(flyer.scatteredPosition);
    co_await Scatter(flyers);
    co_await FlyTo(flyers, target);
    for (const Flyer& flyer : flyers)
        ReturnToPool(*flyer.node);
}

Routine RewardBurstController::AnimateLastCollectReward(RewardType rewardType, int rewardId, int64_t amount,
                                                        float delay, bool blocksTaps,
                                                        Handle<SceneNode> targetPositionTransformOverride,
                                                        Completion<> animationFinishedCallback) {
    try {
        co_await AnimateCollectReward(rewardType, rewardId, amount, delay, targetPositionTransformOverride);
    } catch (const std::exception& error) {
        // An exception must not keep `animationFinishedCallback` from running, so it is only logged. For example, the
        // type of the reward may be unknown.
        Logging::LogException(error, this, "Could not show the reward ({0}, {1})", rewardType, rewardId);
    }
    if (blocksTaps)
        ChangeTapBlockerCount(-1);
    animationFinishedCallback();
}

Routine RewardBurstController::Scatter(const std::vector<Flyer>& flyers) const {
    return EachFrame(resourceBurstDuration, [this, &flyers](float fraction) {
        for (const Flyer& flyer : flyers) {
            flyer.node->SetPosition(Vector3::LerpUnclamped(flyer.startPosition, flyer.scatteredPosition,
                                                           resourceBurstCurve.Evaluate(fraction)));
            flyer.node->SetLocalScale(Vector3::LerpUnclamped(flyer.startScale, resourceBurstTargetScale,
                                                             resourceBurstScaleCurve.Evaluate(fraction)));
        }
    });
}

Routine RewardBurstController::FlyTo(const std::vector<Flyer>& flyers, Handle<SceneNode> target) const {
    // Begins where `Scatter` has left the icons. If its curve doesn't end at 1, this isn't `scatteredPosition`.
    const float scatteredFraction = resourceBurstCurve.Evaluate(1);
    Vector3 destination = (target ? target : burstArea)->Position();
    return EachFrame(resourceMoveDuration, [=, this, &flyers](float fraction) mutable {
        // The target may move, or be destroyed while the icons are flying.
        if (target)
            destination = target->Position();
        for (const Flyer& flyer : flyers) {
            const Vector3 from =
                Vector3::LerpUnclamped(flyer.startPosition, flyer.scatteredPosition, scatteredFraction);
            flyer.node->SetPosition(Vector3::LerpUnclamped(from, destination, resourceMoveCurve.Evaluate(fraction)));
        }
    });
}

int RewardBurstController::IconCountFor(int64_t amount) const {
    // Calculates the logarithm of the amount, rounded up. This uses integers, since a rounding error could add an icon.
    const int base = std::max(amountToResourceIconLogBase, 2);
    const auto divideRoundingUp = [](int64_t dividend, int64_t divisor) { return (dividend - 1) / divisor + 1; };
    // The logarithm of 1 is 0, but the player must see one icon.
    int count = amount == 1 ? 1 : 0;
    for (int64_t quotient = amount; quotient > 1; ++count)
        quotient = divideRoundingUp(quotient, base);
    return maxResourceIconCount >= 0 ? std::min(count, maxResourceIconCount) : count;
}

std::vector<RewardBurstController::Flyer> RewardBurstController::SpawnCurrency(RewardType rewardType, int rewardId,
                                                                               int64_t amount) const {
    const bool isPremium = rewardType == RewardType::PREMIUM;
    const int iconCount = IconCountFor(amount);
    const bool hasEmitter = isPremium || (rewardId >= 1 && rewardId <= ssize(resourceEmitters));
    if (iconCount == 0 || !hasEmitter)
        return {};
    const Emitter& emitter = isPremium ? premiumEmitter : resourceEmitters[rewardId - 1];

    std::vector<Flyer> flyers;
    const auto addFlyer = [&](const Handle<SceneNode>& node, Vector3 scatteredPosition) {
        flyers.push_back({node, node->Position(), node->LocalScale(), scatteredPosition});
    };
    const Vector3 centre = emitter.burstArea->Node().Position();
    for (int i = 0; i < iconCount; ++i) {
        if (const Handle<SceneNode> icon = emitter.iconPool->Spawn())
            addFlyer(icon, RandomPointIn(*emitter.burstArea, icon->Position().z));
    }
    if (const Handle<SceneNode> label = flyers.empty() ? nullptr : emitter.amountTextPool->Spawn()) {
        label->GetComponentInChildren<Text>()->SetText(
            LocalizationUtility::FormatDecimal(amount, /*shortenDecimal=*/true, /*shortenToKilo=*/true));
        addFlyer(label, centre);
    }
    return flyers;
}

std::vector<RewardBurstController::Flyer> RewardBurstController::SpawnGenericReward(RewardType rewardType, int rewardId,
                                                                                    int64_t amount) {
    // `GetRewardTypeDetailFactory` throws if the type is unknown. So it is called before a cell is taken from the pool,
    // because an exception would keep the cell from being returned.
    const auto detail = RewardService::GetRewardTypeDetailFactory(rewardType).GetDetail(rewardId);
    // A reward with the amount 0 isn't shown. An example is a new room level that doesn't raise the player's status.
    const auto cell = amount > 0 ? genericRewardIconPool->Spawn<RewardBurstGenericReward>() : nullptr;
    if (!cell)
        return {};
    cell->SetupText(amount);
    cell->SetupImage(nullptr);
    if (detail)
        assetProvider->LoadAssetWithContext<Sprite>(*this, detail->assetName, [cell](const Ref<Sprite>& sprite) {
            if (cell)
                cell->SetupImage(sprite);
        });
    else
        Logging::LogError("Error loading asset {0}", Reward(rewardType, rewardId, amount).ToString());
    SceneNode& node = cell->Node();
    return {{&node, node.Position(), node.LocalScale(), RandomPointIn(*genericRewardBurstArea, node.Position().z)}};
}

const Registration rewardBurstController([](TypeRegistry& types) { types.Add<RewardBurstController>(); });

} // namespace Pellory
