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
    const std::optional<int> id = march.TargetGroupId();
    return id ? TechTreeStore::Tables().pves[*id] : nullptr;
}

} // namespace

void MultiSiteInteriorPveAgent::Setup(RealmKey key, Surroundings place, bool fromSite) {
    using Self = MultiSiteInteriorPveAgent;
    surroundings = place;
    RealmStore& store = RealmStore::Instance();
    Task task;
    if (fromSite) {
        site = store.sites.At(key);
        siteKey = key;
        worldPve = site->Pve();
        task = GetSiteAgentTask();
        observations.ObserveKey(store.sites, key, {this, &Self::OnSiteUpdate});
        observations.Observe(KeyIn(store.activitiesBySite, key), {this, &Self::OnActivityUpdate});
        // Checks every second whether a fight has begun. If this device's clock is slow, the fight begins a little
        // later here than on the server.
        observations.Observe(TimerObservations::Ticks,
                             {this, [this] {
                                  if (generatedOrientation && RealmService::GetOngoingCombatActivity(*siteKey, false))
                                      OnActivityUpdate();
                              }});
    } else {
        march = store.marches.At(key);
        siteKey = march->DestinationSiteKey();
        worldPve = TargetOf(*march);
        task = GetMarchAgentTask();
        observations.ObserveKey(store.marches, key, {this, &Self::OnMarchUpdate});
    }

    const std::string fallback = IsCollaborative() ? FALLBACK_COLLAB_ADDRESS : FALLBACK_DRAMA_ADDRESS;
    const std::string model = worldPve ? WorldPveExtension::GetInteriorCharacterAsset(*worldPve) : "";
    agent->Setup(model.empty() ? fallback : model, task, fallback);
    Fade(0, 1, fadeInDuration);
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
    agent->UpdateTask(GetSiteAgentTask());
}

void MultiSiteInteriorPveAgent::OnActivityUpdate() {
    agent->UpdateTask(GetSiteAgentTask());
}

void MultiSiteInteriorPveAgent::OnMarchUpdate(const Ref<March>&, const Ref<March>& newMarch) {
    if (!newMarch || newMarch->DestinationSiteKey() != siteKey)
        return;
    march = newMarch;
    agent->UpdateTask(GetMarchAgentTask());
}

MultiSiteInteriorPveAgent::Task MultiSiteInteriorPveAgent::GetSiteAgentTask() {
    const bool combatAtSite = RealmService::GetOngoingCombatActivity(*siteKey, false) != nullptr;
    const DateTime now = TimeSyncStore::Instance().CurrentServerTime();
    if (!site->IsInvisible() || !site->stateExpiryTime)
        return GetAgentTask(combatAtSite, now, now);
    const DateTime arrival = DateTime::FromUnixSeconds(*site->stateExpiryTime);
    return GetAgentTask(combatAtSite, arrival - TimeSpan::FromSeconds(SPAWN_TIME_SECONDS), arrival);
}

MultiSiteInteriorPveAgent::Task MultiSiteInteriorPveAgent::GetMarchAgentTask() {
    const DateTime now = TimeSyncStore::Instance().CurrentServerTime();
    if (march->InActivity() && march->TargetActivityType() == ActivityType::COMBAT)
        return GetAgentTask(true, now, now);
    const DateTime arrival = march->ArrivalDateTime();
    return GetAgentTask(false, arrival - TimeSpan::FromSeconds(SPAWN_TIME_SECONDS), arrival);
}

MultiSiteInteriorPveAgent::Task MultiSiteInteriorPveAgent::GetAgentTask(bool combatAtSite, DateTime departure,
                                                                        DateTime arrival) {
    const auto task = New<InteriorCharacterAgentTask>();
    task->sourcePosition = surroundings.entrance;
    task->sourceDepartureTime = departure;
    task->targetPosition = surroundings.primary;
    task->targetArrivalTime = arrival;
    if (combatAtSite) {
        generatedOrientation.reset();
        const Vector3 way = surroundings.secondary - surroundings.primary;
        task->targetOrientation = Quaternion::LookRotation({way.x, 0, way.z});
        task->targetAnimationType =
            IsCollaborative() ? InteriorCharacterAnimationType::Collab : InteriorCharacterAnimationType::Drama;
    } else {
        if (!generatedOrientation)
            generatedOrientation =
                surroundings.rotation * Quaternion::Euler({0, Random::Shared().Range(0.0f, 360.0f), 0});
        task->targetOrientation = generatedOrientation;
    }
    return task;
}

void MultiSiteInteriorPveAgent::OnTap() {
    if (site && !site->IsInvisible())
        ViewManager::Instance().PresentView(pveViewPair, {site, nullptr});
}

void MultiSiteInteriorPveAgent::LeaveAndTerminate() {
    observations.Clear();
    // After this, taps on the character have no effect.
    site = nullptr;
    const auto task = New<InteriorCharacterAgentTask>();
    task->targetPosition = surroundings.entrance;
    task->maxTravelDurationSeconds = SPAWN_TIME_SECONDS;
    task->disableSpeedScaling = true;
    task->disableTeleportWhenTimeLimitExceeded = true;
    task->onArrival = {this, [this] {
                           Fade(1, 0, fadeOutDuration, {this, [this] {
                                                            TearDown();
                                                            Node().Destroy();
                                                        }});
                       }};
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
