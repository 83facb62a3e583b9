/*
 * Works out how one hero would fare against one target, and writes the answers as widget data.
 * Populate fills a single dictionary in steps: the hero's card, the difficulty, the march time,
 * the whereabouts and the time to collect. The public queries about health, location and spare
 * time also stand on their own. Results are computed from the hero, the target and the stores on
 * each call and aren't kept, so two calls can differ if the stores change between them.
 */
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
#include "game/realm/scene/map/map_root.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "game/reports/model/encounter_utility.h"

namespace Pellory {
namespace {

// Returns null if the march is in no activity, if the activity can't be found, or if it is of
// another kind than gathering. Callers need only one null check.
Ref<Activity> GatheringActivityOf(const March& march) {
    const Ref<Activity> activity = march.InActivity() ? march.StationingActivity() : nullptr;
    return activity && activity->IsGatheringActivity() ? activity : nullptr;
}

} // namespace

MarchCandidate::HeroHealthState MarchCandidate::GetHeroHealthState() const {
    // Checked before the estimate. A hero without health would otherwise count as `TooStressed`
    // whenever any damage is expected, and the two states mean different things to callers.
    if (hero->health <= 0)
        return HeroHealthState::MaxStressed;
    return IsExpectedToFail() ? HeroHealthState::TooStressed : HeroHealthState::Healthy;
}

bool MarchCandidate::IsExpectedToFail() const {
    // A target without a PvE hero has no damage to estimate, so only a lack of health can then
    // keep the hero from being `Healthy`.
    const Ref<WorldPveHero> targetHero = target->FirstPveHero();
    if (!targetHero)
        return false;
    const Ref<EncounterConfig> config = ConfigStore::Config().pelloryEncounterConfig;
    // Each round of a fight compares one stat. The hero is expected to lose half of the rounds.
    const float roundsLost = static_cast<float>(std::size(AbstractHeroStats::INFLUENCE_STATS)) * 0.5F;
    // Assumes that the loser of a round takes the minimum damage plus that for the loss.
    const float damageRatioOfLoser = config ? config->minDamageRatio + config->lossDamageRatio : 0;
    // With four stats, two rounds are lost. At a damage of 100 and a summed ratio of 0.5, the
    // expected loss is 2 * 100 * 0.5 = 100. Without a config the ratio is 0, so no loss is
    // expected.
    const float expectedHealthLoss =
        roundsLost * static_cast<float>(WorldPveHeroExtension::GetDamage(*targetHero)) * damageRatioOfLoser;
    // The comparison is strict: at an expected loss of 100, a hero with 100 health still counts as
    // fit, and one with 99 doesn't.
    return expectedHealthLoss > static_cast<float>(hero->health);
}

bool MarchCandidate::IsAlreadyOut() const {
    return UserHeroExtension::IsAway(*hero);
}

std::optional<RealmCoordinate> MarchCandidate::GetTileToMoveFrom() const {
    const Ref<March> march = IsAlreadyOut() ? UserHeroExtension::GetMarch(*hero) : nullptr;
    // A march that is still walking has no tile to start from, so the hero can't be moved on until
    // it stations.
    if (!march || !march->IsStationing())
        return std::nullopt;
    // Asked before the idle check, because a gathering hero's tile comes from the job itself and
    // not from the march's destination.
    if (const Ref<Activity> job = GatheringActivityOf(*march))
        return RealmCoordinate{job->x, job->y};
    if (UserHeroExtension::IsIdling(*hero))
        return MarchExtension::GetDestinationCoordinate(*march);
    // Reached, for example, by a hero who is stationed in an activity other than gathering and
    // isn't idle.
    return std::nullopt;
}

bool MarchCandidate::CanTellMarchTime() const {
    // The starting point differs: the city for a hero at home, the present march for one who is
    // out. For all other heroes than those at home, a missing march means that no time can be
    // given.
    return UserHeroExtension::IsHome(*hero) ? RealmStore::Instance().UserCitySite() != nullptr
                                            : UserHeroExtension::GetMarch(*hero) != nullptr;
}

double MarchCandidate::SecondsToSpare() const {
    // The null check has to come first, because the next condition dereferences the target's
    // march. WouldMissRally reads the -1 as being late, so a rally that is past its departure
    // delay counts as missed.
    if (!target->targetMarch || !MarchExtension::IsInInitialDepartureDelay(*target->targetMarch) || !CanTellMarchTime())
        return -1; // Negative, because it can't be told that the hero would be in time.
    // Measured against the server's time, not the device's clock. If the departure is 60 seconds
    // away and the hero needs 45, the result is 15. If the hero needs 75, it is -15.
    const double secondsToDeparture =
        target->targetMarch->sourceTime - TimeSyncStore::Instance().CurrentServerTimestamp();
    return secondsToDeparture -
           UserHeroExtension::GetMarchTimeToSiteInSeconds(*hero, target->Position(), target->intent);
}

DictionaryRef MarchCandidate::GetEncounterContext(const WorldPveHero& targetHero) const {
    const Ref<Hero> heroRow = UserHeroExtension::GetHero(*hero);
    const Ref<PveHero> targetHeroRow = WorldPveHeroExtension::GetHero(targetHero);
    // The target must have a site here, since its type is read without a check. An unknown
    // building is passed on as `MapRoot::noBuilding`.
    const DictionaryRef context = EncounterUtility::GetEncounterContext(
        /*context=*/{}, {.conflictType = target->conflictType,
                         .siteType = target->site->GetSiteType(),
                         .isRally = RealmUtility::rallyIntents.Contains(target->intent),
                         .interiorId = target->interiorId.value_or(MapRoot::noBuilding)});
    // A hero who is missing from the tables contributes an empty set of tags. A hero who is sent
    // as a reinforcement isn't the main participant, which is why the intent is tested.
    return EncounterUtility::UpdateContextWithHeroes(
        context, heroRow ? heroRow->tags : EncounterUtility::Tags(),
        targetHeroRow ? targetHeroRow->tags : EncounterUtility::Tags(),
        /*targetParticipantType=*/EncounterParticipantType::PVE,
        /*isActingParticipantMain=*/!RealmUtility::reinforceIntents.Contains(target->intent));
}

void MarchCandidate::Populate(const DictionaryRef& data, const Ref<OverlayIconConfig>& icons,
                              int maxDifficultyNumber) const {
    PopulateHeroCard(data);
    PopulateDifficulty(data, maxDifficultyNumber);
    // The time is only asked for when its starting point is known. Otherwise the default text is
    // written, so the key is present either way.
    data["march_time"] = CanTellMarchTime()
                             ? UserHeroExtension::GetMarchTimeToSite(*hero, target->Position(), target->intent)
                             : RealmUtility::DEFAULT_TIME_STRING;
    PopulateWhereabouts(data, icons);
    PopulateCollectTime(data);
}

void MarchCandidate::PopulateHeroCard(const DictionaryRef& data) const {
    // Either table row can be missing. The card then falls back to "Unknown", an empty image, a
    // rarity of 0 and an empty list of tags.
    const Ref<HeroTier> tier = UserHeroExtension::GetHeroTier(*hero);
    const Ref<Hero> heroRow = UserHeroExtension::GetHero(*hero);
    data["RoomyName"] = tier ? tier->name : LocalizedString("Unknown").ToString();
    data["your_roomy_img"] = tier ? tier->displayedAsset : "";
    data["roomy_power"] = UserHeroExtension::GetTotalInfluenceStat(*hero);
    // "ActionCost" and "RoomyStaminaBar" are for other designs of this card. The present one doesn't show them.
    data["ActionCost"] = LocalizedString("Free").ToString();
    data["roomy_hp_value"] = UserHeroExtension::GetHealthPercentage(*hero);
    data["health_text"] = Format("{0}/{1}", hero->health, UserHeroExtension::GetMaxHealth(*hero));
    data["RoomyStaminaBar"] = 0.0F;
    data["roomy_level_count"] = hero->level;
    data["roomy_star_tier"] = HeroWidgetDataFactory::PopulateStarLevel(hero->heroTier);
    data["roomy_rarity"] = heroRow ? heroRow->rarity : 0;
    data["is_defender"] = hero->defending;
    data["roomy_tags_list"] = heroRow ? SiteWidgetData::TagList(heroRow->tags) : ListRef();
    data["bt_power_breakdown_params"] = ListRef{hero};
    // Shows the hero's skills of all tiers. Those that the hero doesn't have yet look locked. With `locked`, all of
    // them would.
    const ListRef abilities;
    // The factory adds its entries to the list that is passed in. Only the handle is const, not
    // the list behind it.
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, hero->heroType, hero->heroTier, hero->heroRank,
                                                       /*locked=*/false, /*getAll=*/true);
    data["roomy_ability_list"] = abilities;
    data["value_enable_ability"] = !abilities.IsEmpty();
}

void MarchCandidate::PopulateDifficulty(const DictionaryRef& data, int maxDifficultyNumber) const {
    // The hero's bonuses can depend on the building, whose id may not be known yet.
    const bool canRateDifficulty = target->intent == Intent::SOLO_PVE && target->interiorId;
    // The hero is looked up only for a solo PvE intent with a known building. A null here
    // therefore covers every reason for showing no difficulty.
    const Ref<WorldPveHero> targetHero = canRateDifficulty ? target->FirstPveHero() : nullptr;
    // Written even if there is no rating, so that the view can hide the field. The text and the
    // number are written only with a rating.
    data["enable_value_difficulty"] = targetHero != nullptr;
    if (!targetHero)
        return;
    const PveDifficulty difficulty = GetSoloPveDifficultyRating(*targetHero, maxDifficultyNumber);
    data["difficulty_txt"] = LocalizedString(difficulty.rating).ToString();
    data["difficulty_number"] = difficulty.number;
}

PveDifficulty MarchCandidate::GetSoloPveDifficultyRating(const WorldPveHero& targetHero,
                                                         int maxDifficultyNumber) const {
    // Health overrules strength: a strong hero who is badly hurt gets the highest number, and the
    // influence isn't compared at all.
    if (GetHeroHealthState() != HeroHealthState::Healthy)
        return {"Too Stressed!", maxDifficultyNumber};
    // This influence includes the bonuses that apply in this encounter. "roomy_power" on the card
    // is queried without a context, so the two numbers can differ.
    const int heroInfluence =
        UserHeroExtension::GetTotalInfluenceStat(*hero, /*includeEquipmentSources=*/true,
                                                 /*includeNonHeroSources=*/true, GetEncounterContext(targetHero));
    const int targetInfluence = WorldPveHeroExtension::GetTotalInfluenceStat(targetHero);
    // A collaborative fight is rated with the site's PvE data as well, so the site must have it.
    // Other conflicts need just the two influence values.
    if (target->conflictType == ConflictType::COLLABORATIVE)
        return PveDifficulty::GetCollabPveDifficultyRating(*target->site->Pve(), heroInfluence, targetInfluence,
                                                           maxDifficultyNumber);
    return PveDifficulty::GetAdversarialPveDifficultyRating(heroInfluence, targetInfluence, maxDifficultyNumber);
}

void MarchCandidate::PopulateWhereabouts(const DictionaryRef& data, const Ref<OverlayIconConfig>& icons) const {
    const bool isHealing = UserHeroExtension::IsHealing(*hero);
    const Ref<March> march = IsAlreadyOut() ? UserHeroExtension::GetMarch(*hero) : nullptr;
    const bool isWalking = march && !march->IsStationing();
    // Walking excludes an activity, so "is_moving" and "is_in_activity" are never both true.
    // Gathering is a special case of an activity and sets both of its flags.
    const Ref<Activity> activity = march && !isWalking && march->InActivity() ? march->StationingActivity() : nullptr;
    const Ref<Activity> gathering = activity ? GatheringActivityOf(*march) : nullptr;
    data["is_destressing"] = isHealing;
    data["is_moving"] = isWalking;
    data["is_in_activity"] = activity != nullptr;
    data["is_gathering"] = gathering != nullptr;
    // A hero who waits idle at a tile gets no bubble, because none of the three conditions holds.
    data["should_show_bubble"] = isHealing || isWalking || activity;
    const bool canMoveOn = GetTileToMoveFrom().has_value();
    const bool canSetOutFromHome = UserHeroExtension::IsHome(*hero) && !isHealing;
    // A hero can set out from the tile where they wait or gather, or from home. Healing blocks
    // only the start from home, and a walking hero fails both tests.
    data["is_razeze_available"] = canMoveOn || canSetOutFromHome;
    // Also written without a gathering job, with a null tracker, so the key is always present. The
    // resource icon below is written only for a gathering hero.
    data["gathering_timer"] = TimerWidgetPopulator::PopulateWidgetData(
        gathering ? ActivityExtension::GetActivityTimerTracker(*gathering) : nullptr);
    if (activity) {
        // A missing config and a config without a matching icon both end in an empty address.
        const auto icon = icons ? icons->GetActivityOverlayIconReference(*activity) : std::nullopt;
        data["activity_icon_address"] = icon ? icon->address : "";
    }
    if (gathering) {
        // The `level` of such an activity is the job's id in the tables.
        const Ref<ResourceNode> node = TechTreeStore::Tables().resourceNodes[gathering->level.value_or(0)];
        // The row may not exist, for instance if the activity has no level and 0 is looked up. The
        // icon is then an empty value.
        data["gathering_resource_icon"] = node ? SiteWidgetData::RewardIcon(node->rewardType, node->rewardId) : Value();
    }
}

void MarchCandidate::PopulateCollectTime(const DictionaryRef& data) const {
    // For a target that isn't a resource node, "est_collect_time" isn't written at all. The
    // default text below is for nodes whose rate is unusable.
    const Ref<ResourceNode> node = target->site ? target->site->GetResourceNode() : nullptr;
    if (!node)
        return;
    const DictionaryRef context;
    // The context narrows down which bonuses count. The biome and the building are added only if
    // they are known, the reward's type and id always.
    if (node->biomeId)
        AttributeContextUtils::AddBiomeContext(*node->biomeId, context);
    AttributeContextUtils::AddRewardTypeContext(node->rewardType, context);
    AttributeContextUtils::AddRewardIdContext(node->rewardId, context);
    if (target->interiorId)
        EncounterUtility::UpdateContextWithInteriorId(*target->interiorId, context);
    // The node's own rate is the base value, and the filter for the hero's type decides which
    // sources may change it.
    const float gatheredPerMinute =
        AttributeService::Query("gathering_rate", node->gatheringRatePerMin, context,
                                HeroAttributeUtils::GetAttributeSourceFilterFn(hero->heroType));
    // Keeps the division below from using a rate of zero or less. With 600 left and 20 gathered
    // per minute, the time is 30 minutes.
    if (gatheredPerMinute > 0) {
        const TimeSpan collectTime =
            TimeSpan::FromMinutes(static_cast<float>(target->site->RemainingAmount()) / gatheredPerMinute);
        data["est_collect_time"] = LocalizationUtility::FormatTimeSpan(collectTime);
    } else {
        data["est_collect_time"] = RealmUtility::DEFAULT_TIME_STRING;
    }
}

} // namespace Pellory
