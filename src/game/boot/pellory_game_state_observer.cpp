#include "game/boot/pellory_game_state_observer.h"

#include "app/base_application.h"
#include "game/account/model/helpshift_store.h"
#include "game/boot/pellory_application.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/notice_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/api/answered_path.h"
#include "game/core/api/auth_api.h"
#include "game/core/records/game_state.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_store.h"
#include "game/events/model/checkin/check_in_store.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/model/gift_state_store.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/gift_request.h"
#include "game/heroes/model/hero_store.h"
#include "game/home/model/city_store.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/realm/model/realm_store.h"
#include "game/research/model/action_record_store.h"
#include "game/research/model/requirement_store.h"
#include "game/research/records/action_record.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/tutorial/tutorial_store.h"
#include "game/story/records/story_quest_state.h"
#include "net/remote_client.h"
#include "runtime/console.h"
#include "runtime/fields.h"
#include "runtime/format.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Whether the version of `row` is higher than that of `held`. The server's times can't show this, because they are in
/// whole seconds, and a row can change twice within one second.
template <class Row>
bool IsNewer(const Row& row, const Row& held) {
    if constexpr (requires { row->rowVersion; })
        return row && held && row->rowVersion > held->rowVersion;
    else
        return false;
}

constexpr const char* gameStateKey = "game_state";
/// The members of the game state that `Watch` doesn't protect from outdated values. Most of their stores have their own
/// protection. An outdated "world_state" is corrected by the next poll.
constexpr std::string_view unwatched[] = {
    "bank_account", "followed_full",           "followers_full", "notices_map",
    "story_quests", "transient_conversations", "tutorial",       "user_equipment_attribute_unlocks",
    "world_state"};

} // namespace

void PelloryGameStateObserver::StartObservation() {
    using Request = std::optional<RequestView>;
    RemoteClient& client = BaseApplication::Instance().GetRemoteClient();
    const auto onCall = [this](const std::string& path, const RemoteParameters& data) {
        if (path != AuthAPI::resumeConnectionPath)
            return;
        awaited = *data;
        changes.Clear();
    };
    const auto onGameState = [this](const Ref<GameState>& gameState, const Request& request) {
        if (!gameState)
            return;
        if (IsAnswerTo(AuthAPI::resumeConnectionPath, request)) {
            // This is the answer to an earlier request, but the latest request has already been answered. It isn't
            // known which of the two game states is newer, so the client requests the game state once more.
            if (!awaited)
                return PelloryApplication::Instance().CatchUp();
            if (!awaited->IsSameAs(request->data))
                return;
            awaited.reset();
            // Drops the changes that the server sent before this game state, because the game state already contains
            // them.
            changes.RemoveWhere([this](const std::string&, const Change& change) {
                return change.time.value_or(serverTime) < serverTime;
            });
            TurnIntoUpdate(*gameState);
            // The answer also contains the player's record and their crew. If the client had already received newer
            // ones, the stores now have the old ones. So this sets the newer record again, and requests the crew again.
            if (const Change* user = changes.Find("user"))
                UserStore::Instance().OnUserUpdate(FromValue<Ref<User>>(user->value));
            if (gameState->groupInfo && (changes.Contains("group_info") || changes.Contains("group")))
                GroupAPI::GetUserGroupStatus({}, {}, /*retry=*/true);
        }
        OnGameStateUpdate(*gameState);
    };
    client.AddRemoteCallPrehook({this, onCall});
    client.AddResponseHookWithRequest(gameStateKey, {this, onGameState});
    const auto onServerTime = [this](int64_t time) { serverTime = time; };
    const auto onAnswerRead = [this](int64_t time) {
        for (auto& [slice, change] : changes)
            change.time = change.time.value_or(time);
    };
    client.AddResponseHook("server_time", {this, onServerTime}, {this, onAnswerRead});
    for (const Field& slice : FieldsOf<GameState>().All()) {
        if (std::ranges::find(unwatched, slice.Key()) == std::end(unwatched))
            Watch(slice.Key(), slice.Key());
    }
    for (const char* key : {"story_quests.instances", "story_quests.stage_instances", "user", "group"})
        Watch(key, key);
    Watch("research", "researches");
    // If two players follow each other, "followers" and "followed" contain the same relationship. So `changes` contains
    // the changes to both lists under the same name, "relationships".
    for (const char* side : {"followers", "followed"})
        Watch(side, "relationships");
    TechTreeStore::Instance().OnTechTreeUpdated.Add({this, &PelloryGameStateObserver::OnTechTreeUpdated});
}

void PelloryGameStateObserver::Watch(const std::string& key, const std::string& slice) {
    const auto onChange = [this, slice](const Value& change, const std::optional<RequestView>& request) {
        if (!awaited || IsAnswerTo(AuthAPI::resumeConnectionPath, request))
            return;
        changes.Set(slice, {change});
        if (change.IsDictionary()) {
            for (const auto& [id, row] : change.AsDictionary())
                changes.Set(slice + "." + id, {row});
        }
    };
    BaseApplication::Instance().GetRemoteClient().AddResponseHookWithRequest(key, {this, onChange});
}

void PelloryGameStateObserver::TurnIntoUpdate(GameState& state) {
    const auto keep = [this](const std::string& slice, auto&& listed, const auto& held) {
        changes.Remove(slice);
        if (!listed)
            return;
        for (auto& [id, row] : *listed) {
            if (changes.Contains(slice + "." + ToText(id)) && !IsNewer(row, held.Get(id)))
                row = held.Get(id);
        }
    };
    // Adds a null for each row that the server no longer lists. Otherwise the store would keep these rows, because a
    // missing row means that nothing has changed.
    const auto replace = [&](const std::string& slice, auto&& listed, const auto& held) {
        if (listed) {
            for (const auto& [id, row] : held)
                listed->TryAdd(id, {});
        }
        keep(slice, listed, held);
    };
    const CityStore& city = CityStore::Instance();
    const ResourceStore& resources = ResourceStore::Instance();
    const HeroStore& heroes = HeroStore::Instance();
    const RealmStore& realm = RealmStore::Instance();
    const ItemStore& items = ItemStore::Instance();
    const RelationshipStore& relationships = RelationshipStore::Instance();
    const RequirementStore& studies = RequirementStore::Instance();
    const StoryQuestStore& quests = StoryQuestStore::Instance();
    replace("user_lands", state.userLands, city.userLands);
    replace("explorations", state.explorations, city.userExplorations);
    replace("constructions", state.constructions, city.userConstructions);
    replace("resources", state.resources, resources.serverResources);
    replace("unlootable_resources", state.unlootableResources, resources.unlootableResources);
    replace("user_energy", state.userEnergy, resources.userEnergy);
    replace("user_requirements", state.userRequirements, studies.userRequirements);
    replace("user_heroes", state.userHeroes, heroes.userHeroes);
    replace("hero_healing_timers", state.heroHealingTimers, heroes.heroHealingTimers);
    replace("bookmarks", state.bookmarks, realm.bookmarks);
    replace("user_march_rewards", state.userMarchRewards, realm.userMarchRewards);
    replace("user_items", state.userItems, items.userItems);
    replace("group_items", state.groupItems, items.groupItems);
    replace("user_equipment_instances", state.userEquipmentInstances,
            EquipmentStore::Instance().userEquipmentInstances);
    replace("user_clan_chests", state.userClanChests, ClanRewardStore::Instance().chests);
    replace("blocked_users", state.blockedUsers, BlockStore::Instance().blockedUsers);
    replace("relationships", state.followersFull, relationships.followers);
    replace("relationships", state.followedFull, relationships.followed);
    if (state.storyQuests) {
        // A member that the server leaves out is read as an empty dictionary. So nothing is replaced if the dictionary
        // is empty.
        const auto unlessMissing = [](auto& table) { return table.IsEmpty() ? nullptr : &table; };
        replace("story_quests.instances", unlessMissing(state.storyQuests->instances), quests.storyQuestInstances);
        replace("story_quests.stage_instances", unlessMissing(state.storyQuests->stageInstances),
                quests.storyQuestStageInstances);
    }
    // The server may leave out rows of the next four members although they still exist, so the stores keep the rows
    // that are missing here. For example, the server leaves out competitions that the client already has, and sends
    // only the first gifts.
    keep("competition_instances", state.competitionInstances, CompetitionStore::Instance().competitionInstances);
    keep("competition_progresses", state.competitionProgresses, CompetitionStore::Instance().competitionProgresses);
    keep("pending_gifts", state.pendingGifts, GiftStateStore::Instance().pendingGifts);
    keep("user_subscriptions", state.userSubscriptions, StoreStore::Instance().userSubscriptions);
    if (changes.Remove("researches"))
        state.researches = studies.researches.Values();
    // An `EntityActionRecord` counts how often an action was performed. If the store has a higher count, the record in
    // the game state is outdated. It is removed from the game state, so that the store keeps its own record.
    if (changes.Remove("entity_action_records") && state.entityActionRecords) {
        const ActionRecordStore& actions = ActionRecordStore::Instance();
        std::erase_if(*state.entityActionRecords, [&](const Ref<EntityActionRecord>& record) {
            if (!record)
                return true;
            const bool isOfGroup = record->entityType == EntityActionRecord::EntityType::GROUP;
            const auto& counts = isOfGroup ? actions.groupActionRecords : actions.userActionRecords;
            const Ref<EntityActionRecord> held = counts.Get(record->actionId);
            return held && held->entityId == record->entityId && held->amount > record->amount;
        });
    }
    // For all members that weren't handled above, uses the latest values that have arrived since the client requested
    // the game state.
    for (const auto& [key, change] : changes) {
        ReadContext context(key);
        if (const Field* slice = FieldsOf<GameState>().Find(key))
            RunLogged(this, [&] { slice->Read(change.value, &state, context); });
    }
}

// Views show the player's items, heroes and other data with names and values from the tables. So when new tables have
// arrived, this notifies the observers of that data, although the data itself hasn't changed.
void PelloryGameStateObserver::OnTechTreeUpdated(const Ref<AccessibleTechTree>&) {
    // During a restart, the observers must not be notified, because they would check prerequisites that no longer
    // exist.
    if (PelloryApplication::IsRestarting())
        return;
    CityStore::Instance().userLands.NotifyObservers();
    StoryQuestStore::Instance().storyQuestInstances.NotifyObservers();
    RequirementStore::Instance().userRequirements.NotifyObservers();
    HeroStore::Instance().userHeroes.NotifyObservers();
    ItemStore::Instance().userItems.NotifyObservers();
    EquipmentStore::Instance().userEquipmentInstances.NotifyObservers();
    ClanRewardStore::Instance().chests.NotifyObservers();
    CompetitionStore::Instance().competitionInstances.NotifyObservers();
}

void PelloryGameStateObserver::StopObservation() {
    BaseApplication::Instance().GetRemoteClient().ClearResponseHooks(*this);
}

// The stores must receive the game state in this order, because a store may read what the stores before it have
// received.
void PelloryGameStateObserver::OnGameStateUpdate(const GameState& gameState) {
    gameStateObservable.NotifyObservers(&gameState);

    BankStore::Instance().OnGameStateUpdate(gameState);
    CityStore::Instance().OnGameStateUpdate(gameState);
    NoticeStore::Instance().OnGameStateUpdate(gameState);
    ResourceStore::Instance().OnGameStateUpdate(gameState);
    GroupStore::Instance().OnGameStateUpdate(gameState);
    ChatStore::Instance().OnGameStateUpdate(gameState);
    StoryQuestStore::Instance().OnGameStateUpdate(gameState);
    RequirementStore::Instance().OnGameStateUpdate(gameState);
    HeroStore::Instance().OnGameStateUpdate(gameState);
    RealmStore::Instance().OnGameStateUpdate(gameState);
    ItemStore::Instance().OnGameStateUpdate(gameState);
    EquipmentStore::Instance().OnGameStateUpdate(gameState);
    ClanRewardStore::Instance().OnGameStateUpdate(gameState);
    CompetitionStore::Instance().OnGameStateUpdate(gameState);
    ConversationStore::Instance().OnGameStateUpdate(gameState);
    AllyStore::Instance().OnGameStateUpdate(gameState);
    BlockStore::Instance().OnGameStateUpdate(gameState);
    TutorialStore::Instance().OnGameStateUpdate(gameState);
    StoreStore::Instance().OnGameStateUpdate(gameState);
    UnfoldingStore::Instance().OnGameStateUpdate(gameState);
    RelationshipStore::Instance().OnGameStateUpdate(gameState);
    ActionRecordStore::Instance().OnGameStateUpdate(gameState);
    HelpshiftStore::Instance().OnGameStateUpdate(gameState);
    CheckInStore::Instance().OnGameStateUpdate(gameState);
    GiftStateStore::Instance().OnGameStateUpdate(gameState);
    CrossPromoStore::Instance().OnGameStateUpdate(gameState);
}

} // namespace Pellory
