/*
 * Supplies the texts, pictures, rarity and owned amounts for rewards that are a hero or a hero's
 * shards. The reward id is the hero type in both cases. Descriptions come from the tables through
 * `HeroService`, and owned amounts from the player's records in `HeroStore`. If the record that a
 * description needs is missing or inactive, the result is empty.
 */
#include "game/heroes/model/hero_reward_detail_factories.h"

#include "foundation/localization/localized_string.h"
#include "game/common/pellory_view_constants.h"
#include "game/core/tables/tech_tree_view.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"

namespace Pellory {
namespace {

const LocalizedString shardNameFormat("{0} Pops");
const LocalizedString shardDescriptionFormat("Upgrade {0}'s abilities");
const LocalizedString deepLinkFormat("Who's {0}?");

} // namespace

// Doesn't check whether the record is active, so an inactive hero still has a rarity.
std::optional<int> AbstractHeroRewardDetailFactory::GetRarity(int rewardId, const ICloneableRewardInfo*) const {
    const Ref<Hero> hero = HeroService::GetHeroTechTree(/*heroType=*/rewardId);
    return hero ? std::optional(hero->rarity) : std::nullopt;
}

std::optional<Reward::Detail> HeroRewardDetailFactory::GetDetail(int rewardId) const {
    const Ref<HeroTier> firstTier = HeroService::GetHeroTier(/*heroType=*/rewardId, /*heroTier=*/1);
    // The row checked is that of tier 1, since it supplies everything shown here. The `Hero`
    // record isn't consulted.
    if (!IsActiveRow(firstTier))
        return std::nullopt;
    return Reward::Detail{.name = firstTier->name,
                          .description = firstTier->tagline,
                          .assetName = firstTier->avatarAsset,
                          .backgroundAssetName = {}};
}

int64_t HeroRewardDetailFactory::GetOwnedAmount(int rewardId, int) const {
    return HeroStore::Instance().userHeroes.Contains(rewardId) ? 1 : 0;
}

std::optional<Reward::Detail> HeroShardRewardDetailFactory::GetDetail(int rewardId) const {
    const Ref<Hero> hero = HeroService::GetHeroTechTree(/*heroType=*/rewardId);
    if (!IsActiveRow(hero))
        return std::nullopt;
    const std::string name = HeroExtension::GetName(*hero);
    // For a hero named "Rex", this gives "Rex Pops" and "Upgrade Rex's abilities". A hero without
    // a shard address gets an empty asset name.
    return Reward::Detail{.name = Format(shardNameFormat, name),
                          .description = Format(shardDescriptionFormat, name),
                          .assetName = HeroExtension::GetShardAddress(*hero).value_or(""),
                          .backgroundAssetName = {}};
}

int64_t HeroShardRewardDetailFactory::GetOwnedAmount(int rewardId, int) const {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(rewardId);
    // A hero of whom the player has no record counts as having 0 shards.
    return hero ? UserHeroExtension::GetShardsAtCurrentRank(*hero) : 0;
}

std::optional<DictionaryRef> HeroShardRewardDetailFactory::GetDeepLinkWidgetData(int rewardId) const {
    const Ref<Hero> hero = HeroService::GetHeroTechTree(/*heroType=*/rewardId);
    if (!IsActiveRow(hero))
        return std::nullopt;
    // The link text names the hero, and the parameters pair the dialog's view with the hero type.
    const ViewLayerPair& view = PelloryViewConstants::Instance().viewRazezeDetailListDialog;
    return DictionaryRef{{"deep_link_text", Format(deepLinkFormat, HeroExtension::GetName(*hero))},
                         {"deep_link_params", ViewLayerPairExtension::ToViewParams(view, {rewardId})}};
}

} // namespace Pellory
