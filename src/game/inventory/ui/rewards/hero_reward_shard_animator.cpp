/*
 * Moves small copies of a shard picture from this node's origin to the progress bar, either as a
 * steady stream or as one burst that spreads out first. Both motions get their images from
 * `PrepareShards`, which ends whatever is still playing, so they never overlap. Their tweens are
 * kept in `activeSequences` so that `Stop` can end them early. Nothing reports a landing; the two
 * getters let a caller time its own progress instead.
 */
#include "game/inventory/ui/rewards/hero_reward_shard_animator.h"

#include "engine/canvas/image.h"
#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {

// One image starts per delay, and this many starts fill one flight, so the first image is free
// when its turn comes again. With 0.5 and 0.125 that makes 4 images. The delay must be above 0.
int HeroRewardShardAnimator::MaxFlyingShardCount() const {
    return static_cast<int>(std::ceil(shardCountUpMoveDuration / shardCountUpMoveDelay));
}

// The pool only grows, and `Stop` has already hidden the images beyond `count`. The scale isn't
// reset here, so both animations set it themselves.
std::vector<Handle<Image>> HeroRewardShardAnimator::PrepareShards(int count) {
    Stop();
    while (ssize(shards) < count) {
        shards.push_back(Instantiate(*shardTemplate, &Node()));
        shards.back()->Node().SetActive(true);
    }
    const std::vector prepared(shards.begin(), shards.begin() + count);
    for (const Handle<Image>& shard : prepared) {
        shard->SetSprite(mainShardImage->GetSprite());
        shard->SetAlpha(0);
        shard->Node().SetLocalPosition({});
    }
    return prepared;
}

void HeroRewardShardAnimator::PlayShardsCountUp(int64_t amount) {
    const int imageCount = MaxFlyingShardCount();
    const std::vector<Handle<Image>> shardImages = PrepareShards(imageCount);
    for (int i = 0; i < imageCount; ++i) {
        // Distributes the shards of the reward evenly. Each image flies once for each of its shards.
        const int flightCount = SaturatingCast<int>(amount / imageCount + (i < amount % imageCount ? 1 : 0));
        // The flight counts never rise with `i`, so the first 0 ends the loop. With 4 images, 10
        // shards give 3, 3, 2 and 2 flights, and 3 shards leave the last image unused.
        if (flightCount == 0)
            break;
        // Captures a copy of the handle, because `shardImages` is gone when the tween runs.
        const auto fly = [this, shard = shardImages[i]](float progress) { Fly(*shard, progress); };
        activeSequences.push_back(Tweens::Between(0, 1, shardCountUpMoveDuration, {this, fly})
                                      .WithDelay(shardCountUpMoveDelay * static_cast<float>(i))
                                      .WithLoops(flightCount));
    }
}

void HeroRewardShardAnimator::Fly(Image& shard, float progress) const {
    shard.Node().SetLocalPosition(shardTargetPosition * progress);
    shard.Node().SetLocalScale(Vector3::One() + (shardCountUpTargetScale - Vector3::One()) * progress);
    shard.SetAlpha(1 - progress);
}

// Counts a whole flight per full round of images and one delay per shard left over: 10 shards take
// 0.5 * 2 + 0.125 * 2 = 1.25 seconds.
float HeroRewardShardAnimator::GetShardsCountUpDuration(int64_t amount) const {
    const int count = MaxFlyingShardCount();
    return shardCountUpMoveDuration * static_cast<float>(amount / count) +
           shardCountUpMoveDelay * static_cast<float>(amount % count);
}

// Shows how a second copy of a hero breaks into shards. They spread out, and then fly into the progress bar, which
// `HeroRewardRevealViewPopulator` fills.
void HeroRewardShardAnimator::PlayFullHeroCountUp() {
    const int count = static_cast<int>(duplicateHeroShardPositions.size());
    const std::vector<Handle<Image>> shardImages = PrepareShards(count);
    for (int i = 0; i < count; ++i) {
        SceneNode& shard = shardImages[i]->Node();
        shard.SetLocalScale(duplicateHeroShardStartScale);
        // All images move in step. By default they spread out from 0.3 to 0.65 seconds, then
        // collect from 0.9 to 1.15 while fading out.
        activeSequences.push_back(
            Tweens::NewSequence()
                .Append(Tweens::Fade(*shardImages[i], 1, duplicateHeroShardFadeInDuration))
                .AppendInterval(duplicateHeroShardFadeInPause)
                .Append(Tweens::MoveLocal(shard, duplicateHeroShardPositions[i], duplicateHeroShardSpreadOutDuration))
                .AppendInterval(duplicateHeroShardSpreadOutPause)
                .Append(Tweens::MoveLocal(shard, shardTargetPosition, duplicateHeroShardCollectDuration))
                .Join(Tweens::Fade(*shardImages[i], 0, duplicateHeroShardCollectDuration)));
    }
}

// Ends when the ring is complete, after 0.65 seconds by default, and leaves out the pause and the
// collecting that follow.
float HeroRewardShardAnimator::GetFullHeroCountUpDelay() const {
    return duplicateHeroShardFadeInDuration + duplicateHeroShardFadeInPause + duplicateHeroShardSpreadOutDuration;
}

void HeroRewardShardAnimator::Stop() {
    for (const Tween& sequence : std::exchange(activeSequences, {}))
        sequence.Kill();
    // Hides the images that were caught in mid-flight.
    for (const Handle<Image>& shard : shards)
        shard->SetAlpha(0);
}

void HeroRewardShardAnimator::Describe(Fields<HeroRewardShardAnimator>& fields) {
    using Self = HeroRewardShardAnimator;
    fields.Add("shard", &Self::shardTemplate)
        .Add("mainShard", &Self::mainShardImage)
        .Add("targetPosition", &Self::shardTargetPosition)
        .Add("countUpTargetScale", &Self::shardCountUpTargetScale)
        .Add("countUpMoveDuration", &Self::shardCountUpMoveDuration)
        .Add("countUpMoveDelay", &Self::shardCountUpMoveDelay)
        .Add("fullInstancePositions", &Self::duplicateHeroShardPositions)
        .Add("fullInstanceStartScale", &Self::duplicateHeroShardStartScale)
        .Add("fullInstanceFadeInDuration", &Self::duplicateHeroShardFadeInDuration)
        .Add("fullInstanceFadeInPause", &Self::duplicateHeroShardFadeInPause)
        .Add("fullInstanceSpreadOutDuration", &Self::duplicateHeroShardSpreadOutDuration)
        .Add("fullInstanceSpreadOutPause", &Self::duplicateHeroShardSpreadOutPause)
        .Add("fullInstanceCollectDuration", &Self::duplicateHeroShardCollectDuration);
}

const Registration heroRewardShardAnimator([](TypeRegistry& types) { types.Add<HeroRewardShardAnimator>(); });

} // namespace Pellory
