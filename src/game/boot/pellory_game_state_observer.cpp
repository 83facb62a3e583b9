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

/// Whether the version of `row` is higher than that of `storedRow`. The server's times can't show this, because they
/// are in whole seconds, and a row can change twice within one second. Returns false for rows without a version.
template <class Row>
bool IsNewer(const Row& row, const Row& storedRow) {
    if constexpr (requires { row->rowVersion; })
        return row && storedRow && row->rowVersion > storedRow->rowVersion;
    else
        return false;
}

constexpr const char* gameStateKey = "game_state";
/// The members of the game state that aren't remembered as a whole. For example, `BankStore` itself ignores an outdated
/// "bank_account", two parts of "story_quests" are remembered separately, and the map is polled again after a requested
/// game state.
constexpr std::string_view membersNotRemembered[] = {
    "bank_account", "followed_full",           "followers_full", "notices_map",
    "story_quests", "transient_conversations", "tutorial",       "user_equipment_attribute_unlocks",
    "world_state"};

} // namespace

// While the client waits for a game state that it has requested, other answers and pushes can bring newer data. So this
// class remembers changes that arrive meanwhile, so that `OnGameStateAnswer` can put newer data into the game state. It
// recognises the answer to the latest request by `awaitedRequestParameters`.
void PelloryGameStateObserver::StartObservation() {
    RemoteClient& client = BaseApplication::Instance().GetRemoteClient();
    const auto onCall = [this](const std::string& path, const RemoteParameters& data) {
        const bool requestsGameState = path == AuthAPI::resumeConnectionPath;
        if (!requestsGameState)
            return;
        awaitedRequestParameters = *data;
        changesSinceRequest.Clear();
    };
    client.AddRemoteCallPrehook({this, onCall});
    client.AddResponseHookWithRequest(gameStateKey, {this, &PelloryGameStateObserver::OnGameStateAnswer});
    const auto storeServerTime = [this](int64_t time) { serverTime = time; };
    // This is the second callback of its hook, because it must run after the first callbacks of the other hooks, which
    // add the new changes to `changesSinceRequest`.
    const auto addTimeToChanges = [this](int64_t time) {
        for (auto& [name, change] : changesSinceRequest)
            change.time = change.time.value_or(time);
    };
    client.AddResponseHook("server_time", {this, storeServerTime}, {this, addTimeToChanges});
    for (const Field& member : FieldsOf<GameState>().All()) {
        if (std::ranges::find(membersNotRemembered, member.Key()) == std::end(membersNotRemembered))
            RememberChanges(member.Key(), member.Key());
    }
    for (const char* key : {"story_quests.instances", "story_quests.stage_instances", "user", "group"})
        RememberChanges(key, key);
    RememberChanges(/*memberKey=*/"research", /*changeName=*/"researches");
    // If two players follow each other, "followers" and "followed" contain the same relationship. So
    // `changesSinceRequest` contains the changes to both lists under the same name, "relationships".
    for (const char* side : {"followers", "followed"})
        RememberChanges(side, "relationships");
    TechTreeStore::Instance().OnTechTreeUpdated.Add({this, &PelloryGameStateObserver::OnTechTreeUpdated});
}

void PelloryGameStateObserver::OnGameStateAnswer(const Ref<GameState>& gameState,
                                                 const std::optional<RequestView>& request) {
    if (!gameState)
        return;
    if (IsAnswerTo(AuthAPI::resumeConnectionPath, request)) {
        // If the latest request has already been answered, this is a late answer to an earlier one. It isn't known
        // which of the two game states is newer, so the client requests the game state once more. Each request has its
        // own parameter object, by which its answer is recognised.
        const bool isLatestAnswered = !awaitedRequestParameters;
        if (isLatestAnswered)
            return PelloryApplication::Instance().CatchUp();
        const bool isAnswerToLatest = awaitedRequestParameters->IsSameAs(request->data);
        if (!isAnswerToLatest)
            return;
        awaitedRequestParameters.reset();
        const auto isOlderThanAnswer = [answerTime = serverTime](const std::string&, const Change& change) {
            return change.time && *change.time < answerTime;
        };
        changesSinceRequest.RemoveWhere(isOlderThanAnswer);
        MergeNewerChangesInto(*gameState);
        // The answer has also replaced the player's record and their crew in the stores. If the client had received
        // others that may be newer, this sets the record again, and requests the crew again.
        if (const Change* userChange = changesSinceRequest.Find("user"))
            UserStore::Instance().OnUserUpdate(FromValue<Ref<User>>(userChange->value));
        if (gameState->groupInfo &&
            (changesSinceRequest.Contains("group_info") || changesSinceRequest.Contains("group")))
            GroupAPI::GetUserGroupStatus(/*success=*/{}, /*failure=*/{}, /*retry=*/true);
    }
    OnGameStateUpdate(*gameState);
}

void PelloryGameStateObserver::RememberChanges(const std::string& memberKey, const std::string& changeName) {
    const auto onChange = [this, changeName](const Value& newValue, const std::optional<RequestView>& request) {
        // Only remembers changes that arrive while the client waits for the game state, because they may be newer.
        const bool isWaitingForGameState = awaitedRequestParameters.has_value();
        if (!isWaitingForGameState || IsAnswerTo(AuthAPI::resumeConnectionPath, request))
            return;
        changesSinceRequest.Set(changeName, {.value = newValue});
        // An answer may contain only some rows of a dictionary. So this also remembers each row by itself.
        if (newValue.IsDictionary()) {
            for (const auto& [id, row] : newValue.AsDictionary())
                changesSinceRequest.Set(changeName + "." + id, {.value = row});
        }
    };
    BaseApplication::Instance().GetRemoteClient().AddResponseHookWithRequest(memberKey, {this, onChange});
}

void PelloryGameStateObserver::MergeNewerChangesInto(GameState& state) {
    // Replaces the rows in the game state that have changed since the request by those in the store, unless the game
    // state has a newer version. Also removes the whole member from `changesSinceRequest`, so that the loop at the end
    // skips it.
    const auto takeNewerRows = [this](const std::string& name, auto&& rows, const auto& storedRows) {
        changesSinceRequest.Remove(name);
        if (!rows)
            return;
        for (auto& [id, row] : *rows) {
            const bool hasChanged = changesSinceRequest.Contains(name + "." + ToText(id));
            if (hasChanged && !IsNewer(row, storedRows.Get(id)))
                row = storedRows.Get(id);
        }
    };
    // Does the same, but first adds a default value, usually null, for each row in the store that the game state lacks.
    // Otherwise most stores would keep these rows.
    const auto replaceAllRows = [&](const std::string& name, auto&& rows, const auto& storedRows) {
        if (rows) {
            for (const auto& [id, row] : storedRows)
                rows->TryAdd(id, {});
        }
        takeNewerRows(name, rows, storedRows);
    };
    const CityStore& city = CityStore::Instance();
    const ResourceStore& resources = ResourceStore::Instance();
    const HeroStore& heroes = HeroStore::Instance();
    const RealmStore& realm = RealmStore::Instance();
    const ItemStore& items = ItemStore::Instance();
    const RelationshipStore& relationships = RelationshipStore::Instance();
    const RequirementStore& requirements = RequirementStore::Instance();
    const StoryQuestStore& quests = StoryQuestStore::Instance();
    replaceAllRows("user_lands", state.userLands, city.userLands);
    replaceAllRows("explorations", state.explorations, city.userExplorations);
    replaceAllRows("constructions", state.constructions, city.userConstructions);
    replaceAllRows("resources", state.resources, resources.serverResources);
    replaceAllRows("unlootable_resources", state.unlootableResources, resources.unlootableResources);
    replaceAllRows("user_energy", state.userEnergy, resources.userEnergy);
    replaceAllRows("user_requirements", state.userRequirements, requirements.userRequirements);
    replaceAllRows("user_heroes", state.userHeroes, heroes.userHeroes);
    replaceAllRows("hero_healing_timers", state.heroHealingTimers, heroes.heroHealingTimers);
    replaceAllRows("bookmarks", state.bookmarks, realm.bookmarks);
    replaceAllRows("user_march_rewards", state.userMarchRewards, realm.userMarchRewards);
    replaceAllRows("user_items", state.userItems, items.userItems);
    replaceAllRows("group_items", state.groupItems, items.groupItems);
    replaceAllRows("user_equipment_instances", state.userEquipmentInstances,
                   EquipmentStore::Instance().userEquipmentInstances);
    replaceAllRows("user_clan_chests", state.userClanChests, ClanRewardStore::Instance().chests);
    replaceAllRows("blocked_users", state.blockedUsers, BlockStore::Instance().blockedUsers);
    replaceAllRows("relationships", state.followersFull, relationships.followers);
    replaceAllRows("relationships", state.followedFull, relationships.followed);
    if (state.storyQuests) {
        // A member that the server leaves out is read as an empty dictionary. So nothing is replaced if the dictionary
        // is empty.
        const auto nullIfEmpty = [](auto& table) { return table.IsEmpty() ? nullptr : &table; };
        replaceAllRows("story_quests.instances", nullIfEmpty(state.storyQuests->instances), quests.storyQuestInstances);
        replaceAllRows("story_quests.stage_instances", nullIfEmpty(state.storyQuests->stageInstances),
                       quests.storyQuestStageInstances);
    }
    // The server may leave out rows of the next four members although they still exist, so the stores keep the rows
    // that are missing here. For example, the server leaves out competitions that the client already has, and sends
    // only the first gifts.
    takeNewerRows("competition_instances", state.competitionInstances,
                  CompetitionStore::Instance().competitionInstances);
    takeNewerRows("competition_progresses", state.competitionProgresses,
                  CompetitionStore::Instance().competitionProgresses);
    takeNewerRows("pending_gifts", state.pendingGifts, GiftStateStore::Instance().pendingGifts);
    takeNewerRows("user_subscriptions", state.userSubscriptions, StoreStore::Instance().userSubscriptions);
    if (changesSinceRequest.Remove("researches"))
        state.researches = requirements.researches.Values();
    // An `EntityActionRecord` counts how often an action was performed. If the store has a higher count, the record in
    // the game state is outdated. It is removed from the game state, so that the store keeps its own record.
    const bool haveActionsChanged = changesSinceRequest.Remove("entity_action_records");
    if (haveActionsChanged && state.entityActionRecords) {
        const ActionRecordStore& actions = ActionRecordStore::Instance();
        std::erase_if(*state.entityActionRecords, [&](const Ref<EntityActionRecord>& record) {
            if (!record)
                return true;
            const bool isOfGroup = record->entityType == EntityActionRecord::EntityType::GROUP;
            const auto& storedRecords = isOfGroup ? actions.groupActionRecords : actions.userActionRecords;
            const Ref<EntityActionRecord> storedRecord = storedRecords.Get(record->actionId);
            return storedRecord && storedRecord->entityId == record->entityId && storedRecord->amount > record->amount;
        });
    }
    // Applies the remaining changes to members of the game state. `Find` returns null for other names, such as
    // "user_heroes.12".
    for (const auto& [name, change] : changesSinceRequest) {
        LenientReadContext context(name);
        if (const Field* member = FieldsOf<GameState>().Find(name))
            RunAndLogErrors(this, [&] { member->Read(change.value, &state, context); });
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
    // Only tests observe this.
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
