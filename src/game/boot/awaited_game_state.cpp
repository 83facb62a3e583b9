/*
 * Reconciles a game state from the server with changes that the stores went through while it was
 * awaited. The constructor builds one slice for each covered part of the state, and each slice
 * remembers what its store held at that time. `TurnIntoUpdate` later runs the slices, which
 * compare that memory with what the stores hold now and edit the state in place. Values changed in
 * the meantime are thereby kept, and rows that the server no longer lists are marked as gone.
 */
#include "game/boot/awaited_game_state.h"

#include "game/chat/model/block_store.h"
#include "game/core/records/game_state.h"
#include "game/core/records/user.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "game/events/model/checkin/check_in_store.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/groups/model/gift_state_store.h"
#include "game/groups/model/group_store.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/user_hero.h"
#include "game/home/model/city_store.h"
#include "game/home/records/user_land_state.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/records/energy.h"
#include "game/inventory/records/user_counter_unit.h"
#include "game/realm/model/realm_store.h"
#include "game/research/model/action_record_store.h"
#include "game/research/model/requirement_store.h"
#include "game/research/records/action_record.h"
#include "game/research/records/user_requirement.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/records/story_quest_state.h"

namespace Pellory {
namespace {

using Slice = std::function<void(GameState&)>;

/// Of such rows a store keeps the newest by itself.
template <class V>
constexpr bool isVersioned =
    requires(const V& row) { row->rowVersion; } || requires(const V& row) { row->lastModified; };

// An empty value, `V()`, stands for a row that is gone. Say `before` is {1: a, 2: b, 3: c}, `rows`
// is {1: a, 2: x, 4: d}, and the state lists {2: b}. Row 1 is unchanged but unlisted, so it is
// entered as empty. Row 3 was removed meanwhile and is entered as empty too, and row 4 is new and
// is entered as d. Row 2 becomes x, unless the rows are versioned: then b stays, and the store
// picks the newer one.
template <class K, class V, class Listed>
void Complete(Listed& listed, const Dictionary<K, V>& before, const ObservableDictionary<K, V>& rows) {
    // The old keys are needed to find rows removed since, and the present keys to find rows added
    // since. An id in both is visited twice, but the second visit changes nothing. Ids that only
    // the state lists are left alone.
    for (const std::vector<K>& ids : {before.Keys(), rows.Keys()}) {
        for (const K& id : ids) {
            const V held = rows.Get(id);
            if (held == before.Get(id))
                listed.TryAdd(id, V());
            else if (held == V() || listed.Get(id) == V() || !isVersioned<V>)
                listed.Set(id, held);
        }
    }
}

/// A slice that the state lacks stays as it is.
template <class K, class V, class Listed>
Slice SliceOf(const ObservableDictionary<K, V>& rows, std::optional<Listed> GameState::* member) {
    // `before` is taken when the slice is made, whereas `rows` is a reference and is read when the
    // slice runs. The difference between them is what changed during the wait.
    return [&rows, member, before = rows.BackingDictionary()](GameState& state) {
        if (state.*member)
            Complete(*(state.*member), before, rows);
    };
}

/// Here one that is missing reads as empty.
template <class K, class V>
Slice SliceOf(const ObservableDictionary<K, V>& rows, Dictionary<K, V> StoryQuestGameState::* member) {
    return [&rows, member, before = rows.BackingDictionary()](GameState& state) {
        // An empty dictionary may be one that the state lacks. Completing it would mark every
        // unchanged row as gone, so it is skipped.
        if (state.storyQuests && !((*state.storyQuests).*member).IsEmpty())
            Complete((*state.storyQuests).*member, before, rows);
    };
}

/// Of a timer that only one hero has at a time.
template <class Timer>
Slice SliceOf(const ObservableDictionary<int64_t, Ref<Timer>>& timers, Ref<Timer> GameState::* member) {
    // If the timers are the same as before, the state's timer stands, even if it is null.
    // Otherwise the first one held now replaces it, or null if none is left.
    return [&timers, member, before = timers.Values()](GameState& state) {
        if (timers.Values() != before)
            state.*member = timers.IsEmpty() ? nullptr : timers.Values().front();
    };
}

// A single value has no row version to go by, so one that differs from the remembered value
// replaces the state's. One that changed and then changed back counts as unchanged.
template <class T>
Slice SliceOf(const ObservableObject<T>& value, T GameState::* member) {
    return [&value, member, before = value.Val()](GameState& state) {
        if (value.Val() != before)
            state.*member = value.Val();
    };
}

/// Of a list, from which the store takes the last row of each key.
template <class K, class Row>
Slice SliceOf(const ObservableDictionary<K, Ref<Row>>& rows, std::optional<std::vector<Ref<Row>>> GameState::* member,
              int Row::* key) {
    return [&rows, member, key, before = rows.BackingDictionary()](GameState& state) {
        // Starts from the list as it is now, because two slices can share one member, as those of
        // the user's and the group's action records do. Each removes only rows that its own store
        // held before and has since lost, so it keeps what the other added.
        std::vector<Ref<Row>> listed = (state.*member).value_or(std::vector<Ref<Row>>());
        std::erase_if(listed,
                      [&](const Ref<Row>& row) { return before.Contains((*row).*key) && !rows.Contains((*row).*key); });
        // Changed rows must go at the end to win over a listed row with the same key. If the state
        // lists an old row for key 5 and the store now holds a newer one, both are in the list,
        // and the later one counts.
        for (const auto& [id, held] : rows) {
            if (held != before.Get(id))
                listed.push_back(held);
        }
        state.*member = std::move(listed);
    };
}

} // namespace

// Contests and notices are missing, since the server is told which the client has, and leaves those out; and so are the
// gifts, of which a state only has the first.
AwaitedGameState::AwaitedGameState() {
    // The slices keep references to members of these stores, so the stores must still exist when
    // `TurnIntoUpdate` runs. Create this object no later than the request for the state: a change
    // made between the two would count as unchanged, and the state's older value would win.
    const CityStore& city = CityStore::Instance();
    const ResourceStore& resources = ResourceStore::Instance();
    const GroupStore& groups = GroupStore::Instance();
    const StoryQuestStore& quests = StoryQuestStore::Instance();
    const HeroStore& heroes = HeroStore::Instance();
    const RealmStore& realm = RealmStore::Instance();
    const ItemStore& items = ItemStore::Instance();
    const ClanRewardStore& chests = ClanRewardStore::Instance();
    const ActionRecordStore& actions = ActionRecordStore::Instance();
    // The types of the two members select the overload of `SliceOf`. A member that is a list also
    // needs the field that holds the key of its rows.
    slices = {SliceOf(city.userLands, &GameState::userLands),
              SliceOf(city.userExplorations, &GameState::explorations),
              SliceOf(city.userConstructions, &GameState::constructions),
              SliceOf(resources.serverResources, &GameState::resources),
              SliceOf(resources.userEnergy, &GameState::userEnergy),
              SliceOf(groups.groupInfo, &GameState::groupInfo),
              SliceOf(groups.groupInviteCount, &GameState::groupInviteCount),
              SliceOf(groups.groupInviteUnreadCount, &GameState::groupInviteUnreadCount),
              SliceOf(quests.storyQuestInstances, &StoryQuestGameState::instances),
              SliceOf(quests.storyQuestStageInstances, &StoryQuestGameState::stageInstances),
              SliceOf(RequirementStore::Instance().researches, &GameState::researches, &Research::researchId),
              SliceOf(RequirementStore::Instance().userRequirements, &GameState::userRequirements),
              SliceOf(heroes.userHeroes, &GameState::userHeroes),
              SliceOf(heroes.heroTierTimers, &GameState::heroTierTimer),
              SliceOf(heroes.heroRankTimers, &GameState::heroRankTimer),
              SliceOf(heroes.heroHealingTimers, &GameState::heroHealingTimers),
              SliceOf(realm.bookmarks, &GameState::bookmarks),
              SliceOf(realm.userMarchRewards, &GameState::userMarchRewards),
              SliceOf(items.userItems, &GameState::userItems),
              SliceOf(items.groupItems, &GameState::groupItems),
              SliceOf(EquipmentStore::Instance().userEquipmentInstances, &GameState::userEquipmentInstances),
              SliceOf(chests.rewardStats, &GameState::userClanChestRewardStats),
              SliceOf(chests.chests, &GameState::userClanChests),
              SliceOf(BlockStore::Instance().blockedUsers, &GameState::blockedUsers),
              SliceOf(StoreStore::Instance().userSubscriptions, &GameState::userSubscriptions),
              SliceOf(actions.userActionRecords, &GameState::entityActionRecords, &EntityActionRecord::actionId),
              SliceOf(actions.groupActionRecords, &GameState::entityActionRecords, &EntityActionRecord::actionId),
              SliceOf(CheckInStore::Instance().checkInRewardStatus, &GameState::checkInRewardStatus),
              SliceOf(GiftStateStore::Instance().numPendingGifts, &GameState::numPendingGifts)};
}

// Call this before the stores take in the state. Afterwards, rows that came from the state itself
// would look like changes made during the wait.
void AwaitedGameState::TurnIntoUpdate(GameState& state) const {
    for (const Slice& complete : slices)
        complete(state);
}

} // namespace Pellory
