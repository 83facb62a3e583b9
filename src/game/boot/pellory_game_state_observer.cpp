#include "game/boot/pellory_game_state_observer.h"

#include "app/base_application.h"
#include "game/account/model/helpshift_store.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/notice_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/api/answered_path.h"
#include "game/core/api/auth_api.h"
#include "game/core/records/game_state.h"
#include "game/equipment/model/equipment_store.h"
#include "game/events/model/checkin/check_in_store.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/model/gift_state_store.h"
#include "game/groups/model/group_store.h"
#include "game/heroes/model/hero_store.h"
#include "game/home/model/city_store.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/realm/model/realm_store.h"
#include "game/research/model/action_record_store.h"
#include "game/research/model/requirement_store.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/tutorial/tutorial_store.h"
#include "net/remote_client.h"

namespace Pellory {
namespace {

constexpr const char* gameStateKey = "game_state";

using Correction = std::function<void(GameState&)>;

/// Leaves as it is what has changed since the state was asked for: one written before would bring back what the player
/// has ended or sped up.
template <class K, class Row, class Listed>
Correction KeepChanges(const ObservableDictionary<K, Ref<Row>>& rows, std::optional<Listed> GameState::* member) {
    return [&rows, member, before = rows.BackingDictionary()](GameState& state) {
        if (!(state.*member))
            return;
        for (const std::vector<K>& ids : {before.Keys(), rows.Keys()}) {
            for (const K id : ids) {
                if (rows.Get(id) != before.Get(id))
                    (state.*member)->Set(id, rows.Get(id));
            }
        }
    };
}

template <class Row>
Correction KeepChanges(const ObservableObject<Ref<Row>>& row, Ref<Row> GameState::* member) {
    return [&row, member, before = row.Val()](GameState& state) {
        if (row.Val() != before)
            state.*member = row.Val();
    };
}

/// The same, and names as null what no longer runs.
template <class Timer, class Listed>
Correction CorrectionOf(const ObservableDictionary<int64_t, Ref<Timer>>& timers,
                        std::optional<Listed> GameState::* member) {
    return [&timers, member, keepChanges = KeepChanges(timers, member)](GameState& state) {
        keepChanges(state);
        for (const int64_t id : timers.Keys()) {
            if (state.*member)
                (state.*member)->TryAdd(id, nullptr);
        }
    };
}

/// Of a hero's timer, of which there is one at a time.
template <class Timer>
Correction CorrectionOf(const ObservableDictionary<int64_t, Ref<Timer>>& timers, Ref<Timer> GameState::* member) {
    return [&timers, member, before = timers.Values()](GameState& state) {
        if (timers.Values() != before)
            state.*member = timers.IsEmpty() ? nullptr : timers.Values().front();
    };
}

Correction CorrectionOfResearches() {
    return [before = RequirementStore::Instance().researches.BackingDictionary()](GameState& state) {
        const auto& researches = RequirementStore::Instance().researches;
        const auto hasChanged = [&](int id) { return researches.Get(id) != before.Get(id); };
        std::vector<Ref<Research>> running = state.researches.value_or(std::vector<Ref<Research>>());
        std::erase_if(running, [&](const Ref<Research>& research) { return hasChanged(research->researchId); });
        for (const auto& [id, research] : researches) {
            if (hasChanged(id))
                running.push_back(research);
        }
        state.researches = std::move(running);
    };
}

} // namespace

void PelloryGameStateObserver::StartObservation() {
    const auto onCall = [this](const std::string& path, const RemoteParameters&) {
        if (path == AuthAPI::resumeConnectionPath)
            NoteWhatRuns();
    };
    const auto onGameState = [this](const Ref<GameState>& gameState, const std::optional<RequestView>& request) {
        if (!gameState)
            return;
        // Another answer may hold only what it has changed.
        if (IsAnswerTo(AuthAPI::resumeConnectionPath, request)) {
            for (const Correction& correct : std::exchange(corrections, {}))
                correct(*gameState);
        }
        OnGameStateUpdate(*gameState);
    };
    RemoteClient& client = BaseApplication::Instance().GetRemoteClient();
    client.AddRemoteCallPrehook({this, onCall});
    client.AddResponseHookWithRequest(gameStateKey, {this, onGameState});
}

void PelloryGameStateObserver::NoteWhatRuns() {
    const CityStore& city = CityStore::Instance();
    const HeroStore& heroes = HeroStore::Instance();
    corrections = {CorrectionOf(city.userExplorations, &GameState::explorations),
                   CorrectionOf(city.userConstructions, &GameState::constructions),
                   CorrectionOf(heroes.heroHealingTimers, &GameState::heroHealingTimers),
                   CorrectionOf(heroes.heroTierTimers, &GameState::heroTierTimer),
                   CorrectionOf(heroes.heroRankTimers, &GameState::heroRankTimer),
                   KeepChanges(RequirementStore::Instance().userRequirements, &GameState::userRequirements),
                   KeepChanges(ResourceStore::Instance().serverResources, &GameState::resources),
                   KeepChanges(GroupStore::Instance().groupInfo, &GameState::groupInfo),
                   CorrectionOfResearches()};
}

void PelloryGameStateObserver::StopObservation() {
    BaseApplication::Instance().GetRemoteClient().RemoveResponseHook(gameStateKey, *this);
}

// The order is behaviour: a store may read the slices of those before it.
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
