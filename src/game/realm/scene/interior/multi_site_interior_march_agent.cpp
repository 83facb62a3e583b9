/*
 * Shows the hero of one march inside a building, with a name plate and the progress of a job.
 * Observers of the march, of the building's sites and of the activities at the destination lead to
 * `GetAgentTask`, which works out a new task from the current state, and to `ShowJobProgress`,
 * which updates the widget. The task says where the hero stands or walks, when, and with which
 * animation, and `agent` carries it out. `Setup` must run before the rest, because it loads
 * `march` and the surroundings. `LeaveTo` ends the updates, lets the hero walk out and then
 * destroys the node.
 */
#include "game/realm/scene/interior/multi_site_interior_march_agent.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "foundation/logging/logging.h"
#include "game/common/characters/interior_character_agent.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/scene/interior/multi_site_interior_agent_manager.h"
#include "game/realm/ui/site_config.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using enum InteriorCharacterAnimationType;

const Quaternion FORWARD_FACING_QUATERNION = Quaternion::Euler({0, -45, 0});

// Leaves out the height, so the hero only turns about the vertical axis and doesn't tilt. From (1,
// 0, 1) to (4, 2, 1), the direction is (3, 0, 0). The places must differ in x or z, because a zero
// direction has no heading.
Quaternion GetOrientation(Vector3 current, Vector3 target) {
    return Quaternion::LookRotation({target.x - current.x, 0, target.z - current.z});
}

bool IsCollaborative(const March& march) {
    const std::optional<int> pveId = march.TargetDefinitionId();
    const Ref<WorldPve> pve = pveId ? TechTreeStore::Tables().pves[*pveId] : nullptr;
    // Without a target id or a definition this is false, and `GetPveTask` then picks `Drama` for a
    // fight.
    return pve && pve->conflictType == ConflictType::COLLABORATIVE;
}

} // namespace

void MultiSiteInteriorMarchAgent::OnCreate() {
    AbstractWidgetPopulator::OnCreate();
    // The button takes the same path as a tap on the character, so the checks in `OnTap` apply to
    // it too.
    AddCallback("on_gathering_button", &MultiSiteInteriorMarchAgent::OnTap);
}

void MultiSiteInteriorMarchAgent::OnLateUpdate() {
    AbstractWidgetPopulator::OnLateUpdate();
    // Keeps the name plate turned to the camera, even while the hero turns.
    if (surroundings.camera)
        canvasTransform->SetRotation(surroundings.camera->Node().Rotation());
}

void MultiSiteInteriorMarchAgent::Setup(RealmKey key, MultiSiteInteriorAgentManager& manager,
                                        Surroundings newSurroundings) {
    marchKey = key;
    agentManager = &manager;
    surroundings = std::move(newSurroundings);
    canvas->SetWorldCamera(surroundings.camera);
    // Must come before the observers are registered, because it loads `march`, which their
    // callbacks and `ObserveActivitiesAtSite` dereference.
    PopulateAndFadeIn();
    RealmStore& store = RealmStore::Instance();
    // Unlike `Observe`, `ObserveKey` passes the old and the new record.
    observations.ObserveKey(store.marches, marchKey, {this, &MultiSiteInteriorMarchAgent::OnMarchUpdate});
    // The sites matter for the task because the owner of a resource node decides which of the two
    // places the hero takes there.
    observations.Observe(KeyIn(store.sitesByCoordinateMap, surroundings.tile),
                         {this, &MultiSiteInteriorMarchAgent::RefreshTask});
    ObserveActivitiesAtSite();
}

void MultiSiteInteriorMarchAgent::PopulateAndFadeIn() {
    // The march must be in the store at this point, because the following lines dereference it
    // without a check.
    march = RealmStore::Instance().marches.At(marchKey);
    const Ref<Hero> hero = MarchExtension::GetPrimaryHero(*march);
    const auto model = hero ? HeroExtension::GetInteriorCharacterAsset(*hero) : std::nullopt;
    // A march without a hero, or a hero without an interior model, gets the default character.
    agent->Setup(model.value_or(CharacterAgent::DEFAULT_CHARACTER_ADDRESS), GetAgentTask());

    widgetData["player_name_text"] = march->ownerUsername;
    widgetData["player_group_name_text"] = march->ownerGroupName;
    widgetData["is_in_group"] = march->ownerGroupId.has_value();
    widgetData["is_my_razeze"] = march->OwnedByMe();
    // Must follow the texts above, because its `SetDirty` call is the one that marks them as
    // changed too.
    ShowJobProgress();
    Fade(/*from=*/0, /*to=*/1, fadeInDuration);
}

void MultiSiteInteriorMarchAgent::OnMarchUpdate(const Ref<March>&, const Ref<March>& newMarch) {
    // `newMarch` is null if the march was removed from the store. `agentManager` then makes the character leave.
    if (!newMarch)
        return;
    march = newMarch;
    // The march may have a new destination, so the observer has to move to that site. `march` must
    // already be the new record, because the site's key is read from it.
    ObserveActivitiesAtSite();
    OnActivityUpdate();
}

void MultiSiteInteriorMarchAgent::ObserveActivitiesAtSite() {
    // Each update of the march comes through here. Without this, the observers of earlier sites
    // and earlier ticks would pile up.
    siteObservation.Clear();
    if (const std::optional<RealmKey> siteKey = march->DestinationSiteKey())
        siteObservation.Observe(KeyIn(RealmStore::Instance().activitiesBySite, *siteKey),
                                {this, &MultiSiteInteriorMarchAgent::OnActivityUpdate});
    // The client's estimate of the server's time can be a little late. The work then begins here some time after the
    // server has sent it, so this checks every second whether it has begun.
    const auto showWorkInTime = [this] {
        // Reads back what the widget shows, so the ticks do nothing once the work is displayed. If
        // the march is gathering but no ongoing activity is found, the value stays false and the
        // next tick tries again.
        const bool isShownWorking = widgetData["is_gathering"].As<bool>();
        if (!isShownWorking && march->IsGathering())
            ShowJobProgress();
    };
    siteObservation.Observe(TimerObservations::Ticks, {this, showWorkInTime});
}

void MultiSiteInteriorMarchAgent::OnActivityUpdate() {
    RefreshTask();
    ShowJobProgress();
}

void MultiSiteInteriorMarchAgent::RefreshTask() {
    agent->UpdateTask(GetAgentTask());
}

void MultiSiteInteriorMarchAgent::ShowJobProgress() {
    const std::optional<RealmKey> siteKey = march->DestinationSiteKey();
    // `siteKey` is part of this condition, so it can be dereferenced below whenever the condition
    // is true.
    const bool mayBeGathering = march->InActivity() && march->IsGathering() && siteKey;
    // The activity decides everything that follows: without one there is no tracker, no job and no
    // reward, and `is_gathering` becomes false. One that ended early counts as none.
    const Ref<Activity> activity =
        mayBeGathering ? RealmService::GetOngoingGatheringActivity(*siteKey, /*excludeEndedEarly=*/true) : nullptr;
    const Ref<AbstractTimerTracker> tracker =
        activity ? TimerTrackingController::Instance().GetTracker(TimerType::REALM_ACTIVITY_RESOURCE_GATHERING,
                                                                  activity->objectId)
                 : nullptr;
    widgetData["is_gathering"] = activity != nullptr;
    widgetData["gathering_timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker);

    // The `level` of the activity is the id of the job's definition.
    const Ref<ResourceNode> job =
        activity ? TechTreeStore::Tables().resourceNodes[activity->level.value_or(0)] : nullptr;
    const auto reward =
        job ? RewardService::GetRewardTypeDetailFactory(job->rewardType).GetDetail(job->rewardId) : std::nullopt;
    if (reward)
        widgetData["gather_icon_address"] = reward->assetName;
    SetDirty();
}

MultiSiteInteriorMarchAgent::Task MultiSiteInteriorMarchAgent::GetAgentTask() const {
    const std::optional<SiteType> targetType = march->TargetType();
    const bool hasArrived = march->InSite() || march->InActivity();
    // A hero who is still on the way, or whose target has no type, gets a walking task. The type
    // of the target only matters after arrival.
    if (!hasArrived || !targetType)
        return GetMarchingTask();
    switch (*targetType) {
    case SiteType::WORLD_PVE: return GetPveTask();
    case SiteType::RESOURCE_NODE: return GetResourceNodeTask();
    case SiteType::LOBBY: return GetLobbyTask();
    // Other types of site have no task of their own, so the hero keeps the walking task even after
    // arrival.
    default: return GetMarchingTask();
    }
}

// The rival is always the host here, so the hero takes the visitor's place, whoever owns the
// march.
MultiSiteInteriorMarchAgent::Task MultiSiteInteriorMarchAgent::GetPveTask() const {
    const auto task = New<InteriorCharacterAgentTask>();
    task->maxTravelDurationSeconds = MAX_INTRA_SITE_TRAVEL_DURATION;
    const Vector3 ownPosition = VisitorPosition(), rivalPosition = HostPosition();
    task->targetPosition = ownPosition;
    // Before the fight begins, the orientation and the animation keep the defaults of the task.
    if (march->InActivity() && march->TargetActivityType() == ActivityType::COMBAT) {
        task->targetOrientation = GetOrientation(ownPosition, rivalPosition);
        task->targetAnimationType = IsCollaborative(*march) ? Collab : Drama;
    }
    return task;
}

MultiSiteInteriorMarchAgent::Task MultiSiteInteriorMarchAgent::GetResourceNodeTask() const {
    const Ref<Site> node = march->DestinationSite();
    // The owner of the node stands at the host's place, and any other hero at the visitor's. If
    // user 5 owns the node, the hero of user 5 is the host and an arriving hero of user 8 is the
    // visitor. If the site isn't found, the hero counts as a visitor.
    const bool isOwner = node && node->ownerUserId == march->ownerUserId;
    const Vector3 ownPosition = isOwner ? HostPosition() : VisitorPosition();
    const Vector3 opponentPosition = isOwner ? VisitorPosition() : HostPosition();
    const auto task = New<InteriorCharacterAgentTask>();
    task->maxTravelDurationSeconds = MAX_INTRA_SITE_TRAVEL_DURATION;
    task->targetPosition = ownPosition;
    // A fight is checked before gathering, so an owner under attack turns to the opponent instead
    // of working on. The opponent's own character calculates the same two places the other way
    // round, so the two face each other.
    if (RealmService::GetCombatInvolvingMarchAtDestination(*march)) {
        task->targetOrientation = GetOrientation(ownPosition, opponentPosition);
        task->targetAnimationType = Drama;
    } else if (isOwner) {
        task->targetOrientation = FacingForward();
        task->targetAnimationType = Gather;
    }
    return task;
}

MultiSiteInteriorMarchAgent::Task MultiSiteInteriorMarchAgent::GetLobbyTask() const {
    // Null if the lobby has no place for this march. The hero then goes to the lobby's door.
    const int* slot = agentManager->LobbySlotsByMarchKey().Find(marchKey);
    const auto task = New<InteriorCharacterAgentTask>();
    task->maxTravelDurationSeconds = MAX_INTRA_SITE_TRAVEL_DURATION;
    task->sourcePosition = surroundings.lobbyDoor; // Only a new character begins there.
    task->targetPosition = slot ? agentManager->LobbyPositions().at(*slot) : surroundings.lobbyDoor;
    // Only the first two places are for fighters. The null check must come first, because the rest
    // dereferences `slot`. A hero at `PRIMARY` faces the place `SECONDARY`, and the other way
    // round.
    const bool isFighting = slot && (*slot == LobbySlots::PRIMARY || *slot == LobbySlots::SECONDARY) &&
                            RealmService::GetCombatInvolvingMarchAtDestination(*march);
    if (isFighting) {
        const std::vector<Vector3>& places = agentManager->LobbyPositions();
        const int opponentSlot = *slot == LobbySlots::PRIMARY ? LobbySlots::SECONDARY : LobbySlots::PRIMARY;
        task->targetOrientation = GetOrientation(places.at(*slot), places.at(opponentSlot));
    } else {
        task->targetOrientation = FacingForward();
    }
    task->targetAnimationType = isFighting ? Drama : Idle;
    return task;
}

// The same march can need either walk. During the departure delay it is the way from the old place
// to the entrance, and otherwise the way to the new place.
MultiSiteInteriorMarchAgent::Task MultiSiteInteriorMarchAgent::GetMarchingTask() const {
    return MarchExtension::IsInDepartureDelay(*march) ? GetDepartureTask() : GetArrivalTask();
}

MultiSiteInteriorMarchAgent::Task MultiSiteInteriorMarchAgent::GetDepartureTask() const {
    // The hero leaves their place at `DepartureDateTime`, and the building at `SourceDateTime`.
    const auto task = New<InteriorCharacterAgentTask>();
    task->sourcePosition =
        IsFromLobby() ? surroundings.lobbyDoor : agentManager->GetPrimaryPosition(march->sourceZ, march);
    task->targetPosition = surroundings.entrance;
    // These two times set the length of the walk, so there is no `maxTravelDurationSeconds` here.
    // If they are 4 seconds apart, the hero has 4 seconds to reach the entrance.
    task->sourceDepartureTime = march->DepartureDateTime();
    task->targetArrivalTime = march->SourceDateTime();
    return task;
}

MultiSiteInteriorMarchAgent::Task MultiSiteInteriorMarchAgent::GetArrivalTask() const {
    // The hero walks inside the building between `DestinationDateTime` and `ArrivalDateTime`.
    const auto task = New<InteriorCharacterAgentTask>();
    task->sourceDepartureTime = march->DestinationDateTime();
    task->targetArrivalTime = march->ArrivalDateTime();
    const bool comesFromOutside =
        MarchExtension::GetSourceCoordinate(*march) != MarchExtension::GetDestinationCoordinate(*march);
    // If another player's hero was in this building's lobby, they come out of its door, because the lobby may have had
    // no place for them.
    const bool comesThroughLobbyDoor = IsFromLobby() && !march->OwnedByMe();
    // This must be checked first, because `IsFromLobby` is also true for the lobby of another
    // building. A hero from there uses the entrance. Another player's hero from this building's
    // lobby uses the lobby door, and a hero who moves from floor 2 to floor 4 starts at the
    // primary place of floor 2.
    if (comesFromOutside)
        task->sourcePosition = surroundings.entrance;
    else if (comesThroughLobbyDoor)
        task->sourcePosition = surroundings.lobbyDoor;
    else
        task->sourcePosition = agentManager->GetPrimaryPosition(march->sourceZ, march);

    if (march->TargetType() == SiteType::LOBBY) {
        const int* slot = agentManager->LobbySlotsByMarchKey().Find(marchKey);
        task->targetPosition = slot ? agentManager->LobbyPositions().at(*slot) : surroundings.lobbyDoor;
    } else {
        // The rival occupies the host's place, so the hero walks to the visitor's. At other sites
        // the walk ends at the host's place. On arrival at a resource node, `GetResourceNodeTask`
        // decides again and can send the hero to the visitor's place.
        task->targetPosition = march->TargetType() == SiteType::WORLD_PVE ? VisitorPosition() : HostPosition();
    }
    return task;
}

bool MultiSiteInteriorMarchAgent::IsFromLobby() const {
    return march->sourceSiteObjectType == static_cast<int>(SiteType::LOBBY);
}

// This and `VisitorPosition` ask the manager each time instead of storing the place. The march is
// passed along because another player's instanced floor has no place without it.
Vector3 MultiSiteInteriorMarchAgent::HostPosition() const {
    return agentManager->GetPrimaryPosition(march->destinationZ, march);
}

Vector3 MultiSiteInteriorMarchAgent::VisitorPosition() const {
    return agentManager->GetSecondaryPosition(march->destinationZ, march);
}

// The rotation of the surroundings is on the left, so the turn of -45 degrees is relative to it.
// If the surroundings are turned by 90 degrees about the y axis, the hero faces 45 degrees.
Quaternion MultiSiteInteriorMarchAgent::FacingForward() const {
    return surroundings.rotation * FORWARD_FACING_QUATERNION;
}

void MultiSiteInteriorMarchAgent::OnTap() {
    // `march` is null once the hero is leaving, so this check must come before the uses of it
    // below.
    const bool canBeTapped = march && march->IsStationing() && (march->HasIdleIntent() || march->IsGathering());
    if (!canBeTapped)
        return;
    // The list of visitors also shows the heroes for whom the lobby has no place.
    const bool isCrowded =
        march->OwnedByMe() ? agentManager->HasHiddenPlayerRazezes() : agentManager->HasHiddenOtherPlayerRazezes();
    if (MarchExtension::IsAtLobby(*march) && isCrowded)
        ViewManager::Instance().PresentView(visitorsViewPair,
                                            {RealmService::GetSiteAt(MarchExtension::GetDestinationCoordinate(*march)),
                                             /*onlyShowLobbyMarches=*/true});
    else if (march->IsGathering())
        OnGatheringButtonTap();
    else
        ViewManager::Instance().PresentView(miniProfileViewPair, {march});
}

void MultiSiteInteriorMarchAgent::OnGatheringButtonTap() {
    const Ref<Site> site = march->DestinationSite();
    // The site can be missing from the store or have another type while the march still counts as
    // gathering. The tap then only logs an error.
    if (site && site->GetSiteType() == SiteType::RESOURCE_NODE) {
        ViewManager::Instance().PresentView(siteConfig->resourceNodeViewPair, {site, /*onDismissed=*/nullptr});
        return;
    }
    const std::optional<RealmKey> siteKey = march->DestinationSiteKey();
    Logging::LogError("[MultiSiteInteriorMarchAgent] ({0}): Cannot find node site with key {1} at ({2},{3}, {4})",
                      marchKey, siteKey ? siteKey->ToString() : "", march->destinationX, march->destinationY,
                      march->destinationZ);
}

void MultiSiteInteriorMarchAgent::LeaveAndTerminate() {
    LeaveTo(surroundings.entrance, MAX_EXIT_TRAVEL_DURATION, /*isUnhurried=*/true);
}

void MultiSiteInteriorMarchAgent::DisappearIntoLobbyAndTerminate() {
    LeaveTo(surroundings.lobbyDoor, MAX_INTRA_SITE_TRAVEL_DURATION, /*isUnhurried=*/false);
}

void MultiSiteInteriorMarchAgent::LeaveTo(Vector3 exit, float seconds, bool isUnhurried) {
    // The observers must go before `march` is cleared, because their callbacks dereference it. An
    // update could also replace the exit task below and call the hero back.
    observations.Clear();
    siteObservation.Clear();
    // After this, taps on the character have no effect.
    march = nullptr;
    activeTween.Kill();
    const auto task = New<InteriorCharacterAgentTask>();
    task->targetPosition = exit;
    // An unhurried hero walks at the normal speed. `onArrival` also runs when the time is up, so they may fade out on
    // the way.
    task->maxTravelDurationSeconds = seconds;
    task->disableSpeedScaling = isUnhurried;
    task->disableTeleportWhenTimeLimitExceeded = isUnhurried;
    const auto destroy = [this] {
        TearDown();
        Node().Destroy();
    };
    // The steps follow one another: the walk ends, the fade starts, and only when it is complete
    // is the node destroyed. The lambda copies `destroy`, because that local variable is gone once
    // this function has returned.
    task->onArrival = {this, [=, this] { Fade(/*from=*/1, /*to=*/0, fadeOutDuration, {this, destroy}); }};
    agent->UpdateTask(task);
}

// Ends everything at once, without a walk or a fade, and can also run while the hero is leaving.
// It doesn't destroy the node, so the caller has to do that.
void MultiSiteInteriorMarchAgent::TearDown() {
    observations.Clear();
    siteObservation.Clear();
    activeTween.Kill();
    agent->TearDown();
    march = nullptr;
}

void MultiSiteInteriorMarchAgent::Fade(float from, float to, float seconds, Callback<> onComplete) {
    // Two running tweens would both set the alpha and make the character flicker, so the old one
    // ends first.
    activeTween.Kill();
    // Applies the first value right away, so that a new character isn't fully visible until the
    // first step of the tween.
    SetAlpha(from);
    activeTween = Tweens::Between(from, to, seconds, {this, &MultiSiteInteriorMarchAgent::SetAlpha})
                      .OnComplete(std::move(onComplete));
}

// The name plate and the character get the same value, so they appear and vanish together.
void MultiSiteInteriorMarchAgent::SetAlpha(float alpha) {
    uiCanvasGroup->SetAlpha(alpha);
    agent->SetAlpha(alpha);
}

// Only the parts and settings of the template are listed. The march, the manager and the
// surroundings are different for each character and come from `Setup`.
void MultiSiteInteriorMarchAgent::Describe(Fields<MultiSiteInteriorMarchAgent>& fields) {
    using Self = MultiSiteInteriorMarchAgent;
    fields.Inherit<AbstractWidgetPopulator>()
        .Add("agent", &Self::agent)
        .Add("canvasTransform", &Self::canvasTransform)
        .Add("uiCanvasGroup", &Self::uiCanvasGroup)
        .Add("canvas", &Self::canvas)
        .Add("fadeInDuration", &Self::fadeInDuration)
        .Add("fadeOutDuration", &Self::fadeOutDuration)
        .Add("miniProfile", &Self::miniProfileViewPair)
        .Add("visitors", &Self::visitorsViewPair)
        .Add("siteConfig", &Self::siteConfig);
}

const Registration multiSiteInteriorMarchAgent([](TypeRegistry& types) {
    // Also registers `OnTap` under its name with the type, separately from the widget callback
    // that `OnCreate` adds.
    types.Add<MultiSiteInteriorMarchAgent>().Method("OnTap", &MultiSiteInteriorMarchAgent::OnTap);
});

} // namespace Pellory
