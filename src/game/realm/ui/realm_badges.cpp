#include "game/realm/ui/realm_badges.h"

#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"

namespace Pellory {
namespace {

template <class Predicate>
int Count(const RealmService::Marches& marches, Predicate counts) {
    return static_cast<int>(std::ranges::count_if(marches, counts));
}

} // namespace

bool RealmBadgeDataSource::CanObserve() const {
    return RealmStore::TryInstance() != nullptr;
}

void RealmBadgeDataSource::Observe() {
    RealmStore& store = RealmStore::Instance();
    Watch(store.marches, store.activities, store.userSites);
    observations.Observe(store.Resumption(), Recount());
}

void RealmBadgeDataSource::UpdateBadgeCount() {
    if (!RealmStore::Instance().Paused())
        CountMarches();
}

void AvailableRallyBadgeDataSource::CountMarches() {
    SetCount(Count(RealmService::GetClanRallyMarches(), MarchExtension::IsAvailableToJoin));
}

void IdleMarchBadgeDataSource::Observe() {
    RealmStore& store = RealmStore::Instance();
    Watch(store.userMarches, RealmService::acknowledgedMarchesForBadging);
    observations.Observe(store.Resumption(), Recount());
}

void IdleMarchBadgeDataSource::CountMarches() {
    SetCount(0);
    for (const Ref<March>& march : RealmService::GetMyMarches()) {
        if (MarchExtension::IsIdling(*march))
            SetCount(GetCount() + 1);
    }
}

void IncomingAttackBadgeDataSource::CountMarches() {
    const RealmService::Marches enemies =
        RealmService::GetEnemyMarches(/*includeRallyMarches=*/false, /*includeClanSites=*/false, /*sorted=*/false);
    SetCount(Count(enemies, &March::IsArriving));
}

void IncomingRallyBadgeDataSource::CountMarches() {
    SetCount(Count(RealmService::GetEnemyRallyMarches(), &March::IsArriving));
}

} // namespace Pellory
