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

using Owned = UserHeroExtension;

/// The values that every kind of hero card shows.
struct CardFace {
    std::optional<std::string> name;
    std::string thumbnail;
    std::string picture;
    int level = 1;
    int tier = 0;
    int stars = 1;
    float health = 1;
    std::optional<int> rarity;
};

void PopulateFace(const ValueDictionary& data, const CardFace& face) {
    data["razeze_name_text"] = face.name;
    data["roomy_thumbnail_address"] = face.thumbnail;
    data["roomy_thumbnail_img"] = face.thumbnail;
    data["roomy_img_address"] = face.picture;
    data["roomy_level_number"] = face.level;
    data["roomy_level"] = face.level;
    data["roomy_tier_number"] = face.tier;
    data["roomy_star_tier"] = HeroWidgetDataFactory::PopulateStarLevel(face.stars);
    data["roomy_rarity_frame_img"] = "Roomy_rarity_frame";
    data["roomy_stress_level"] = face.health;
    data["roomy_stamina_level"] = 0;
    data["razeze_rarity"] = face.rarity;
}

int MaxTierNumber(const Ref<Hero>& hero) {
    const Ref<HeroTier> tier = hero ? HeroExtension::GetMaxTier(*hero) : nullptr;
    return tier ? tier->heroTier : 1;
}

Ref<UserHero> FindUserHero(int heroType) {
    return HeroStore::Instance().userHeroes.Get(heroType);
}

int ShardsToHire(int heroType) {
    return HeroService::GetShardsRequiredForRank(heroType, 1).value_or(0);
}

void PopulateShards(const ValueDictionary& data, int current, int required, float progress) {
    data["current_shards_number"] = current;
    data["required_shards_number"] = required;
    data["shards_progress"] = progress;
}

void PopulateShards(const ValueDictionary& data, const UserHero& hero) {
    PopulateShards(data, Owned::GetShardsAtCurrentRank(hero), Owned::GetRequiredShardsAtCurrentRank(hero),
                   Owned::GetShardsProgress(hero));
}

void PopulatePreview(const ValueDictionary& data, const std::string& name, const Value& picture, int power) {
    data["roomy_name_text"] = name;
    data["roomy_img_address"] = picture;
    data["power_number"] = power;
}

float Share(float part, float whole) {
    return whole == 0 ? 0 : part / whole;
}

std::string StatText(int value) {
    return LocalizationUtility::FormatDouble(value, true, true);
}

} // namespace

Ref<HeroTier> HeroWidgetDataFactory::TierToShow(const UserHero& hero) {
    const Ref<HeroTier> tier = Owned::GetHeroTier(hero);
    return tier ? tier : HeroService::GetHeroTier(hero.heroType, 1);
}

void HeroWidgetDataFactory::PopulateHeroCardData(const ValueDictionary& data, const UserHero& hero) {
    const Ref<Hero> record = Owned::GetHeroTechTree(hero);
    const Ref<HeroTier> tier = TierToShow(hero);
    PopulateFace(data, {.name = HeroExtension::GetName(*record),
                        .thumbnail = tier->avatarAsset,
                        .picture = tier->displayedAsset,
                        .level = hero.level,
                        .tier = hero.heroTier,
                        .stars = hero.heroTier,
                        .health = Owned::GetHealthPercentage(hero),
                        .rarity = record->rarity});
    const std::string background = HeroExtension::GetBackgroundAsset(*record);
    data["razeze_background_address"] =
        background.empty() ? ReplaceAll(tier->displayedAsset, "Full", "Background") : background;
    data["roomy_max_tier_number"] = MaxTierNumber(record);
    data["navigation_link_params"] = ValueDictionary{{"hero_type", ToText(hero.heroType)}};
    PickFirst(data, {{"is_away", Owned::IsAway(hero)}, {"is_home", Owned::IsHome(hero) && Owned::IsPosted(hero)}});
    PickFirst(data, {{"is_healing", Owned::IsHealing(hero)},
                     {"is_stressed_out", hero.health < 1},
                     {"can_tier_up", Owned::CanTierUp(hero)},
                     {"can_rank_up", Owned::CanRankUp(hero)},
                     {"can_level_up", Owned::CanUpgradeLevel(hero)}});
}

void HeroWidgetDataFactory::PopulateLockedHeroCardData(const ValueDictionary& data, int heroType) {
    const Ref<Hero> record = HeroService::GetHeroTechTree(heroType);
    CardFace face;
    if (record) {
        face.name = HeroExtension::GetName(*record);
        face.rarity = record->rarity;
    }
    if (const Ref<HeroTier> firstTier = HeroService::GetHeroTier(heroType, 1)) {
        face.thumbnail = firstTier->avatarAsset;
        face.picture = firstTier->displayedAsset;
    }
    PopulateFace(data, face);
    data["roomy_max_tier_number"] = MaxTierNumber(record);

    const auto shard = RewardService::GetRewardTypeDetailFactory(RewardType::HERO_SHARD).GetDetail(heroType);
    data["shard_address"] = shard ? Value(shard->assetName) : Value();
    const Ref<UserHero> hero = FindUserHero(heroType);
    const bool canHire = hero && Owned::CanHire(*hero);
    data["can_hire"] = canHire;
    if (hero && !canHire)
        PopulateShards(data, *hero);
    else
        PopulateShards(data, 0, hero ? Owned::GetRequiredShardsAtCurrentRank(*hero) : ShardsToHire(heroType), 0);
}

void HeroWidgetDataFactory::PopulateEncounterHeroCardData(const ValueDictionary& data, const Ref<EncounterHero>& hero) {
    data["has_razeze"] = static_cast<bool>(hero);
    if (!hero) {
        data["roomy_level"] = 0;
        data["roomy_tier_number"] = 0;
        data["roomy_star_tier"] = PopulateStarLevel(0);
        data["roomy_max_tier_number"] = 0;
        return;
    }
    const int tier = EncounterHeroExtensions::GetDisplayTier(*hero);
    PopulateFace(data,
                 {.name = EncounterHeroExtensions::GetName(*hero),
                  .thumbnail = EncounterHeroExtensions::GetAvatarAsset(*hero),
                  .picture = EncounterHeroExtensions::GetDisplayedAsset(*hero),
                  .level = EncounterHeroExtensions::GetDisplayLevel(*hero),
                  .tier = tier,
                  .stars = tier,
                  .health = Share(static_cast<float>(hero->heroHealth), static_cast<float>(hero->HeroMaxHealth())),
                  .rarity = EncounterHeroExtensions::GetRarity(*hero)});
}

void HeroWidgetDataFactory::PopulateHeroShardReward(const ValueDictionary& data, int heroType) {
    const Ref<UserHero> hero = FindUserHero(heroType);
    if (hero) {
        PopulateShards(data, *hero);
        PopulateHeroCardData(data, *hero);
    } else {
        PopulateLockedHeroCardData(data, heroType);
    }
    const bool isHired = hero && hero->active;
    const bool canHire = hero && Owned::CanHire(*hero);
    const bool isNew = canHire && hero->shards >= ShardsToHire(heroType);
    data["is_locked"] = !isHired && !canHire;
    data["is_new_hero"] = isNew;
    data["can_upgrade"] = isHired || (canHire && !isNew);
    data["can_tier_up"] = hero && Owned::CanTierUp(*hero);
}

void HeroWidgetDataFactory::PopulateHeroPreviewData(const ValueDictionary& data, int heroType, bool isPveHero) {
    if (isPveHero) {
        if (const Ref<PveHero> record = TechTreeStore::Tables().pveHeroes[heroType])
            PopulatePreview(data, record->name, PveHeroExtension::GetDisplayedAsset(*record),
                            WorldPveHeroStats::GetTotalInfluenceStat(heroType));
        return;
    }
    const Ref<Hero> record = HeroExtension::GetHero(heroType);
    if (!record)
        return;
    const Ref<UserHero> hero = FindUserHero(heroType);
    PopulatePreview(data, HeroExtension::GetName(*record), HeroExtension::GetDisplayAsset(*record),
                    hero && hero->active ? Owned::GetTotalInfluenceStat(*hero)
                                         : UserHeroStats::GetTotalInfluenceStat(heroType, 1, 1));
}

void HeroWidgetDataFactory::PopulateHeroDetailData(const ValueDictionary& data, const UserHero& hero) {
    PopulateHeroCardData(data, hero);
    const Ref<HeroTier> tier = TierToShow(hero);
    data["roomy_name_text"] = tier->name;
    data["roomy_defending"] = hero.defending;
    data["roomy_level_cap"] = tier->maxLevel;
    data["power_number"] = LocalizationUtility::FormatDecimal(Owned::GetTotalInfluenceStat(hero));
}

void HeroWidgetDataFactory::PopulateHeroTagData(const ValueDictionary& data, const Hero& hero) {
    const ValueList tags;
    for (const std::string& tagId : hero.tags) {
        if (const Ref<Tag> tag = TechTreeStore::Tables().tags[tagId])
            tags.Add(
                ValueDictionary{{"type_tag_txt", tag->tagName}, {"tag_style_settings", tag->styleSettings.Clone()}});
    }
    data["roomy_tags_list"] = tags;
}

void HeroWidgetDataFactory::PopulateHeroStatsData(const ValueDictionary& data, const UserHero& hero) {
    PopulateHeroStatsData(data, Owned::GetAllStats(hero, false, false), Owned::GetAllStats(hero));
}

void HeroWidgetDataFactory::PopulateHeroStatsData(const ValueDictionary& data, const HeroStatValues& baseStats,
                                                  const HeroStatValues& statsWithBonus) {
    float influence = 0;
    for (const char* stat : AbstractHeroStats::INFLUENCE_STATS)
        influence += static_cast<float>(statsWithBonus.At(stat));
    // The bar of an influence stat is full at twice the average of the five influence stats.
    const float fullBar = influence / 2.5f;

    for (const std::string stat : AbstractHeroStats::ALL_STATS) {
        const int base = baseStats.At(stat);
        const int total = statsWithBonus.At(stat);
        data["total_" + stat + "_number"] = StatText(total);
        data[stat + "_number"] = StatText(base);
        data[stat + "_furniture_bonus_number"] = total > base ? "+" + StatText(total - base) : "";
        data["value_enable_" + stat + "_bonus"] = total > base;

        const bool isInfluence = std::ranges::count(AbstractHeroStats::INFLUENCE_STATS, stat) > 0;
        const float whole = isInfluence ? fullBar : static_cast<float>(total);
        data[stat + "_progress"] = Share(static_cast<float>(base), whole);
        data[stat + "_furniture_progress"] = Share(static_cast<float>(total), whole);
    }
}

std::optional<std::string> HeroWidgetDataFactory::PopulateBioText(int heroType, bool isPveHero) {
    if (isPveHero)
        return std::nullopt;
    const Ref<UserHero> hero = FindUserHero(heroType);
    Ref<HeroTier> tier = hero ? Owned::GetHeroTier(*hero) : nullptr;
    if (!tier || tier->tagline.empty())
        tier = HeroService::GetHeroTier(heroType, 1);
    return tier ? std::optional(tier->tagline) : std::nullopt;
}

void HeroWidgetDataFactory::PickFirst(const ValueDictionary& data,
                                      std::initializer_list<KeyValue<const char*, bool>> conditions) {
    bool picked = false;
    for (const auto& [key, holds] : conditions) {
        data[key] = holds && !picked;
        picked |= holds;
    }
}

} // namespace Pellory
