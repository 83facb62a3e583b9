#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"

namespace Engine {
class Image;
}

namespace Pellory {

/// Animates the small shards that fly from the large shard into the progress bar. All positions are relative to the
/// node of this component.
class HeroRewardShardAnimator final : public Component {
public:
    /// Lets one small shard fly into the progress bar for each shard of the reward.
    void PlayShardsCountUp(int64_t amount);
    float GetShardsCountUpDuration(int64_t amount) const;
    /// Plays the animation for another full set of a hero's shards. The small shards spread into a ring, and then fly
    /// into the progress bar together.
    void PlayFullHeroCountUp();
    float GetFullHeroCountUpDelay() const;
    void Stop();

    static void Describe(Fields<HeroRewardShardAnimator>& fields);

private:
    int MaxFlyingShardCount() const;
    /// Returns `count` small shards, ready for an animation: invisible, at the position 0, and with the picture of the
    /// large shard.
    std::vector<Handle<Image>> PrepareShards(int count);
    void Fly(Image& shard, float progress) const;

    Handle<Image> shardTemplate;
    Handle<Image> mainShardImage;
    Vector3 shardTargetPosition;
    Vector3 shardCountUpTargetScale = Vector3::One();
    float shardCountUpMoveDuration = 0.5f;
    float shardCountUpMoveDelay = 0.125f;

    std::vector<Vector3> duplicateHeroShardPositions;
    Vector3 duplicateHeroShardStartScale{0.35f, 0.35f, 0.35f};
    float duplicateHeroShardFadeInDuration = 0.15f;
    float duplicateHeroShardFadeInPause = 0.15f;
    float duplicateHeroShardSpreadOutDuration = 0.35f;
    float duplicateHeroShardSpreadOutPause = 0.25f;
    float duplicateHeroShardCollectDuration = 0.25f;

    /// The small shards. They are created when they are first needed, and then reused.
    std::vector<Handle<Image>> shards;
    std::vector<Tween> activeSequences;
};

} // namespace Pellory
