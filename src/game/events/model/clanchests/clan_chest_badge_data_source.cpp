/*
 * Works out the number on the badge for crew chests. `Observe` watches the chests in
 * `ClanRewardStore`, and `UpdateBadgeCount` counts them all afresh instead of adjusting the
 * previous number.
 */
#include "game/events/model/clanchests/clan_chest_badge_data_source.h"

#include "engine/data/type_registry.h"
#include "game/core/tables/tech_tree_view.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/events/model/clanchests/clan_reward_utility.h"

namespace Pellory {
namespace {

bool CanBeOpened(const UserClanChest& chest) {
    const Ref<ClanChest> definition = UserClanChestExtension::GetClanChest(chest);
    // A chest without a definition in the tables has no group to look up, so `group` is null then.
    const Ref<ClanChestGroup> group = definition ? ClanChestExtension::GetClanChestGroup(*definition) : nullptr;
    return !chest.collected && IsActiveRow(group);
}

} // namespace

bool ClanChestBadgeDataSource::CanObserve() const {
    // The other two methods use `Instance`, so they need a store to exist.
    return ClanRewardStore::TryInstance() != nullptr;
}

void ClanChestBadgeDataSource::Observe() {
    Watch(ClanRewardStore::Instance().chests);
}

void ClanChestBadgeDataSource::UpdateBadgeCount() {
    int count = 0;
    for (const auto& [id, chest] : ClanRewardStore::Instance().chests)
        count += CanBeOpened(*chest);
    SetCount(count);
}

const Registration clanChestBadgeDataSource([](TypeRegistry& types) { types.Add<ClanChestBadgeDataSource>(); });

} // namespace Pellory
