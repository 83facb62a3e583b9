/*
 * Keeps the counts of the march badges current. `Observe` names the collections to watch, and
 * `UpdateBadgeCount` counts afresh from `RealmService`. Three badges share the base's watch list,
 * while the idle badge has its own.
 */
#include "game/realm/ui/realm_badges.h"

#include "engine/data/type_registry.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"

namespace Pellory {
namespace {

template <class Predicate>
int CountMarches(const RealmService::Marches& marches, Predicate predicate) {
    // `count_if` calls the predicate through `std::invoke`, so a pointer to a member function such
    // as `&March::IsOutbound` works on the `Ref` elements too.
    return static_cast<int>(std::ranges::count_if(marches, predicate));
}

} // namespace

bool RealmBadgeDataSource::CanObserve() const {
    return RealmStore::TryInstance() != nullptr;
}

void RealmBadgeDataSource::Observe() {
    RealmStore& store = RealmStore::Instance();
    Watch(store.marches, store.activities, store.userSites);
}

void AvailableRallyBadgeDataSource::UpdateBadgeCount() {
    SetCount(CountMarches(RealmService::GetClanRallyMarches(), MarchExtension::IsAvailableToJoin));
}

void IdleMarchBadgeDataSource::Observe() {
    Watch(RealmStore::Instance().userMarches, RealmService::acknowledgedMarchesForBadging);
}

void IdleMarchBadgeDataSource::UpdateBadgeCount() {
    // The loop adds to the current count, so it must start from zero. Otherwise two idle marches
    // would give 4 on the second update.
    SetCount(0);
    for (const Ref<March>& march : RealmService::GetMyMarches()) {
        if (MarchExtension::IsIdling(*march))
            SetCount(GetCount() + 1);
    }
}

void IncomingAttackBadgeDataSource::UpdateBadgeCount() {
    SetCount(CountMarches(RealmService::GetSoloAttackers(), &March::IsOutbound));
}

void IncomingRallyBadgeDataSource::UpdateBadgeCount() {
    SetCount(CountMarches(RealmService::GetEnemyRallyMarches(), &March::IsOutbound));
}

const Registration realmBadges([](TypeRegistry& types) {
    types.Add<AvailableRallyBadgeDataSource>()
        .Add<IdleMarchBadgeDataSource>()
        .Add<IncomingAttackBadgeDataSource>()
        .Add<IncomingRallyBadgeDataSource>();
});

} // namespace Pellory
