#include "game/realm/scene/interior/multi_site_interior_pve_agent.h"

#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "game/common/characters/interior_character_agent.h"
#include "game/common/timers/timer_observations.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/world_pve.h"
#include "runtime/fields.h"
#include "runtime/random.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

Ref<WorldPve> TargetOf(const March& march) {
    const std::optional<int> pveId = march.TargetDefinitionId();
    return pveId ? TechTreeStore::Tables().pves[*pveId] : nullptr;
}

} // namespace

void MultiSiteInteriorPveAgent::SetupForSite(RealmKey key, Surroundings newSurroundings) {
    using Self = MultiSiteInteriorPveAgent;
    surroundings = newSurroundings;
    siteKey = key;
    RealmStore& store = RealmStore::Instance();
    site = store.sites.At(key);
    worldPve = site->Pve();
    const Task firstTask = BeginSiteTask();
    observations.ObserveKey(store.sites, key, {this, &Self::OnSiteUpdate});
    observations.Observe(KeyIn(store.activitiesBySite, key), {this, &Self::OnActivityUpdate});
    // The client's estimate of the server's time can be a little late. A fight then begins here some time after the
    // server has sent it, so this checks every second whether it has begun.
    const auto showFightInTime = [this] {
        if (!isShownFighting && IsFightOngoing())
            OnActivityUpdate();
    };
    observations.Observe(TimerObservations::Ticks, {this, showFightInTime});
    Appear(firstTask);
}

void MultiSiteInteriorPveAgent::SetupForMarch(RealmKey marchKey, Surroundings newSurroundings) {
    surroundings = newSurroundings;
    RealmStore& store = RealmStore::Instance();
    march = store.marches.At(marchKey);
    siteKey = march->DestinationSiteKey();
    worldPve = TargetOf(*march);
    const Task firstTask = BeginMarchTask();
    observations.ObserveKey(store.marches, marchKey, {this, &MultiSiteInteriorPveAgent::OnMarchUpdate});
    Appear(firstTask);
}

void MultiSiteInteriorPveAgent::Appear(const Task& firstTask) {
    const std::string fallback = IsCollaborative() ? FALLBACK_COLLAB_ADDRESS : FALLBACK_DRAMA_ADDRESS;
    const std::string model = worldPve ? WorldPveExtension::GetInteriorCharacterAsset(*worldPve) : "";
    agent->Setup(model.empty() ? fallback : model, firstTask, fallback);
    Fade(/*from=*/0, /*to=*/1, fadeInDuration);
}

bool MultiSiteInteriorPveAgent::IsFightOngoing() const {
    return RealmService::GetOngoingCombatActivity(*siteKey, /*excludeEndedEarly=*/false) != nullptr;
}

bool MultiSiteInteriorPveAgent::IsCollaborative() const {
    return !worldPve || worldPve->conflictType == ConflictType::COLLABORATIVE;
}

// `OnSiteUpdate` and `OnMarchUpdate` do nothing if the site or the march was removed from the store, because
// `MultiSiteInteriorAgentManager` then makes the character leave.

void MultiSiteInteriorPveAgent::OnSiteUpdate(const Ref<Site>&, const Ref<Site>& newSite) {
    if (!newSite)
        return;
    site = newSite;
    agent->UpdateTask(BeginSiteTask());
}

void MultiSiteInteriorPveAgent::OnActivityUpdate() {
    agent->UpdateTask(BeginSiteTask());
}

void MultiSiteInteriorPveAgent::OnMarchUpdate(const Ref<March>&, const Ref<March>& newMarch) {
    if (!newMarch || newMarch->DestinationSiteKey() != siteKey)
        return;
    march = newMarch;
    agent->UpdateTask(BeginMarchTask());
}

MultiSiteInteriorPveAgent::Task MultiSiteInteriorPveAgent::BeginSiteTask() {
    const bool combatAtSite = IsFightOngoing();
    const DateTime now = TimeSyncStore::Instance().CurrentServerTime();
    const bool appearsLater = site->IsInvisible() && site->stateExpiryTime;
    if (!appearsLater)
        return BeginTask(combatAtSite, /*departure=*/now, /*arrival=*/now);
    // The rival walks in during the last seconds before the site becomes visible.
    const DateTime becomesVisible = DateTime::FromUnixSeconds(*site->stateExpiryTime);
    return BeginTask(combatAtSite, becomesVisible - TimeSpan::FromSeconds(SPAWN_TIME_SECONDS), becomesVisible);
}

MultiSiteInteriorPveAgent::Task MultiSiteInteriorPveAgent::BeginMarchTask() {
    const DateTime now = TimeSyncStore::Instance().CurrentServerTime();
    if (march->InActivity() && march->TargetActivityType() == ActivityType::COMBAT)
        return BeginTask(/*combatAtSite=*/true, /*departure=*/now, /*arrival=*/now);
    const DateTime arrival = march->ArrivalDateTime();
    return BeginTask(/*combatAtSite=*/false, arrival - TimeSpan::FromSeconds(SPAWN_TIME_SECONDS), arrival);
}

MultiSiteInteriorPveAgent::Task MultiSiteInteriorPveAgent::BeginTask(bool combatAtSite, DateTime departure,
                                                                     DateTime arrival) {
    // Between these times, the rival walks from the entrance to their place.
    const auto task = New<InteriorCharacterAgentTask>();
    task->sourcePosition = surroundings.entrance;
    task->sourceDepartureTime = departure;
    task->targetPosition = surroundings.ownPlace;
    task->targetArrivalTime = arrival;
    isShownFighting = combatAtSite;
    if (combatAtSite) {
        idleOrientation.reset();
        const Vector3 towardsHero = surroundings.heroPlace - surroundings.ownPlace;
        task->targetOrientation = Quaternion::LookRotation({towardsHero.x, 0, towardsHero.z});
        task->targetAnimationType =
            IsCollaborative() ? InteriorCharacterAnimationType::Collab : InteriorCharacterAnimationType::Drama;
    } else {
        // Turns the character around the vertical axis of the interior.
        if (!idleOrientation)
            idleOrientation = surroundings.rotation * Quaternion::Euler({0, Random::Shared().Range(0.0f, 360.0f), 0});
        task->targetOrientation = idleOrientation;
    }
    return task;
}

void MultiSiteInteriorPveAgent::OnTap() {
    if (site && !site->IsInvisible())
        ViewManager::Instance().PresentView(pveViewPair, {site, /*onDismissed=*/nullptr});
}

void MultiSiteInteriorPveAgent::LeaveAndTerminate() {
    observations.Clear();
    // After this, taps on the character have no effect.
    site = nullptr;
    const auto task = New<InteriorCharacterAgentTask>();
    task->targetPosition = surroundings.entrance;
    // The rival walks out at the normal speed. `onArrival` also runs when the time is up, so the rival may fade out on
    // the way.
    task->maxTravelDurationSeconds = SPAWN_TIME_SECONDS;
    task->disableSpeedScaling = true;
    task->disableTeleportWhenTimeLimitExceeded = true;
    const auto destroy = [this] {
        TearDown();
        Node().Destroy();
    };
    task->onArrival = {this, [=, this] { Fade(/*from=*/1, /*to=*/0, fadeOutDuration, {this, destroy}); }};
    agent->UpdateTask(task);
}

void MultiSiteInteriorPveAgent::TearDown() {
    observations.Clear();
    activeTween.Kill();
    agent->TearDown();
}

void MultiSiteInteriorPveAgent::Fade(float from, float to, float seconds, Callback<> onComplete) {
    activeTween.Kill();
    agent->SetAlpha(from);
    activeTween =
        Tweens::Between(from, to, seconds, {agent, &CharacterAgent::SetAlpha}).OnComplete(std::move(onComplete));
}

void MultiSiteInteriorPveAgent::Describe(Fields<MultiSiteInteriorPveAgent>& fields) {
    using Self = MultiSiteInteriorPveAgent;
    fields.Add("agent", &Self::agent)
        .Add("pveView", &Self::pveViewPair)
        .Add("fadeInDuration", &Self::fadeInDuration)
        .Add("fadeOutDuration", &Self::fadeOutDuration);
}

const Registration multiSiteInteriorPveAgent([](TypeRegistry& types) {
    types.Add<MultiSiteInteriorPveAgent>().Method("OnTap", &MultiSiteInteriorPveAgent::OnTap);
});

} // namespace Pellory
