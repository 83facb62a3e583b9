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
#include "game/core/tables/tech_tree_store.h"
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

} // namespace

void PelloryGameStateObserver::StartObservation() {
    const auto onCall = [this](const std::string& path, const RemoteParameters&) {
        if (path == AuthAPI::resumeConnectionPath)
            awaited.emplace();
    };
    const auto onGameState = [this](const Ref<GameState>& gameState, const std::optional<RequestView>& request) {
        if (!gameState)
            return;
        // Another answer may hold only what it has changed.
        if (awaited && IsAnswerTo(AuthAPI::resumeConnectionPath, request)) {
            awaited->TurnIntoUpdate(*gameState);
            awaited.reset();
        }
        OnGameStateUpdate(*gameState);
    };
    RemoteClient& client = BaseApplication::Instance().GetRemoteClient();
    client.AddRemoteCallPrehook({this, onCall});
    client.AddResponseHookWithRequest(gameStateKey, {this, onGameState});
    TechTreeStore::Instance().OnTechTreeUpdated.Add({this, &PelloryGameStateObserver::OnTechTreeUpdated});
}

// A state can come before the tables that describe it. Whoever shows what the player has shows it anew.
void PelloryGameStateObserver::OnTechTreeUpdated(const Ref<AccessibleTechTree>&) {
    // The rules that they would ask about are gone by then.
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
