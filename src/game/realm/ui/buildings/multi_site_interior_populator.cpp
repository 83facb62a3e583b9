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

constexpr int noFloor = -1;

void SetShareLeft(const ValueDictionary& slot, float share) {
    slot["site_hp"] = share;
    slot["site_hp_progress"] = ProgressWidget::PopulateWidgetData(share);
}

std::string IconOf(RewardType type, int id) {
    const auto detail = RewardService::GetRewardTypeDetailFactory(type).GetDetail(id);
    return detail ? detail->assetName : "";
}

float ShareOf(double amount, double whole) {
    return whole > 0 ? static_cast<float>(amount / whole) : 0;
}

/// Returns the health of the first character at a rival's site, as a share from 0 to 1.
float HealthOf(const Site& site) {
    const Ref<RealmComponent> hero = site.GetRealmComponent(RealmComponentType::HERO);
    const auto health = hero ? SiteExtension::GetPveHeroData(site).Get(hero->componentId) : WorldPveHeroData();
    return health.hero ? ShareOf(health.currentHealth, health.hero->maxHealth) : 0;
}

/// Returns how much of a job's reward nobody has gathered yet, as a share from 0 to 1.
float RestOf(const Site& node, const ResourceNode& definition) {
    const Ref<Activity> gathering = RealmService::GetOngoingGatheringActivity(node.Key(), true);
    const auto size = static_cast<float>(node.Size());
    return ShareOf(gathering ? std::ceil(ActivityExtension::GetCurrentNodeAmount(gathering, size)) : size,
                   definition.amount);
}

} // namespace

void MultiSiteInteriorPopulator::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, multiSite, interiorType, zone);
    xy = multiSite->xyCoordinate;
    for (int i = 0; i < instancedSiteSlotCount; ++i)
        instancedSiteSlots.Add(interiorSpecSlotCount + i);
}

void MultiSiteInteriorPopulator::RuntimeInitialize() {
    AddCallback("show_slot_info", &MultiSiteInteriorPopulator::ShowSiteInfo);
}

void MultiSiteInteriorPopulator::StartRuntimePopulating() {
    // The building may have changed while another scene was shown, so this reads its current record.
    multiSite = RealmService::GetSiteAt(xy);
    observations.ObserveKey(RealmStore::Instance().sitesByCoordinateMap, xy,
                            {this, &MultiSiteInteriorPopulator::OnMultiSiteUpdate});
    ObserveNodes();
    KeepFilled(&MultiSiteInteriorPopulator::PopulateSlots, RequirementStore::Instance().userRequirements);
}

void MultiSiteInteriorPopulator::StopRuntimePopulating() {
    nodeObservations.Clear();
    refresh.Cancel();
}

void MultiSiteInteriorPopulator::OnMultiSiteUpdate(const Ref<MultiSite>&, const Ref<MultiSite>& newBuilding) {
    multiSite = newBuilding;
    ObserveNodes();
    PopulateSlots();
}

void MultiSiteInteriorPopulator::ObserveNodes() {
    nodeObservations.Clear();
    if (!multiSite)
        return;
    for (const auto& [z, site] : multiSite->sitesByZCoordinate) {
        if (site->GetSiteType() == SiteType::RESOURCE_NODE)
            nodeObservations.Observe(KeyIn(RealmStore::Instance().activitiesBySite, site->Key()),
                                     {this, [this, key = site->Key()] { OnActivitiesOnNodeUpdate(key); }});
    }
    nodeObservations.Observe(TimerObservations::Ticks, {this, &MultiSiteInteriorPopulator::OnTick});
}

void MultiSiteInteriorPopulator::PopulateSlots() {
    siteDataBySiteKey.Clear();
    const ValueList slots;
    for (int z = 0; z < interiorSpecSlotCount; ++z)
        AddSlot(slots, z);

    Dictionary<int, int> floorsBySlot;
    for (const int z : multiSite ? RealmService::GetSortedZsForMultiSite(*multiSite) : std::vector<int>()) {
        const auto slot = RealmService::IsZInstancedSite(z)
                              ? UIRealmService::GetOrAssignSlotIndexForZ(xy, z, instancedSiteSlots)
                              : std::nullopt;
        if (slot)
            floorsBySlot.Set(*slot, z);
    }
    for (const int slot : instancedSiteSlots)
        AddSlot(slots, floorsBySlot.Get(slot, noFloor));

    widgetData["slot_data"] = slots;
    refresh.Schedule(GetNextAppearance(), {this, &MultiSiteInteriorPopulator::PopulateSlots});
    SetDirty();
}

void MultiSiteInteriorPopulator::AddSlot(const ValueList& slots, int z) {
    const ValueDictionary slot = GetSlotData(z);
    slots.Add(slot);
    if (const Ref<Site> site = SiteAt(z))
        siteDataBySiteKey.Set(site->Key(), slot);
}

ValueDictionary MultiSiteInteriorPopulator::GetSlotData(int z) const {
    const ValueDictionary slot{{"slot_enabled", false},
                               {"slot_type", static_cast<int>(SlotType::None)},
                               {"show_slot_info_params", ValueList{z}},
                               {"gather_icon_address", ""},
                               {"dump_icon_address", ""},
                               {"site_level_number", 0},
                               {"is_site_locked", true},
                               {"is_gathering", false},
                               {"is_instanced", false},
                               {"is_regular", true}};
    SetShareLeft(slot, 0);
    const Ref<Site> site = SiteAt(z);
    if (!site || site->IsInvisible())
        return slot;
    slot["slot_enabled"] = true;
    slot["slot_type"] = static_cast<int>(GetSlotType(*site));
    slot["site_level_number"] = site->SiteTypeLevel();
    slot["navigation_link_params"] = SiteExtension::GetNavigationLinkParams(*site);
    slot["is_instanced"] = RealmService::IsZInstancedSite(z);
    slot["is_regular"] = !RealmService::IsZInstancedSite(z);
    slot["is_site_locked"] = false;
    UpdateSite(*site, slot);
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
    const Ref<WorldPve> pve = site.Pve();
    if (!pve)
        Logging::LogError("Cannot find pve with id {0} in tech tree at site {1} {2}, using 3 (adversarial)",
                          site.level.value_or(0), site.CoordinateString(), site.z);
    return pve && pve->conflictType == ConflictType::COLLABORATIVE ? SlotType::Collaborative : SlotType::Adversarial;
}

void MultiSiteInteriorPopulator::UpdateSite(const Site& site, const ValueDictionary& slot) const {
    if (const Ref<WorldPve> pve = site.Pve()) {
        slot["is_site_locked"] = !WorldPveExtension::IsLevelUnlocked(*pve);
        SetShareLeft(slot, HealthOf(site));
    } else if (const Ref<ResourceNode> node = site.GetResourceNode()) {
        const bool isGathering = RealmService::GetOngoingGatheringActivity(site.Key(), true) != nullptr;
        slot["gather_icon_address"] = IconOf(node->rewardType, node->rewardId);
        slot["is_site_locked"] = !ResourceNodeExtension::IsLevelUnlocked(*node);
        slot["is_gathering"] = isGathering;
        slot["is_regular"] = !isGathering && !SiteExtension::IsInstanced(site);
        SetShareLeft(slot, RestOf(site, *node));
    } else if (const Ref<RewardDump> dump = site.GetRewardDump()) {
        slot["dump_icon_address"] = IconOf(dump->rewardType, dump->rewardId);
        slot["is_site_locked"] = !RewardDumpExtension::IsLevelUnlocked(*dump);
        slot["is_regular"] = !SiteExtension::IsInstanced(site);
        SetShareLeft(slot, ShareOf(static_cast<double>(site.Size()), static_cast<double>(dump->capacity)));
    }
}

void MultiSiteInteriorPopulator::OnActivitiesOnNodeUpdate(RealmKey nodeKey) {
    const Ref<Site> node = RealmStore::Instance().sites.Get(nodeKey);
    const ValueDictionary* slot = siteDataBySiteKey.Find(nodeKey);
    if (!node || !slot)
        return;
    UpdateSite(*node, *slot);
    SetDirty();
}

void MultiSiteInteriorPopulator::OnTick() {
    for (const auto& [key, slot] : siteDataBySiteKey) {
        if (RealmService::GetOngoingGatheringActivity(key, true))
            OnActivitiesOnNodeUpdate(key);
    }
}

std::optional<DateTime> MultiSiteInteriorPopulator::GetNextAppearance() const {
    std::optional<DateTime> next;
    for (const auto& [key, slot] : siteDataBySiteKey) {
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
    if (const std::optional<ViewLayerPair> view = siteConfig->GetViewForSite(*site))
        ViewManager::Instance().PresentView(*view, {site, nullptr, interiorType, zone});
}

void MultiSiteInteriorPopulator::NavigateToSiteIfNeeded() {
    NavigationController* navigation = NavigationController::TryInstance();
    if (!multiSite || !navigation)
        return;
    const Ref<NavigationHint>& target = navigation->NavigationTarget();
    const std::optional<int> targetId = RealmService::GetTargetIdForNavigationHint(target);
    const std::optional<int> lastZ = std::exchange(targetTutorialPveZ, std::nullopt);
    if (!targetId || !RealmService::GetSiteTypeForNavigationHint(target))
        return;
    const auto isTarget = [&](const Ref<Site>& site) {
        const Ref<WorldPve> pve = site ? site->Pve() : nullptr;
        return pve && pve->id == *targetId && !site->IsInvisible();
    };
    if (lastZ && isTarget(SiteAt(*lastZ))) {
        targetTutorialPveZ = lastZ;
        return;
    }
    for (const auto& [z, site] : multiSite->sitesByZCoordinate) {
        if (!isTarget(site))
            continue;
        targetTutorialPveZ = z;
        navigation->AddNavigationTargetParam(SiteExtension::NAVIGATION_LINK_TARGET_INSTANCE_ID_KEY,
                                             std::to_string(site->objectId));
        if (const auto interior = SceneTransitionController::GetActiveMultiSiteInteriorController())
            interior->MoveCameraToSite(z);
        return;
    }
}

void MultiSiteInteriorPopulator::Describe(Fields<MultiSiteInteriorPopulator>& fields) {
    using Self = MultiSiteInteriorPopulator;
    fields.Inherit<GenericWidgetPopulator>()
        .Add("interiorSpecSlotCount", &Self::interiorSpecSlotCount)
        .Add("instancedSiteSlotCount", &Self::instancedSiteSlotCount)
        .Add("siteConfig", &Self::siteConfig);
}

const Registration multiSiteInteriorPopulator([](TypeRegistry& types) { types.Add<MultiSiteInteriorPopulator>(); });

} // namespace Pellory
