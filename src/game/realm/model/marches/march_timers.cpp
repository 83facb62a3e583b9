#include "game/realm/model/marches/march_timers.h"

#include "game/core/stores/time_sync_store.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

using enum TimerType;

constexpr int UNKNOWN_DURATION = AbstractTimerTracker::NON_ZERO_NUMBER;

std::vector<TimerType> MarchTimerTypes() {
    std::vector<TimerType> types = MarchTimerTrackerManager::marchTypeToTimerType.Values();
    types.insert(types.begin(), REALM_MARCH_DELAY);
    return types;
}

bool CanBeDelayed(const March& march) {
    const std::optional<Intent> intent = march.GetIntent();
    return march.TargetsWonder() || (intent && RealmUtility::rallyIntents.Contains(*intent));
}

Ref<March> MarchOfTracker(const TimerTrackerMap& trackers, int64_t id) {
    const auto tracker = trackers.Get(id).As<MarchTimerTracker>();
    return tracker ? tracker->Model() : nullptr;
}

} // namespace

MarchTimerTracker::MarchTimerTracker(int64_t id, TimerType timerType, Ref<March> march)
    : TimerTrackerOf(id, timerType, std::move(march), {.canBeSpedUp = true}) {}

int MarchTimerTracker::GetDuration() const {
    if (!model)
        return UNKNOWN_DURATION;
    // A rally waits from `departureTime` until `sourceTime`. This time isn't included, because it has its own tracker.
    if (model->IsRallyInitiator() && model->HasDepartureDelay() && !model->Returning())
        return SecondsBetween(model->sourceTime, model->arrivalTime);
    // The duration is that of the trip, even after the arrival. But while the march waits in a lobby, it is 0.
    if (model->InSite() && model->stationingObjectType == static_cast<int>(SiteType::LOBBY))
        return 0;
    return SecondsBetween(model->departureTime, model->arrivalTime);
}

int MarchTimerTracker::GetTimeRemaining() const {
    if (!IsIndefinite())
        return TimerTrackerOf::GetTimeRemaining();
    // A stationed march has already arrived, so its timer counts up from the arrival.
    return SaturatingCast<int>(std::trunc(TimeSyncStore::Instance().CurrentServerTimestamp()) - model->arrivalTime);
}

bool MarchTimerTracker::ShouldNotifyTickObservers(TimerState timerState) const {
    return timerState == TimerState::STATE_INDEFINITE || TimerTrackerOf::ShouldNotifyTickObservers(timerState);
}

const Dictionary<MarchType, TimerType> MarchTimerTrackerManager::marchTypeToTimerType{
    {MarchType::USER_SCOUTING, REALM_USER_MARCH_SCOUTING},
    {MarchType::USER_CASTING, REALM_USER_MARCH_CASTING},
    {MarchType::USER_RESOURCE, REALM_USER_MARCH_RESOURCE},
    {MarchType::USER_OFFENSIVE_DYNAMIC, REALM_USER_MARCH_OFFENSIVE_DYNAMIC},
    {MarchType::USER_REUSABLE, REALM_USER_MARCH_REUSABLE},
    {MarchType::PVE_OFFENSIVE_STATIC, REALM_PVE_MARCH_OFFENSIVE_STATIC},
    {MarchType::PVE_OFFENSIVE_DYNAMIC, REALM_PVE_MARCH_OFFENSIVE_DYNAMIC}};

MarchTimerTrackerManager::MarchTimerTrackerManager() : RealmTimerTrackerManager(MarchTimerTypes()) {}

void MarchTimerTrackerManager::StartObserving() {
    observations.ObserveDiff(RealmStore::Instance().marches, {this, &MarchTimerTrackerManager::OnMarchUpdate});
    ObservePauses();
}

void MarchTimerTrackerManager::RefreshTimers() {
    OnMarchUpdate(RealmStore::Instance().marches);
}

Ref<AbstractTimerTracker> MarchTimerTrackerManager::InstantiateTracker(const Ref<Object>& model, TimerType timerType,
                                                                       int64_t id) {
    // Null if other code, such as a screen, has requested a tracker that the manager doesn't have. A
    // `MarchTimerTracker` can exist without a march.
    const Ref<March> march = model.As<March>();
    if (timerType != REALM_MARCH_DELAY)
        return New<MarchTimerTracker>(id, timerType, march);
    if (!march || !march->HasDepartureDelay() || march->Returning() || march->StartedMarching())
        return nullptr;
    return New<MarchDepartureDelayTimerTracker>(id, timerType, march);
}

void MarchTimerTrackerManager::OnRealmStorePaused() {
    HashSet<int64_t> ownIds;
    for (const auto& [key, march] : RealmStore::Instance().userMarches)
        ownIds.Add(key.objectId);

    // The other players' marches can change unnoticed during the pause, so the manager forgets their trackers. It
    // neither ends them nor notifies observers, because the marches are still in the store, and a screen may show them.
    const bool hasOpenedTransaction = managerTrx.BeginTransaction();
    for (const TimerType timerType : ManagedTimerTypes()) {
        for (const int64_t id : Trackers(timerType).Keys()) {
            if (!ownIds.Contains(id))
                Trackers(timerType).Remove(id);
        }
    }
    if (hasOpenedTransaction)
        managerTrx.CommitTransaction(/*fake=*/true);
}

void MarchTimerTrackerManager::OnRealmStoreResumed() {
    const RealmStore& store = RealmStore::Instance();
    const TransactionScope transaction(managerTrx);
    for (const auto& [marchType, timerType] : marchTypeToTimerType) {
        for (const int64_t id : Trackers(timerType).Keys()) {
            if (!store.marches.Contains({marchType, id})) {
                // A rally also has a timer that ends when it sets out.
                RemoveTracker(REALM_MARCH_DELAY, id);
                RemoveTracker(timerType, id);
            }
        }
    }
    for (const Ref<March>& march : store.marches.Values())
        UpdateOrCreateTracker(march);
}

void MarchTimerTrackerManager::OnMarchUpdate(const Dictionary<RealmKey, Ref<March>>& diff) {
    const RealmStore& store = RealmStore::Instance();
    const TransactionScope transaction(managerTrx);
    for (const auto& [key, previous] : diff) {
        const Ref<March> current = store.marches.Get(key);
        // `previous` is null if the march is new, and `current` is null if it has been removed. A new march can have an
        // outdated tracker, too, because `GetTracker` may have created one without the march.
        if (const Ref<March> knownMarch = previous ? previous : current)
            DropOutdatedTrackers(*knownMarch, current);
    }
    MarkTimerTypesAsAvailable();
    for (const auto& [key, previous] : diff) {
        if (const Ref<March> current = store.marches.Get(key))
            UpdateOrCreateTracker(current);
    }
}

// `knownMarch` is the march before the change, or the new record of a new march. `current` is null if the march has
// been removed.
void MarchTimerTrackerManager::DropOutdatedTrackers(const March& knownMarch, const Ref<March>& current) {
    const int64_t id = knownMarch.objectId;
    if (const TimerType* timerType = marchTypeToTimerType.Find(knownMarch.GetMarchType())) {
        // Null if there is no tracker, or if the tracker has no march yet, because `GetTracker` has created it.
        const Ref<March> marchOfTracker = MarchOfTracker(Trackers(*timerType), id);
        // A march that has turned round gets a new tracker, which counts down to its new arrival.
        if (!current || !marchOfTracker || current->Returning() != marchOfTracker->Returning())
            RemoveTracker(*timerType, id);
    }
    if (CanBeDelayed(knownMarch) && (!current || current->StartedMarching()))
        RemoveTracker(REALM_MARCH_DELAY, id);
}

void MarchTimerTrackerManager::UpdateOrCreateTracker(const Ref<March>& march) {
    if (const TimerType* timerType = marchTypeToTimerType.Find(march->GetMarchType()))
        Track(*timerType, march);
    if (CanBeDelayed(*march) && !march->StartedMarching())
        Track(REALM_MARCH_DELAY, march);
}

} // namespace Pellory
