/*
 * Keeps a looper over the player's posted heroes and turns its current hero into the values that
 * the march dialog displays. A change to heroes, healing timers or marches rebuilds the looper,
 * while paging and the selection popup only move or replace it. All these paths end in
 * UpdateWithHero, which refills the shared widgetData step by step. Some steps also save state
 * that later steps read, such as heroHealthState, so their order matters. When the player joins an
 * offensive rally, a routine repeats the update at the moment when the selected hero would become
 * too late.
 */
#include "foundation/localization/localization_utility.h"
#include "game/common/attributes/attribute_context_utils.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/records/encounter_config.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/pve_hero.h"
#include "game/heroes/ui/hero_selection_popup_populator.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_power_breakdown_populator.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/ui/march/march_selection_dialog_populator.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "game/reports/model/encounter_utility.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"

// Who is to go.

namespace Pellory {
namespace {

using Owned = UserHeroExtension;

/// Where it would start is unknown until the store has the hero's home or march.
bool CanTellMarchTime(const UserHero& hero) {
    // A hero at home starts from the player's city, and any other hero starts from the place of
    // their march, so each case needs different data.
    return Owned::IsHome(hero) ? RealmStore::Instance().UserCitySite() != nullptr : Owned::GetMarch(hero) != nullptr;
}

} // namespace

// Orders heroes by march priority, then by influence, then by hero type. The last key makes the
// order definite when two heroes tie on the first two.
int MarchSelectionDialogPopulator::MarchSelectionHeroTypeComparer::Compare(int heroTypeA, int heroTypeB) const {
    const auto rank = [this](int heroType) {
        const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
        // The influence is negated so that more of it gives a smaller key: with equal priority,
        // 500 becomes -500 and ranks before 300, which becomes -300. The priority depends on
        // targetCoordinate, so a list sorted for one target is not in order for another.
        return hero ? std::tuple(Owned::MarchPriority(*hero, targetCoordinate), -Owned::GetTotalInfluenceStat(*hero),
                                 heroType)
                    : std::tuple(Owned::MarchSelectionPriority::CANNOT_SEND, 0, heroType);
    };
    return Pellory::Compare(rank(heroTypeA), rank(heroTypeB));
}

// Routes three sources to the same handler, because whether a hero can go depends on the hero, on
// healing and on the marches already under way.
void MarchSelectionDialogPopulator::ObserveHeroes() {
    using Self = MarchSelectionDialogPopulator;
    // Dropping the old observations first means that a repeated call does not register the handler
    // twice.
    heroObservations.Clear();
    heroObservations.Observe(HeroStore::Instance().userHeroes, {this, &Self::OnUserHeroUpdate});
    heroObservations.Observe(HeroStore::Instance().heroHealingTimers, {this, &Self::OnUserHeroUpdate});
    heroObservations.Observe(RealmStore::Instance().userMarches, {this, &Self::OnUserHeroUpdate});
}

// Rebuilds the looper from the current data and tries to keep the player's choice. If the selected
// hero can no longer be sent or moved, the first hero in sorted order who can takes their place.
// If nobody can, first stays empty and the looper gets no preferred start.
void MarchSelectionDialogPopulator::OnUserHeroUpdate() {
    std::vector<int> heroTypes = HeroStoreUtils::GetPostedHeroTypes();
    Sort(heroTypes, [this](int a, int b) { return heroComparer.Compare(a, b); });

    std::optional<int> first;
    if (const Ref<UserHero> selected = GetSelectedHero(); selected && Owned::CanSendOrMoveHero(selected->heroType))
        first = selected->heroType;
    else if (const auto ready = std::ranges::find_if(heroTypes, Owned::CanSendOrMoveHero); ready != heroTypes.end())
        first = *ready;
    // The list is given away here, so first has to be a copied hero type and not an iterator into
    // the list.
    heroLooper = Looper<Ref<UserHero>>::InOrder(HeroStore::Instance().userHeroes.BackingDictionary(), first,
                                                std::move(heroTypes));
    UpdateWithHero();
}

// Returns null before the looper is built and also when it has no heroes, so callers must check
// the result.
Ref<UserHero> MarchSelectionDialogPopulator::GetSelectedHero() const {
    return heroLooper && heroLooper->GetCount() > 0 ? heroLooper->GetCurrent() : nullptr;
}

// Refreshes everything that depends on the selected hero. Without a hero only the page count and
// the send button are updated. SetHeroHealthState must come before PopulateDifficulty, whose
// rating reads heroHealthState.
void MarchSelectionDialogPopulator::UpdateWithHero() {
    const Ref<UserHero> hero = GetSelectedHero();
    widgetData["page_count"] = heroLooper ? heroLooper->GetCount() : 0;
    if (hero) {
        PopulateHeroCard(*hero);
        PopulateLocation(*hero);
        SetHeroHealthState(*hero);
        PopulateDifficulty(*hero);
        UpdateLateness(*hero);
        PopulateMarchTime(*hero);
        const bool canMoveOn = PopulateWhereabouts(*hero);
        const bool isHealing = Owned::IsHealing(*hero);
        widgetData["is_destressing"] = isHealing;
        // A hero who is away is available if they can move on from where they are. A hero at home
        // is available unless they are healing.
        widgetData["is_razeze_available"] = canMoveOn || (Owned::IsHome(*hero) && !isHealing);
        // PopulateWhereabouts clears this flag, so healing has to set it afterwards, or the bubble
        // would be lost for a healing hero at home.
        if (isHealing)
            widgetData["should_show_bubble"] = true;
        PopulateCollectTime(*hero);
        UpdateAbilities(*hero);
    }
    PopulateSendMarchButton();
    SetDirty();
}

// Fills the card from the hero and the config records. If a record is missing, the card gets a
// neutral value, such as the name "Unknown" or rarity 0, instead of keeping that of the previous
// hero.
void MarchSelectionDialogPopulator::PopulateHeroCard(const UserHero& hero) {
    const Ref<HeroTier> tier = Owned::GetHeroTier(hero);
    const Ref<Hero> record = Owned::GetHero(hero);
    widgetData["RoomyName"] = tier ? tier->name : LocalizedString("Unknown").ToString();
    widgetData["your_roomy_img"] = tier ? tier->displayedAsset : "";
    widgetData["roomy_power"] = Owned::GetTotalInfluenceStat(hero);
    widgetData["ActionCost"] = LocalizedString("Free").ToString();
    widgetData["roomy_hp_value"] = Owned::GetHealthPercentage(hero);
    widgetData["health_text"] = Format("{0}/{1}", hero.health, Owned::GetMaxHealth(hero));
    widgetData["RoomyStaminaBar"] = 0.0F;
    widgetData["roomy_level_count"] = hero.level;
    widgetData["roomy_star_tier"] = HeroWidgetDataFactory::PopulateStarLevel(hero.heroTier);
    widgetData["roomy_rarity"] = record ? record->rarity : 0;
    widgetData["is_defender"] = hero.defending;
    widgetData["roomy_tags_list"] = record ? SiteWidgetData::TagList(record->tags) : ValueList();
    // OnPowerBreakdownClicked expects the hero at index 0 of its arguments.
    widgetData["bt_power_breakdown_params"] = ValueList{&hero};
}

// Writes the best text that is known at once. For a march that is not returning, the name of the
// building is added later, when the lookup answers.
void MarchSelectionDialogPopulator::PopulateLocation(const UserHero& hero) {
    if (Owned::IsHome(hero)) {
        widgetData["current_location"] =
            (Owned::IsHealing(hero) ? LocalizedString("Destressing") : LocalizedString("At home")).ToString();
        return;
    }
    const Ref<March> march = Owned::GetMarch(hero);
    if (!march)
        return;
    const std::string description = MarchExtension::GetMarchLongDescription(*march);
    widgetData["current_location"] = description;
    if (march->Returning())
        return;
    // The answer may come after the player has paged to another hero, so the callback compares the
    // hero type that it captured with the current selection. An empty building name leaves the
    // plain description in place.
    SiteWidgetData::FetchBuildingName(MarchExtension::GetDestinationCoordinate(*march),
                                      {this, [this, description, heroType = hero.heroType](std::string building) {
                                           const Ref<UserHero> selected = GetSelectedHero();
                                           if (building.empty() || !selected || selected->heroType != heroType)
                                               return;
                                           widgetData["current_location"] =
                                               Format(LocalizedString("{0} in {1}"), description, building);
                                           // The update that began the lookup may already have
                                           // marked the view dirty and finished, so the late text
                                           // needs its own call.
                                           SetDirty();
                                       }});
}

void MarchSelectionDialogPopulator::PopulateMarchTime(const UserHero& hero) {
    const RealmCoordinate target = GetTargetCoordinate();
    widgetData["march_time"] = CanTellMarchTime(hero)
                                   ? Owned::GetMarchTimeToSite(hero, Vector3(target.x, target.y, TargetZ()), intent)
                                   : RealmUtility::DEFAULT_TIME_STRING;
}

// Returns whether a hero who is away can be sent on from their present place, which holds while
// they gather or idle. Heroes at home, on the move or in another activity without idling give
// false. currentSelectedHeroLocation is set exactly when the result is true.
bool MarchSelectionDialogPopulator::PopulateWhereabouts(const UserHero& hero) {
    // The flags are cleared before the early returns below, because widgetData still has the
    // values of the previous hero.
    for (const char* flag : {"is_gathering", "is_moving", "is_in_activity", "should_show_bubble"})
        widgetData[flag] = false;
    currentSelectedHeroLocation.reset();
    // This says only that the hero is away. It can be true even when the method returns false, for
    // example while the hero is still moving.
    movingExistingMarch = Owned::IsAway(hero);
    const Ref<March> march = movingExistingMarch ? Owned::GetMarch(hero) : nullptr;
    const Ref<Activity> activity = march && march->InActivity() ? march->StationingActivity() : nullptr;
    const Ref<Activity> work = activity && activity->IsGatheringActivity() ? activity : nullptr;
    // Written for heroes who do not gather too, so that the timer of the previous hero does not
    // stay.
    widgetData["gathering_timer"] =
        TimerWidgetPopulator::PopulateWidgetData(work ? ActivityExtension::GetActivityTimerTracker(*work) : nullptr);
    if (!march)
        return false;
    if (!march->IsStationing()) {
        widgetData["is_moving"] = true;
        widgetData["should_show_bubble"] = true;
        return false;
    }
    if (activity) {
        const auto icon = iconConfig ? iconConfig->GetActivityOverlayIconReference(*activity) : std::nullopt;
        widgetData["is_in_activity"] = true;
        widgetData["activity_icon_address"] = icon ? icon->address : "";
        widgetData["should_show_bubble"] = true;
    }
    // Gathering is handled before the idle check, because a gathering hero can be moved on without
    // being idle. The position comes from the activity itself.
    if (work) {
        const Ref<ResourceNode> node = TechTreeStore::Tables().resourceNodes[work->level.value_or(0)];
        widgetData["is_gathering"] = true;
        widgetData["gathering_resource_icon"] =
            node ? SiteWidgetData::RewardIcon(node->rewardType, node->rewardId) : Value();
        currentSelectedHeroLocation = RealmCoordinate{work->x, work->y};
        return true;
    }
    if (!Owned::IsIdling(hero))
        return false;
    currentSelectedHeroLocation = MarchExtension::GetDestinationCoordinate(*march);
    return true;
}

// Returns the opponent used for the health and difficulty estimates. Only the first entry counts,
// even if the site has several. A result that is not null also proves that targetSite and its Pve
// exist, which the difficulty code relies on.
Ref<WorldPveHero> MarchSelectionDialogPopulator::FirstPveHero() const {
    const Ref<WorldPve> pve = targetSite ? targetSite->Pve() : nullptr;
    return pve && !pve->pveHeroes.IsEmpty() ? pve->pveHeroes.begin()->value : nullptr;
}

// Starts from Healthy, so nothing carries over from the previous hero. The check for zero health
// comes last because it must override the estimate from damage.
void MarchSelectionDialogPopulator::SetHeroHealthState(const UserHero& hero) {
    heroHealthState = HeroHealthState::Healthy;
    if (const Ref<WorldPveHero> pveHero = FirstPveHero())
        SetHeroHealthStateBasedOnDamage(hero, *pveHero);
    if (hero.health <= 0)
        heroHealthState = HeroHealthState::MaxStressed;
}

// Estimates the health lost in the encounter, with one round for each influence stat. With 4
// stats, damage 100 and ratios of 0.25 and 0.25, the loss is 4 * 0.5 * 100 * 0.5 = 100. A hero
// with 99 health is then TooStressed, but one with exactly 100 is not. Without a config the loss
// is 0, so a hero with health left passes.
void MarchSelectionDialogPopulator::SetHeroHealthStateBasedOnDamage(const UserHero& hero, const WorldPveHero& pveHero) {
    const Ref<EncounterConfig> config = ConfigStore::Config().pelloryEncounterConfig;
    // A hero wins about every other round.
    const float expectedLoss = static_cast<float>(std::size(AbstractHeroStats::INFLUENCE_STATS)) * 0.5F *
                               static_cast<float>(WorldPveHeroExtension::GetDamage(pveHero)) *
                               (config ? config->minDamageRatio + config->lossDamageRatio : 0);
    if (expectedLoss > static_cast<float>(hero.health))
        heroHealthState = HeroHealthState::TooStressed;
}

void MarchSelectionDialogPopulator::PopulateDifficulty(const UserHero& hero) {
    const Ref<WorldPveHero> foe = intent == Intent::SOLO_PVE && interiorId ? FirstPveHero() : nullptr;
    // Set before the early return, so that a rating from an earlier hero or target is switched off
    // when there is no opponent to rate.
    widgetData["enable_value_difficulty"] = foe != nullptr;
    if (!foe)
        return;
    const PveDifficulty difficulty = GetSoloPveDifficultyRating(hero, *foe);
    widgetData["difficulty_txt"] = LocalizedString(difficulty.rating).ToString();
    widgetData["difficulty_number"] = difficulty.number;
}

// Needs a targetSite with a Pve, which PopulateDifficulty ensures through FirstPveHero. It also
// needs heroHealthState to be up to date for this hero.
PveDifficulty MarchSelectionDialogPopulator::GetSoloPveDifficultyRating(const UserHero& hero,
                                                                        const WorldPveHero& foe) const {
    // A hero who is not healthy gets the highest difficulty at once, however strong their
    // influence is.
    if (heroHealthState != HeroHealthState::Healthy)
        return {"Too Stressed!", maxDifficultyNumber};
    // The hero's influence is computed in the context of this encounter, so bonuses that depend on
    // tags, site or conflict type can count.
    const int own = Owned::GetTotalInfluenceStat(hero, true, true, GetEncounterContext(hero, foe));
    const int theirs = WorldPveHeroExtension::GetTotalInfluenceStat(foe);
    return conflictType == ConflictType::COLLABORATIVE
               ? PveDifficulty::GetCollabPveDifficultyRating(*targetSite->Pve(), own, theirs, maxDifficultyNumber)
               : PveDifficulty::GetAdversarialPveDifficultyRating(own, theirs, maxDifficultyNumber);
}

// Builds the context in two steps, first the site and the kind of march, then the tags of both
// heroes. A missing hero record contributes no tags. Dereferences targetSite, so it must not be
// null.
ValueDictionary MarchSelectionDialogPopulator::GetEncounterContext(const UserHero& hero,
                                                                   const WorldPveHero& targetHero) const {
    const Ref<Hero> record = Owned::GetHero(hero);
    const Ref<PveHero> target = WorldPveHeroExtension::GetHero(targetHero);
    const ValueDictionary context =
        EncounterUtility::GetEncounterContext({}, {.conflictType = conflictType,
                                                   .siteType = targetSite->GetSiteType(),
                                                   .isRally = RealmUtility::rallyIntents.Contains(intent),
                                                   .interiorId = interiorId.value_or(-1)});
    return EncounterUtility::UpdateContextWithHeroes(
        context, record ? record->tags : EncounterUtility::Tags(), target ? target->tags : EncounterUtility::Tags(),
        EncounterParticipantType::PVE, !RealmUtility::reinforceIntents.Contains(intent));
}

// Estimates how long the hero needs to gather the whole site. The biome, reward and interior go
// into the context first, because the rate is queried with it.
void MarchSelectionDialogPopulator::PopulateCollectTime(const UserHero& hero) {
    const Ref<ResourceNode> node = targetSite ? targetSite->GetResourceNode() : nullptr;
    if (!node)
        return;
    const ValueDictionary context;
    if (node->biomeId)
        AttributeContextUtils::AddBiomeContext(*node->biomeId, context);
    AttributeContextUtils::AddRewardTypeContext(node->rewardType, context);
    AttributeContextUtils::AddRewardIdContext(node->rewardId, context);
    if (interiorId)
        EncounterUtility::UpdateContextWithInteriorId(*interiorId, context);
    const float perMinute = AttributeService::Query("gathering_rate", node->gatheringRatePerMin, context,
                                                    HeroAttributeUtils::GetAttributeSourceFilterFn(hero.heroType));
    // A site of size 600 at 20 per minute takes 600 / 20 = 30 minutes. A rate of zero or less
    // gives the default text, which also avoids a division by zero.
    widgetData["est_collect_time"] = perMinute > 0 ? LocalizationUtility::FormatTimeSpan(TimeSpan::FromMinutes(
                                                         static_cast<float>(targetSite->Size()) / perMinute))
                                                   : RealmUtility::DEFAULT_TIME_STRING;
}

void MarchSelectionDialogPopulator::UpdateAbilities(const UserHero& hero) {
    const ValueList abilities;
    // The helper fills the list behind this const handle, so the emptiness check below has to come
    // after the call.
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, hero.heroType, hero.heroTier, hero.heroRank, false,
                                                       true);
    widgetData["roomy_ability_list"] = abilities;
    widgetData["value_enable_ability"] = !abilities.IsEmpty();
}

// Decides whether the hero can still reach the rally before it departs, and schedules the next
// check. If 30 seconds are left, the check runs again after 30 seconds, without any action by the
// player. Outside an offensive rally the hero is never late.
void MarchSelectionDialogPopulator::UpdateLateness(const UserHero& hero) {
    isMarchLate = false;
    if (isJoiningOffensiveRally) {
        // Stops the check planned for the previous selection, so that at most one is pending. The
        // exchange also clears the member, which stays null if the hero turns out to be late.
        StopRoutine(std::exchange(checkMarchTimeCoroutine, nullptr));
        const double spare = SecondsToSpare(hero);
        isMarchLate = spare < 0;
        if (!isMarchLate)
            checkMarchTimeCoroutine = StartRoutine(CheckMarchTime(spare));
    }
    widgetData["is_march_late"] = isMarchLate;
}

// Returns the time until departure minus the hero's travel time. With departure at 1000, a server
// time of 900 and a march of 70 seconds, 30 seconds are left. A negative result means late.
double MarchSelectionDialogPopulator::SecondsToSpare(const UserHero& hero) const {
    // If there is no rally march, its departure delay is over or the travel time is unknown, -1
    // makes the caller treat the hero as late.
    if (!targetMarch || !MarchExtension::IsInInitialDepartureDelay(*targetMarch) || !CanTellMarchTime(hero))
        return -1;
    const RealmCoordinate target = GetTargetCoordinate();
    return targetMarch->sourceTime - TimeSyncStore::Instance().CurrentServerTimestamp() -
           Owned::GetMarchTimeToSiteInSeconds(hero, Vector3(target.x, target.y, TargetZ()), intent);
}

// Runs the full update, which calls UpdateLateness again. That either marks the hero as late or
// plans another check, and the send button is refreshed with it.
Routine MarchSelectionDialogPopulator::CheckMarchTime(double seconds) {
    co_await Seconds(seconds);
    UpdateWithHero();
}

// Lets the player pick from the posted heroes, with the current one passed along if there is one.
// The choice comes back through SelectHero.
void MarchSelectionDialogPopulator::OpenHeroSelection() {
    const Ref<UserHero> selected = GetSelectedHero();
    ViewManager::Instance().PresentView(
        roomySelectPair, useDesignerData ? ValueList()
                                         : HeroSelectionPopupPopulator::BuildArgs(
                                               {this, &MarchSelectionDialogPopulator::SelectHero},
                                               selected ? std::optional(selected->heroType) : std::nullopt,
                                               HeroStoreUtils::GetPostedHeroTypes()));
}

// This looper lasts until the next OnUserHeroUpdate, which builds its own and keeps this hero
// selected only if they can be sent or moved.
void MarchSelectionDialogPopulator::SelectHero(const Ref<UserHero>& hero) {
    heroLooper = HeroService::GetHeroLooper(hero->heroType, true, true);
    UpdateWithHero();
}

// Needs an existing looper, so OnUserHeroUpdate or SelectHero must have run before. The same holds
// for MovePrevHero.
void MarchSelectionDialogPopulator::MoveNextHero() {
    heroLooper->MoveNext();
    UpdateWithHero();
}

void MarchSelectionDialogPopulator::MovePrevHero() {
    heroLooper->MovePrevious();
    UpdateWithHero();
}

void MarchSelectionDialogPopulator::OnPowerBreakdownClicked(const ValueList& args) {
    // A missing argument or one of another type becomes null, and then no popup opens.
    const Ref<UserHero> hero = args.Get(0).TryAs<Ref<UserHero>>().value_or(nullptr);
    if (hero)
        ViewManager::Instance().PresentView(
            powerBreakdownPair,
            RazezePowerBreakdownPopulator::BuildArgs(hero->heroType, true, false, hero->heroTier, hero->level));
}

void MarchSelectionDialogPopulator::OnAbilityDetail(const ValueList& args) {
    HeroWidgetDataFactory::ViewHeroAbilityPopup(args, *GetViewController(), abilityDetailView.viewAddress);
}

} // namespace Pellory
