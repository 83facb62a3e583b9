#include "game/realm/ui/march/march_candidate.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/attributes/attribute_context_utils.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/records/encounter_config.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/pve_hero.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "game/reports/model/encounter_utility.h"

namespace Pellory {
namespace {

using Owned = UserHeroExtension;

Ref<Activity> WorkOf(const March& march) {
    const Ref<Activity> activity = march.InActivity() ? march.StationingActivity() : nullptr;
    return activity && activity->IsGatheringActivity() ? activity : nullptr;
}

} // namespace

MarchCandidate::HeroHealthState MarchCandidate::GetHeroHealthState() const {
    if (hero->health <= 0)
        return HeroHealthState::MaxStressed;
    return IsExpectedToFail() ? HeroHealthState::TooStressed : HeroHealthState::Healthy;
}

bool MarchCandidate::IsExpectedToFail() const {
    const Ref<WorldPveHero> foe = target->FirstPveHero();
    if (!foe)
        return false;
    const Ref<EncounterConfig> config = ConfigStore::Config().pelloryEncounterConfig;
    // Each round of a fight compares one stat. The hero is expected to lose half of the rounds.
    const float expectedLoss = static_cast<float>(std::size(AbstractHeroStats::INFLUENCE_STATS)) * 0.5F *
                               static_cast<float>(WorldPveHeroExtension::GetDamage(*foe)) *
                               (config ? config->minDamageRatio + config->lossDamageRatio : 0);
    return expectedLoss > static_cast<float>(hero->health);
}

bool MarchCandidate::IsMovingExistingMarch() const {
    return Owned::IsAway(*hero);
}

std::optional<RealmCoordinate> MarchCandidate::GetCurrentLocation() const {
    const Ref<March> march = IsMovingExistingMarch() ? Owned::GetMarch(*hero) : nullptr;
    if (!march || !march->IsStationing())
        return std::nullopt;
    if (const Ref<Activity> work = WorkOf(*march))
        return RealmCoordinate{work->x, work->y};
    return Owned::IsIdling(*hero) ? std::optional(MarchExtension::GetDestinationCoordinate(*march)) : std::nullopt;
}

bool MarchCandidate::CanTellMarchTime() const {
    return Owned::IsHome(*hero) ? RealmStore::Instance().UserCitySite() != nullptr : Owned::GetMarch(*hero) != nullptr;
}

double MarchCandidate::SecondsToSpare() const {
    if (!target->march || !MarchExtension::IsInInitialDepartureDelay(*target->march) || !CanTellMarchTime())
        return -1;
    return target->march->sourceTime - TimeSyncStore::Instance().CurrentServerTimestamp() -
           Owned::GetMarchTimeToSiteInSeconds(*hero, target->Position(), target->intent);
}

ValueDictionary MarchCandidate::GetEncounterContext(const WorldPveHero& targetHero) const {
    const Ref<Hero> record = Owned::GetHero(*hero);
    const Ref<PveHero> foe = WorldPveHeroExtension::GetHero(targetHero);
    const ValueDictionary context =
        EncounterUtility::GetEncounterContext({}, {.conflictType = target->conflictType,
                                                   .siteType = target->site->GetSiteType(),
                                                   .isRally = RealmUtility::rallyIntents.Contains(target->intent),
                                                   .interiorId = target->interiorId.value_or(-1)});
    return EncounterUtility::UpdateContextWithHeroes(
        context, record ? record->tags : EncounterUtility::Tags(), foe ? foe->tags : EncounterUtility::Tags(),
        EncounterParticipantType::PVE, !RealmUtility::reinforceIntents.Contains(target->intent));
}

void MarchCandidate::Populate(const ValueDictionary& data, const Ref<OverlayIconConfig>& icons,
                              int maxDifficultyNumber) const {
    PopulateHeroCard(data);
    PopulateDifficulty(data, maxDifficultyNumber);
    data["march_time"] = CanTellMarchTime() ? Owned::GetMarchTimeToSite(*hero, target->Position(), target->intent)
                                            : RealmUtility::DEFAULT_TIME_STRING;
    PopulateWhereabouts(data, icons);
    PopulateCollectTime(data);
}

void MarchCandidate::PopulateHeroCard(const ValueDictionary& data) const {
    const Ref<HeroTier> tier = Owned::GetHeroTier(*hero);
    const Ref<Hero> record = Owned::GetHero(*hero);
    data["RoomyName"] = tier ? tier->name : LocalizedString("Unknown").ToString();
    data["your_roomy_img"] = tier ? tier->displayedAsset : "";
    data["roomy_power"] = Owned::GetTotalInfluenceStat(*hero);
    data["ActionCost"] = LocalizedString("Free").ToString();
    data["roomy_hp_value"] = Owned::GetHealthPercentage(*hero);
    data["health_text"] = Format("{0}/{1}", hero->health, Owned::GetMaxHealth(*hero));
    data["RoomyStaminaBar"] = 0.0F;
    data["roomy_level_count"] = hero->level;
    data["roomy_star_tier"] = HeroWidgetDataFactory::PopulateStarLevel(hero->heroTier);
    data["roomy_rarity"] = record ? record->rarity : 0;
    data["is_defender"] = hero->defending;
    data["roomy_tags_list"] = record ? SiteWidgetData::TagList(record->tags) : ValueList();
    data["bt_power_breakdown_params"] = ValueList{hero};
    const ValueList abilities;
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, hero->heroType, hero->heroTier, hero->heroRank, false,
                                                       true);
    data["roomy_ability_list"] = abilities;
    data["value_enable_ability"] = !abilities.IsEmpty();
}

void MarchCandidate::PopulateDifficulty(const ValueDictionary& data, int maxDifficultyNumber) const {
    const Ref<WorldPveHero> foe =
        target->intent == Intent::SOLO_PVE && target->interiorId ? target->FirstPveHero() : nullptr;
    data["enable_value_difficulty"] = foe != nullptr;
    if (!foe)
        return;
    const PveDifficulty difficulty = GetSoloPveDifficultyRating(*foe, maxDifficultyNumber);
    data["difficulty_txt"] = LocalizedString(difficulty.rating).ToString();
    data["difficulty_number"] = difficulty.number;
}

PveDifficulty MarchCandidate::GetSoloPveDifficultyRating(const WorldPveHero& foe, int maxDifficultyNumber) const {
    if (GetHeroHealthState() != HeroHealthState::Healthy)
        return {"Too Stressed!", maxDifficultyNumber};
    const int own = Owned::GetTotalInfluenceStat(*hero, true, true, GetEncounterContext(foe));
    const int theirs = WorldPveHeroExtension::GetTotalInfluenceStat(foe);
    return target->conflictType == ConflictType::COLLABORATIVE
               ? PveDifficulty::GetCollabPveDifficultyRating(*target->site->Pve(), own, theirs, maxDifficultyNumber)
               : PveDifficulty::GetAdversarialPveDifficultyRating(own, theirs, maxDifficultyNumber);
}

void MarchCandidate::PopulateWhereabouts(const ValueDictionary& data, const Ref<OverlayIconConfig>& icons) const {
    const bool isHealing = Owned::IsHealing(*hero);
    const Ref<March> march = IsMovingExistingMarch() ? Owned::GetMarch(*hero) : nullptr;
    const bool isMoving = march && !march->IsStationing();
    const Ref<Activity> activity = march && !isMoving && march->InActivity() ? march->StationingActivity() : nullptr;
    const Ref<Activity> work = activity ? WorkOf(*march) : nullptr;
    data["is_destressing"] = isHealing;
    data["is_moving"] = isMoving;
    data["is_in_activity"] = activity != nullptr;
    data["is_gathering"] = work != nullptr;
    data["should_show_bubble"] = isHealing || isMoving || activity;
    data["is_razeze_available"] = GetCurrentLocation() || (Owned::IsHome(*hero) && !isHealing);
    data["gathering_timer"] =
        TimerWidgetPopulator::PopulateWidgetData(work ? ActivityExtension::GetActivityTimerTracker(*work) : nullptr);
    if (activity) {
        const auto icon = icons ? icons->GetActivityOverlayIconReference(*activity) : std::nullopt;
        data["activity_icon_address"] = icon ? icon->address : "";
    }
    if (work) {
        const Ref<ResourceNode> node = TechTreeStore::Tables().resourceNodes[work->level.value_or(0)];
        data["gathering_resource_icon"] = node ? SiteWidgetData::RewardIcon(node->rewardType, node->rewardId) : Value();
    }
}

void MarchCandidate::PopulateCollectTime(const ValueDictionary& data) const {
    const Ref<ResourceNode> node = target->site ? target->site->GetResourceNode() : nullptr;
    if (!node)
        return;
    const ValueDictionary context;
    if (node->biomeId)
        AttributeContextUtils::AddBiomeContext(*node->biomeId, context);
    AttributeContextUtils::AddRewardTypeContext(node->rewardType, context);
    AttributeContextUtils::AddRewardIdContext(node->rewardId, context);
    if (target->interiorId)
        EncounterUtility::UpdateContextWithInteriorId(*target->interiorId, context);
    const float perMinute = AttributeService::Query("gathering_rate", node->gatheringRatePerMin, context,
                                                    HeroAttributeUtils::GetAttributeSourceFilterFn(hero->heroType));
    data["est_collect_time"] = perMinute > 0 ? LocalizationUtility::FormatTimeSpan(TimeSpan::FromMinutes(
                                                   static_cast<float>(target->site->Size()) / perMinute))
                                             : RealmUtility::DEFAULT_TIME_STRING;
}

} // namespace Pellory
