/*
 * Translates heroes of several kinds into the keys that widgets read: the player's own heroes,
 * locked ones, those in encounters and PvE heroes. The card methods collect their values in a
 * `CardFace`, which `PopulateCardFace` writes, so that the common keys are the same for each kind.
 * Other methods build on the cards and add or overwrite keys afterwards, which makes the order of
 * their calls important. They write into the dictionary that the caller passes, and some return
 * early and leave keys untouched.
 */
#include "game/heroes/ui/hero_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/rewards/reward_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/pve_hero.h"
#include "game/heroes/records/user_hero.h"
#include "game/realm/records/world_pve.h"
#include "game/reports/model/encounter_hero_extensions.h"
#include "game/reports/model/encounter_participant.h"
#include "runtime/format.h"
#include "runtime/text.h"

#include <algorithm>

namespace Pellory {
namespace {

/// The values that every kind of hero card shows.
struct CardFace {
    // Stays unset for a locked hero without a table row, and so does `rarity`.
    std::optional<std::string> name;
    std::string thumbnail;
    std::string picture;
    // A locked hero keeps this default and is shown at level 1.
    int level = 1;
    /// `PopulateLockedHeroCardData` doesn't set it.
    std::optional<int> tier;
    // A fraction, where 1 means full health. A locked hero keeps this default.
    float health = 1;
    std::optional<int> rarity;
};

/// Views show "roomy_stress_level" as the hero's health. They don't show "roomy_stamina_level".
void PopulateCardFace(const DictionaryRef& data, const CardFace& face) {
    data["razeze_name_text"] = face.name;
    data["roomy_thumbnail_address"] = face.thumbnail;
    data["roomy_thumbnail_img"] = face.thumbnail;
    data["roomy_img_address"] = face.picture;
    data["roomy_level_number"] = face.level;
    data["roomy_level"] = face.level;
    // Without a tier, the stars show the first one.
    data["roomy_tier_number"] = face.tier.value_or(0);
    data["roomy_star_tier"] = HeroWidgetDataFactory::PopulateStarLevel(face.tier.value_or(1));
    data["roomy_rarity_frame_img"] = "Roomy_rarity_frame";
    data["roomy_stress_level"] = face.health;
    data["roomy_stamina_level"] = 0;
    data["razeze_rarity"] = face.rarity;
}

// Falls back to 1 if the hero or its highest tier is missing, so the number can be shown without a
// check.
int MaxTierNumber(const Ref<Hero>& hero) {
    const Ref<HeroTier> tier = hero ? HeroExtension::GetMaxTier(*hero) : nullptr;
    return tier ? tier->heroTier : 1;
}

// Null if the player has no record of the hero. A record alone doesn't mean that the hero is
// hired, which is why callers check `active` as well.
Ref<UserHero> FindUserHero(int heroType) {
    return HeroStore::Instance().userHeroes.Get(heroType);
}

// Hiring counts as reaching rank 1. If the tables have no such requirement, the result is 0.
int ShardsToHire(int heroType) {
    return HeroService::GetShardsRequiredForRank(heroType, 1).value_or(0);
}

void PopulateShards(const DictionaryRef& data, int current, int required, float progress) {
    data["current_shards_number"] = current;
    data["required_shards_number"] = required;
    data["shards_progress"] = progress;
}

void PopulateShards(const DictionaryRef& data, const UserHero& hero) {
    PopulateShards(data, UserHeroExtension::GetShardsAtCurrentRank(hero),
                   UserHeroExtension::GetRequiredShardsAtCurrentRank(hero), UserHeroExtension::GetShardsProgress(hero));
}

void PopulatePreview(const DictionaryRef& data, const std::string& name, const Value& picture, int power) {
    data["roomy_name_text"] = name;
    data["roomy_img_address"] = picture;
    data["power_number"] = power;
}

// Gives 0 for an empty whole, so that bars of stats or health without a maximum don't become
// infinite or NaN.
float Ratio(float part, float whole) {
    return whole == 0 ? 0 : part / whole;
}

std::string StatText(int value) {
    return LocalizationUtility::FormatDouble(value, /*shortenDecimal=*/true, /*shortenToKilo=*/true);
}

} // namespace

// Lets a hero whose own tier has no row be shown with the values of tier 1. Callers in this class
// use the result without a null check, so tier 1 must exist for their heroes.
Ref<HeroTier> HeroWidgetDataFactory::CurrentOrFirstTier(const UserHero& hero) {
    const Ref<HeroTier> tier = UserHeroExtension::GetHeroTier(hero);
    return tier ? tier : HeroService::GetHeroTier(hero.heroType, 1);
}

// Needs the hero's table row and a tier from `CurrentOrFirstTier`. `PopulateHeroDetailData` and
// `PopulateHeroShardReward` call it first and then replace some of its keys.
void HeroWidgetDataFactory::PopulateHeroCardData(const DictionaryRef& data, const UserHero& hero) {
    const Ref<Hero> techTreeHero = UserHeroExtension::GetHeroTechTree(hero);
    const Ref<HeroTier> tier = CurrentOrFirstTier(hero);
    PopulateCardFace(data, {.name = HeroExtension::GetName(*techTreeHero),
                            .thumbnail = tier->avatarAsset,
                            .picture = tier->displayedAsset,
                            .level = hero.level,
                            .tier = hero.heroTier,
                            .health = UserHeroExtension::GetHealthPercentage(hero),
                            .rarity = techTreeHero->rarity});
    // Without an address of its own, the background of "Razeze_Full_01" is "Razeze_Background_01".
    const std::string background = HeroExtension::GetBackgroundAsset(*techTreeHero);
    data["razeze_background_address"] =
        background.empty() ? ReplaceAll(tier->displayedAsset, "Full", "Background") : background;
    data["roomy_max_tier_number"] = MaxTierNumber(techTreeHero);
    data["navigation_link_params"] = DictionaryRef{{"hero_type", ToText(hero.heroType)}};
    // A hero who is home but has no post gets neither "is_away" nor "is_home".
    const bool hasRoom = UserHeroExtension::IsPosted(hero);
    // `PickFirst` sets only the first condition that is met to true, so that the card shows at most one state of each
    // group.
    PickFirst(data,
              {{"is_away", UserHeroExtension::IsAway(hero)}, {"is_home", UserHeroExtension::IsHome(hero) && hasRoom}});
    // The order is the priority. A hero who is healing, has health below 1 and can level up gets
    // true for "is_healing" and false for the other four keys.
    PickFirst(data, {{"is_healing", UserHeroExtension::IsHealing(hero)},
                     {"is_stressed_out", hero.health < 1},
                     {"can_tier_up", UserHeroExtension::CanTierUp(hero)},
                     {"can_rank_up", UserHeroExtension::CanRankUp(hero)},
                     {"can_level_up", UserHeroExtension::CanUpgradeLevel(hero)}});
}

// Works with the hero type alone, because there may be no record of the hero. If table rows are
// missing, the defaults of `CardFace` remain.
void HeroWidgetDataFactory::PopulateLockedHeroCardData(const DictionaryRef& data, int heroType) {
    const Ref<Hero> techTreeHero = HeroService::GetHeroTechTree(heroType);
    CardFace face;
    if (techTreeHero) {
        face.name = HeroExtension::GetName(*techTreeHero);
        face.rarity = techTreeHero->rarity;
    }
    if (const Ref<HeroTier> firstTier = HeroService::GetHeroTier(heroType, 1)) {
        face.thumbnail = firstTier->avatarAsset;
        face.picture = firstTier->displayedAsset;
    }
    PopulateCardFace(data, face);
    data["roomy_max_tier_number"] = MaxTierNumber(techTreeHero);

    const auto shard = RewardService::GetRewardTypeDetailFactory(RewardType::HERO_SHARD).GetDetail(heroType);
    // Writes an empty value if the shard has no details, so the key is still set.
    data["shard_address"] = shard ? Value(shard->assetName) : Value();
    // The player can also have a record of a locked hero, for example because they own some of the hero's shards.
    const Ref<UserHero> hero = FindUserHero(heroType);
    const bool canHire = hero && UserHeroExtension::CanHire(*hero);
    data["can_hire"] = canHire;
    if (canHire) {
        // The card says that the hero can be hired, and doesn't show these numbers.
        PopulateShards(data, /*current=*/0, UserHeroExtension::GetRequiredShardsAtCurrentRank(*hero), /*progress=*/0);
    } else if (hero) {
        PopulateShards(data, *hero);
    } else {
        // Without a record, the requirement comes from the tables instead, with no shards
        // collected.
        PopulateShards(data, /*current=*/0, ShardsToHire(heroType), /*progress=*/0);
    }
}

// An encounter can have an empty place for a hero. Then "has_razeze" is false, level and tiers
// become 0, and the other card keys are left as they were.
void HeroWidgetDataFactory::PopulateEncounterHeroCardData(const DictionaryRef& data, const Ref<EncounterHero>& hero) {
    data["has_razeze"] = static_cast<bool>(hero);
    if (!hero) {
        data["roomy_level"] = 0;
        data["roomy_tier_number"] = 0;
        data["roomy_star_tier"] = PopulateStarLevel(0); // The stars show the hero's tier.
        data["roomy_max_tier_number"] = 0;
        return;
    }
    PopulateCardFace(data,
                     {.name = EncounterHeroExtensions::GetName(*hero),
                      .thumbnail = EncounterHeroExtensions::GetAvatarAsset(*hero),
                      .picture = EncounterHeroExtensions::GetDisplayedAsset(*hero),
                      .level = EncounterHeroExtensions::GetDisplayLevel(*hero),
                      .tier = EncounterHeroExtensions::GetDisplayTier(*hero),
                      .health = Ratio(static_cast<float>(hero->heroHealth), static_cast<float>(hero->HeroMaxHealth())),
                      .rarity = EncounterHeroExtensions::GetRarity(*hero)});
}

// Any record, even of a hero who isn't hired, leads to the normal card, and without one the locked
// card is used. Both ways fill in the shards. The keys below come last because they replace values
// of the card.
void HeroWidgetDataFactory::PopulateHeroShardReward(const DictionaryRef& data, int heroType) {
    const Ref<UserHero> hero = FindUserHero(heroType);
    if (hero) {
        PopulateShards(data, *hero);
        PopulateHeroCardData(data, *hero);
    } else {
        PopulateLockedHeroCardData(data, heroType);
    }
    const bool isHired = hero && hero->active;
    const bool canHire = hero && UserHeroExtension::CanHire(*hero);
    const bool hasShardsThatTablesRequire = hero && hero->shards >= ShardsToHire(heroType);
    // Exactly one of "is_locked", "is_new_hero" and "can_upgrade" becomes true. A hired hero who
    // can't be hired again gets "can_upgrade". If the tables require 10 shards, the record 8, and
    // the player has 9, the hero is neither locked nor new, so "can_upgrade" is true here too.
    const bool isLocked = !isHired && !canHire;
    // `CanHire` asks the hero's record, which can require fewer shards than the tables.
    const bool isNew = canHire && hasShardsThatTablesRequire;
    data["is_locked"] = isLocked;
    data["is_new_hero"] = isNew;
    data["can_upgrade"] = !isLocked && !isNew;
    // Replaces the value from `PickFirst`, which is false whenever a state of higher priority
    // applies. A healing hero who can tier up therefore has true here, next to "is_healing".
    data["can_tier_up"] = hero && UserHeroExtension::CanTierUp(*hero);
}

// If the hero isn't in the tables, nothing is written and the data keeps its former values. PvE
// heroes have their own table and power, so the same number can mean another hero there.
void HeroWidgetDataFactory::PopulateHeroPreviewData(const DictionaryRef& data, int heroType, bool isPveHero) {
    if (isPveHero) {
        if (const Ref<PveHero> pveHero = TechTreeStore::Tables().pveHeroes[heroType])
            PopulatePreview(data, pveHero->name, PveHeroExtension::GetDisplayedAsset(*pveHero),
                            WorldPveHeroStats::GetTotalInfluenceStat(heroType));
        return;
    }
    const Ref<Hero> techTreeHero = HeroExtension::GetHero(heroType);
    if (!techTreeHero)
        return;
    const Ref<UserHero> hero = FindUserHero(heroType);
    const bool isHired = hero && hero->active;
    // A hero who isn't hired is previewed with the power at tier 1 and level 1, even if the player
    // has a record of them.
    const int power = isHired ? UserHeroExtension::GetTotalInfluenceStat(*hero)
                              : UserHeroStats::GetTotalInfluenceStat(heroType, /*tier=*/1, /*level=*/1);
    PopulatePreview(data, HeroExtension::GetName(*techTreeHero), HeroExtension::GetDisplayAsset(*techTreeHero), power);
}

// Adds to the card, which must be written first. The power is a formatted text here, while
// `PopulateHeroPreviewData` writes a plain number under the same key.
void HeroWidgetDataFactory::PopulateHeroDetailData(const DictionaryRef& data, const UserHero& hero) {
    PopulateHeroCardData(data, hero);
    const Ref<HeroTier> tier = CurrentOrFirstTier(hero);
    // A hero can have another name at each tier.
    data["roomy_name_text"] = tier->name;
    data["roomy_defending"] = hero.defending;
    data["roomy_level_cap"] = tier->maxLevel;
    data["power_number"] = LocalizationUtility::FormatDecimal(UserHeroExtension::GetTotalInfluenceStat(hero));
}

void HeroWidgetDataFactory::PopulateHeroTagData(const DictionaryRef& data, const Hero& hero) {
    const ListRef tags;
    for (const std::string& tagId : hero.tags) {
        // Skips ids without a row in the tag table. The style settings are cloned, so that changes
        // to the widget's data don't reach the table.
        if (const Ref<Tag> tag = TechTreeStore::Tables().tags[tagId])
            tags.Add(DictionaryRef{{"type_tag_txt", tag->tagName}, {"tag_style_settings", tag->styleSettings.Clone()}});
    }
    data["roomy_tags_list"] = tags;
}

void HeroWidgetDataFactory::PopulateHeroStatsData(const DictionaryRef& data, const UserHero& hero) {
    // The base leaves out equipment and sources outside the hero. The difference from the full
    // stats is what the other overload shows as the bonus.
    const HeroStatValues baseStats =
        UserHeroExtension::GetAllStats(hero, /*includeEquipmentSources=*/false, /*includeNonHeroSources=*/false);
    PopulateHeroStatsData(data, baseStats, UserHeroExtension::GetAllStats(hero));
}

void HeroWidgetDataFactory::PopulateHeroStatsData(const DictionaryRef& data, const HeroStatValues& baseStats,
                                                  const HeroStatValues& statsWithBonus) {
    // The sum uses the stats with their bonuses, so that the base and total bars of an influence
    // stat share one scale. If the five totals add up to 500, a full bar stands for 200, and a
    // stat with base 80 and total 120 fills 0.4 and 0.6. The result isn't clamped: a total of 300
    // would give 1.5.
    float influence = 0;
    for (const char* stat : AbstractHeroStats::INFLUENCE_STATS)
        influence += static_cast<float>(statsWithBonus.At(stat));
    // The bar of an influence stat is full at twice the average of the five influence stats.
    const float fullInfluenceBar = influence / 2.5f;

    // The name is a `std::string` so that it can be joined with literals to form the keys, for
    // example "total_" + stat + "_number".
    for (const std::string stat : AbstractHeroStats::ALL_STATS) {
        const int base = baseStats.At(stat);
        const int total = statsWithBonus.At(stat);
        data["total_" + stat + "_number"] = StatText(total);
        data[stat + "_number"] = StatText(base);
        // A base of 80 and a total of 100 give "+20". If the total is equal or lower, the text is
        // empty and the bonus is disabled.
        data[stat + "_furniture_bonus_number"] = total > base ? "+" + StatText(total - base) : "";
        data["value_enable_" + stat + "_bonus"] = total > base;

        const bool isInfluence = std::ranges::count(AbstractHeroStats::INFLUENCE_STATS, stat) > 0;
        // Any other stat is measured against its own total: base 80 of total 100 fills 0.8, and
        // the bar with the bonus is full. If the total is 0, both bars are empty.
        const float fullBar = isInfluence ? fullInfluenceBar : static_cast<float>(total);
        data[stat + "_progress"] = Ratio(static_cast<float>(base), fullBar);
        data[stat + "_furniture_progress"] = Ratio(static_cast<float>(total), fullBar);
    }
}

// Prefers the tagline of the hero's current tier and falls back to that of tier 1, for example if
// the row for tier 3 has an empty one. The result is unset if there is no tier 1 either, but it
// can be an empty text if tier 1 has no tagline.
std::optional<std::string> HeroWidgetDataFactory::PopulateBioText(int heroType, bool isPveHero) {
    // The tables have no biographies of PvE heroes.
    if (isPveHero)
        return std::nullopt;
    const Ref<UserHero> hero = FindUserHero(heroType);
    Ref<HeroTier> tier = hero ? UserHeroExtension::GetHeroTier(*hero) : nullptr;
    if (!tier || tier->tagline.empty())
        tier = HeroService::GetHeroTier(heroType, 1);
    return tier ? std::optional(tier->tagline) : std::nullopt;
}

// Writes each key, including those that aren't picked, so no true value from an earlier call
// remains. Conditions of false, true, true become false, true, false.
void HeroWidgetDataFactory::PickFirst(const DictionaryRef& data,
                                      std::initializer_list<KeyValue<const char*, bool>> conditions) {
    bool wasPicked = false;
    for (const auto& [key, isMet] : conditions) {
        data[key] = isMet && !wasPicked;
        // Updated after the write, as otherwise the first condition that is met would rule itself
        // out.
        wasPicked |= isMet;
    }
}

} // namespace Pellory
