/*
 * Fills the slots of a building's interior, one dictionary per slot, and keeps them current.
 * `PopulateSlots` rebuilds the list when the building or the user's requirements change, or when
 * an invisible site is due to appear. Between rebuilds, `UpdateJob` changes single slots in place,
 * after timer ticks or changes of a site's activities. Both ways end in `UpdateSlot` and share
 * `slotsBySiteKey`, which leads from a site to its dictionary. A tap on a slot sends its floor to
 * `ShowSiteInfo`, while `NavigateToSiteIfNeeded` moves the camera to the rival that the player is
 * being guided to.
 */
#include "game/realm/ui/buildings/multi_site_interior_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/timers/timer_observations.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/reward_dump.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/scene/interior/multi_site_interior_controller.h"
#include "game/realm/ui/site_config.h"
#include "game/realm/ui/ui_realm_service.h"
#include "game/research/model/requirement_store.h"
#include "runtime/fields.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/display/progress_widget.h"

namespace Pellory {
namespace {

// Marks an instanced slot that has no floor at the moment. No site may use this z, because
// `SiteAt` has to find nothing for it.
constexpr int noFloor = -1;

/// Sets how much is left at the site: of a rival's health, of a job's reward, or of a fund's capacity.
void SetRemainingRatio(const DictionaryRef& slot, float ratio) {
    slot["site_hp"] = ratio;
    slot["site_hp_progress"] = ProgressWidget::PopulateWidgetData(ratio);
}

std::string RewardIconOf(RewardType type, int id) {
    const auto detail = RewardService::GetRewardTypeDetailFactory(type).GetDetail(id);
    return detail ? detail->assetName : "";
}

// A maximum of 0 or less gives 0 instead of a division by zero. For example, 30 of 120 gives 0.25.
float RatioOrZero(double amount, double maximum) {
    return maximum > 0 ? static_cast<float>(amount / maximum) : 0;
}

/// Returns the health of the first character at a rival's site, as a share from 0 to 1.
float RivalHealthRatio(const Site& site) {
    // If the site has no hero component, or no hero is known for it, the default data leads to a
    // ratio of 0.
    const Ref<RealmComponent> hero = site.GetRealmComponent(RealmComponentType::HERO);
    const auto heroData = hero ? SiteExtension::GetPveHeroData(site).Get(hero->componentId) : WorldPveHeroData();
    return heroData.hero ? RatioOrZero(heroData.currentHealth, heroData.hero->maxHealth) : 0;
}

/// Returns how much of a job's reward nobody has gathered yet, as a share from 0 to 1.
float RemainingRewardRatio(const Site& node, const ResourceNode& definition) {
    // While somebody gathers, the amount is calculated for the present moment and rounded up, so a
    // unit that is partly gathered still counts as left. With a definition of 100 and a current
    // amount of 41.2, this gives 42 and a ratio of 0.42. Without gathering, the site's stored
    // amount is used as it is.
    const Ref<Activity> gathering = RealmService::GetOngoingGatheringActivity(node.Key(), /*excludeEndedEarly=*/true);
    const auto amountBeforeWork = static_cast<float>(node.RemainingAmount());
    const float amountNow =
        gathering ? std::ceil(ActivityExtension::GetCurrentNodeAmount(gathering, amountBeforeWork)) : amountBeforeWork;
    return RatioOrZero(amountNow, definition.amount);
}

} // namespace

void MultiSiteInteriorPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, multiSite, interiorType, zone);
    xy = multiSite->xyCoordinate;
    // The numbers of the instanced slots follow those of the permanent floors. With 3 permanent
    // floors and 2 instanced slots, they are 3 and 4, which are also their positions in the
    // finished list.
    for (int i = 0; i < instancedSiteSlotCount; ++i)
        instancedSiteSlots.Add(permanentFloorCount + i);
}

void MultiSiteInteriorPopulator::RuntimeInitialize() {
    AddCallback("show_slot_info", &MultiSiteInteriorPopulator::ShowSiteInfo);
}

void MultiSiteInteriorPopulator::StartRuntimePopulating() {
    // The building may have changed while another scene was shown, so this reads its current record.
    auto& buildings = RealmStore::Instance().sitesByCoordinateMap;
    // This may be null if the building has disappeared. `ObserveJobs` then observes nothing, and
    // `PopulateSlots` shows disabled slots.
    multiSite = buildings.Get(xy);
    observations.ObserveKey(buildings, xy, {this, &MultiSiteInteriorPopulator::OnMultiSiteUpdate});
    ObserveJobs();
    // Research can unlock sites.
    CallNowAndOnChange(&MultiSiteInteriorPopulator::PopulateSlots, RequirementStore::Instance().userRequirements);
}

void MultiSiteInteriorPopulator::StopRuntimePopulating() {
    // The observations of jobs are kept apart from the others because `ObserveJobs` replaces them
    // with each new building record, while the observation of the building itself must go on.
    jobObservations.Clear();
    scheduledRefresh.Cancel();
}

void MultiSiteInteriorPopulator::OnMultiSiteUpdate(const Ref<MultiSite>&, const Ref<MultiSite>& newBuilding) {
    // A null record is stored, too. Unlike the building preview, the interior stays open, with its
    // slots disabled.
    multiSite = newBuilding;
    ObserveJobs();
    PopulateSlots();
}

void MultiSiteInteriorPopulator::ObserveJobs() {
    // Without this, the observations of the previous record would remain, and each update would
    // add another set for the same sites.
    jobObservations.Clear();
    if (!multiSite)
        return;
    for (const auto& [z, site] : multiSite->sitesByZCoordinate) {
        // The callback keeps a copy of the key rather than the site, so `UpdateJob` looks up the
        // site's latest record each time.
        if (site->GetSiteType() == SiteType::RESOURCE_NODE)
            jobObservations.Observe(KeyIn(RealmStore::Instance().activitiesBySite, site->Key()),
                                    {this, [this, key = site->Key()] { UpdateJob(key); }});
    }
    // The remaining reward of a job falls steadily while somebody works there.
    jobObservations.Observe(TimerObservations::Ticks, {this, &MultiSiteInteriorPopulator::OnTick});
}

void MultiSiteInteriorPopulator::PopulateSlots() {
    // Drops the slots of the previous list. Otherwise `UpdateJob` could write to a dictionary that
    // is no longer shown.
    slotsBySiteKey.Clear();
    const ListRef slots;
    // The permanent floors come first. Then come the slots in `instancedSiteSlots`, which are for instanced floors. An
    // instanced floor keeps its slot until it disappears, so that the other floors stay where they are.
    for (int z = 0; z < permanentFloorCount; ++z)
        AddSlot(slots, z);

    // Assigns floors to slots first, because the list must also contain the empty slots in
    // between. If the slots are 3 and 4 and floor 10 has slot 4, slot 3 gets `noFloor` and slot 4
    // gets floor 10.
    Dictionary<int, int> instancedFloorsBySlot;
    for (const int z : multiSite ? RealmService::GetSortedZsForMultiSite(*multiSite) : std::vector<int>()) {
        if (!RealmService::IsZInstancedSite(z))
            continue;
        // A floor that gets no slot is left out of the list.
        if (const auto slot = UIRealmService::GetOrAssignSlotIndexForZ(xy, z, instancedSiteSlots))
            instancedFloorsBySlot.Set(*slot, z);
    }
    for (const int slot : instancedSiteSlots)
        AddSlot(slots, instancedFloorsBySlot.Get(slot, noFloor));

    widgetData["slot_data"] = slots;
    // Some sites in the slots may still be invisible. Updates the slots when the next of them appears.
    scheduledRefresh.Schedule(GetNextAppearance(), {this, &MultiSiteInteriorPopulator::PopulateSlots});
    SetDirty();
}

void MultiSiteInteriorPopulator::AddSlot(const ListRef& slots, int z) {
    const DictionaryRef slot = GetSlotData(z);
    slots.Add(slot);
    // An invisible site is recorded as well, although its slot is disabled, because
    // `GetNextAppearance` searches these entries for the next site to appear. The list and the map
    // refer to the same dictionary, so later changes made through the map show in the list.
    if (const Ref<Site> site = SiteAt(z))
        slotsBySiteKey.Set(site->Key(), slot);
}

DictionaryRef MultiSiteInteriorPopulator::GetSlotData(int z) const {
    // These values describe a disabled slot, and they are returned unchanged if there is no site
    // or it is still invisible. The keys are present in either case, and the floor in
    // `show_slot_info_params` is what a tap passes to `ShowSiteInfo`.
    const DictionaryRef slot{{"slot_enabled", false},
                             {"slot_type", static_cast<int>(SlotType::None)},
                             {"show_slot_info_params", ListRef{z}},
                             {"gather_icon_address", ""},
                             {"dump_icon_address", ""},
                             {"site_level_number", 0},
                             {"is_site_locked", true},
                             {"is_gathering", false},
                             {"is_instanced", false},
                             {"is_regular", true}};
    SetRemainingRatio(slot, 0);
    const Ref<Site> site = SiteAt(z);
    if (!site || site->IsInvisible())
        return slot;
    slot["slot_enabled"] = true;
    slot["slot_type"] = static_cast<int>(GetSlotType(*site));
    slot["site_level_number"] = site->SiteTypeLevel();
    slot["navigation_link_params"] = SiteExtension::GetNavigationLinkParams(*site);
    slot["is_instanced"] = RealmService::IsZInstancedSite(z);
    slot["is_regular"] = !RealmService::IsZInstancedSite(z);
    // `UpdateSlot` has no branch for a lobby, so a lobby stays unlocked by this line. For rivals,
    // jobs and funds, the level check there replaces the value.
    slot["is_site_locked"] = false;
    UpdateSlot(slot, *site);
    return slot;
}

MultiSiteInteriorPopulator::SlotType MultiSiteInteriorPopulator::GetSlotType(const Site& site) {
    switch (site.GetSiteType()) {
    case SiteType::LOBBY: return SlotType::Lobby;
    case SiteType::RESOURCE_NODE: return SlotType::ResourceNode;
    case SiteType::REWARD_DUMP: return SlotType::RewardDump;
    case SiteType::WORLD_PVE: break;
    default:
        Logging::LogError("No slot type set up for site type {0}, using 0 (None)", site.GetSiteType());
        return SlotType::None;
    }
    // Only rivals get here, and their conflict type decides between two slot types. A missing
    // definition is logged and shown as adversarial.
    const Ref<WorldPve> pve = site.Pve();
    if (!pve)
        Logging::LogError("Cannot find pve with id {0} in tech tree at site {1} {2}, using 3 (adversarial)",
                          site.TargetId(), site.CoordinateString(), site.z);
    return pve && pve->conflictType == ConflictType::COLLABORATIVE ? SlotType::Collaborative : SlotType::Adversarial;
}

// Runs for new slots and again for existing ones, so a value that can change must be written in
// both directions. `is_gathering`, for example, has to return to false when the work ends.
void MultiSiteInteriorPopulator::UpdateSlot(const DictionaryRef& slot, const Site& site) const {
    if (const Ref<WorldPve> pve = site.Pve()) {
        slot["is_site_locked"] = !WorldPveExtension::IsLevelUnlocked(*pve);
        SetRemainingRatio(slot, RivalHealthRatio(site));
    } else if (const Ref<ResourceNode> node = site.GetResourceNode()) {
        const bool isGathering =
            RealmService::GetOngoingGatheringActivity(site.Key(), /*excludeEndedEarly=*/true) != nullptr;
        slot["gather_icon_address"] = RewardIconOf(node->rewardType, node->rewardId);
        slot["is_site_locked"] = !ResourceNodeExtension::IsLevelUnlocked(*node);
        slot["is_gathering"] = isGathering;
        // `is_regular` is true if neither `is_instanced` nor `is_gathering` is. For a rival, `GetSlotData` has set it.
        slot["is_regular"] = !isGathering && !SiteExtension::IsInstanced(site);
        SetRemainingRatio(slot, RemainingRewardRatio(site, *node));
    } else if (const Ref<RewardDump> dump = site.GetRewardDump()) {
        slot["dump_icon_address"] = RewardIconOf(dump->rewardType, dump->rewardId);
        slot["is_site_locked"] = !RewardDumpExtension::IsLevelUnlocked(*dump);
        slot["is_regular"] = !SiteExtension::IsInstanced(site);
        SetRemainingRatio(
            slot, RatioOrZero(static_cast<double>(site.RemainingAmount()), static_cast<double>(dump->capacity)));
    }
}

void MultiSiteInteriorPopulator::UpdateJob(RealmKey siteKey) {
    const Ref<Site> site = RealmStore::Instance().sites.Get(siteKey);
    // The site may have left the building since the callback was set up, or its floor may have no
    // slot. In both cases there is nothing to update.
    const DictionaryRef* slot = slotsBySiteKey.Find(siteKey);
    if (!site || !slot)
        return;
    UpdateSlot(*slot, *site);
    SetDirty();
}

void MultiSiteInteriorPopulator::OnTick() {
    // `UpdateJob` changes the contents of a slot but adds and removes no entries, so it can be
    // called during this loop.
    for (const auto& [key, slot] : slotsBySiteKey) {
        if (RealmService::GetOngoingGatheringActivity(key, /*excludeEndedEarly=*/true))
            UpdateJob(key);
    }
}

// Returns the earliest time at which an invisible site in a slot appears, or nothing if none is
// waiting. With times of 500 and 300, `next` is first 500 and then 300. Sites without an expiry
// time are skipped, because nothing tells when they will appear.
std::optional<DateTime> MultiSiteInteriorPopulator::GetNextAppearance() const {
    std::optional<DateTime> next;
    for (const auto& [key, slot] : slotsBySiteKey) {
        const Ref<Site> site = RealmStore::Instance().sites.Get(key);
        if (!site || !site->IsInvisible() || !site->stateExpiryTime)
            continue;
        const DateTime appearance = DateTime::FromUnixSeconds(*site->stateExpiryTime);
        next = std::min(next.value_or(appearance), appearance);
    }
    return next;
}

Ref<Site> MultiSiteInteriorPopulator::SiteAt(int z) const {
    return multiSite ? multiSite->sitesByZCoordinate.Get(z) : nullptr;
}

void MultiSiteInteriorPopulator::ShowSiteInfo(int z) {
    const Ref<Site> site = SiteAt(z);
    if (!site)
        return Logging::Log("[MultiSiteInteriorPopulator] ({0},{1}): Cannot find site with z {2}", xy.x, xy.y, z);
    // A site type without a configured view ignores the tap. The order of the arguments matters,
    // because `LobbyPreviewPopulator` reads the interior type and the zone from the third and
    // fourth places.
    if (const std::optional<ViewLayerPair> view = siteConfig->GetViewForSite(*site))
        ViewManager::Instance().PresentView(*view, {site, /*onDismissed=*/nullptr, interiorType, zone});
}

void MultiSiteInteriorPopulator::NavigateToSiteIfNeeded() {
    NavigationController* navigation = NavigationController::TryInstance();
    if (!multiSite || !navigation)
        return;
    const Ref<NavigationHint>& hint = navigation->NavigationTarget();
    const std::optional<int> targetPveId = RealmService::GetTargetIdForNavigationHint(hint);
    const bool leadsToSite = RealmService::GetSiteTypeForNavigationHint(hint).has_value();
    // The old floor is set aside and the member cleared first, so that every early return below
    // forgets it. If guidance to the same rival starts again later, the camera moves again.
    const std::optional<int> previousZ = guidedRivalZ;
    guidedRivalZ = std::nullopt;
    if (!targetPveId || !leadsToSite)
        return;
    const auto isTarget = [&](const Ref<Site>& site) {
        // An invisible rival doesn't count as a target, because its slot is disabled.
        const Ref<WorldPve> pve = site ? site->Pve() : nullptr;
        return pve && pve->id == *targetPveId && !site->IsInvisible();
    };
    // If an earlier call has already moved the camera to this floor, this one doesn't move it.
    if (previousZ && isTarget(SiteAt(*previousZ))) {
        guidedRivalZ = previousZ;
        return;
    }
    for (const auto& [z, site] : multiSite->sitesByZCoordinate) {
        if (!isTarget(site))
            continue;
        // The first matching floor is taken, and the search ends there. It is remembered even if
        // no interior controller is active and the camera can't move.
        guidedRivalZ = z;
        // This rival may be on other floors, too. The site's id makes the guidance point to this floor.
        navigation->AddNavigationTargetParam(SiteExtension::NAVIGATION_LINK_TARGET_INSTANCE_ID_KEY,
                                             std::to_string(site->objectId));
        if (const auto interior = SceneTransitionController::GetActiveMultiSiteInteriorController())
            interior->MoveCameraToSite(z);
        return;
    }
}

void MultiSiteInteriorPopulator::Describe(Fields<MultiSiteInteriorPopulator>& fields) {
    using Self = MultiSiteInteriorPopulator;
    // The field called `interiorSpecSlotCount` sets `permanentFloorCount`. Together with
    // `instancedSiteSlotCount`, it fixes the length of the slot list.
    fields.Inherit<GenericWidgetPopulator>()
        .Add("interiorSpecSlotCount", &Self::permanentFloorCount)
        .Add("instancedSiteSlotCount", &Self::instancedSiteSlotCount)
        .Add("siteConfig", &Self::siteConfig);
}

const Registration multiSiteInteriorPopulator([](TypeRegistry& types) { types.Add<MultiSiteInteriorPopulator>(); });

} // namespace Pellory
