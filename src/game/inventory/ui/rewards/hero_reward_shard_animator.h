#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"

namespace Engine {
class Image;
}

namespace Pellory {

/// The small shards that fly from the large one into the progress bar. Positions are in its own space.
class HeroRewardShardAnimator final : public Component {
public:
    /// One flight for each shard of the reward.
    void PlayShardsCountUp(int64_t amount);
    float GetShardsCountUpDuration(int64_t amount) const;
    /// A ring of shards that gather again in the bar, for a whole hero's worth.
    void PlayFullHeroCountUp();
    float GetFullHeroCountUpDelay() const;
    void Stop();

    static void Describe(Fields<HeroRewardShardAnimator>& fields);

private:
    int FlyingShardCount() const;
    /// The first `count` shards, hidden at the origin, with the main one's picture.
    std::vector<Handle<Image>> PrepareShards(int count);
    void Fly(Image& shard, float progress) const;

    Handle<Image> shardTemplate;
    Handle<Image> mainShardImage;
    Vector3 shardTargetPosition;
    Vector3 shardCountUpTargetScale = Vector3::One();
    float shardCountUpMoveDuration = 0.5f;
    float shardCountUpMoveDelay = 0.125f;

    std::vector<Vector3> shardFullInstancePositions;
    Vector3 shardFullInstanceStartScale{0.35f, 0.35f, 0.35f};
    float shardFullInstanceFadeInDuration = 0.15f;
    float shardFullInstanceFadeInPause = 0.15f;
    float shardFullInstanceSpreadOutDuration = 0.35f;
    float shardFullInstanceSpreadOutPause = 0.25f;
    float shardFullInstanceCollectDuration = 0.25f;

    /// Made when they are first needed.
    std::vector<Handle<Image>> shards;
    std::vector<Tween> activeSequences;
};

} // namespace Pellory
