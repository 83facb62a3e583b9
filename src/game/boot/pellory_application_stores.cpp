/*
 * Creates the game's stores one after another and does nothing else with them. The results of
 * `New` are discarded, so other code reaches a store through its `Instance()`. That works only
 * once `CreateStores` has got to the store's line, so code such as
 * `PelloryGameStateObserver::StartObservation` has to run afterwards. Many of the stores get their
 * data later through `PelloryGameStateObserver::OnGameStateUpdate`, which keeps an order of its
 * own.
 */
#include "game/account/model/helpshift_store.h"
#include "game/boot/pellory_application.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/mail_store.h"
#include "game/chat/model/notice_store.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/common/attributes/attribute_store.h"
#include "game/common/timers/timer_store.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/split_tests/experiment_store.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/observer_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_store.h"
#include "game/events/model/checkin/check_in_store.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/model/errands/duration_quest_store.h"
#include "game/groups/model/gift_state_store.h"
#include "game/groups/model/group_store.h"
#include "game/heroes/model/hero_store.h"
#include "game/home/model/city_store.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/realm/model/realm_store.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "game/research/model/action_record_store.h"
#include "game/research/model/requirement_store.h"
#include "game/store/model/catalogue/store_api.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "game/store/model/video/rewarded_video_store.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/tutorial/tutorial_store.h"

namespace Pellory {

// Each store is a singleton, and registers itself as such. Don't change the order: a store may use the stores that are
// created before it, and hooks for the same member run in this order.
void PelloryApplication::CreateStores() {
    // The place in this list doesn't decide when a store receives data: this one is created first,
    // but gets the game state after `TutorialStore` and `StoreStore`. A store that needs another
    // one both when it is created and when the game state arrives must come after it in both
    // lists.
    New<UnfoldingStore>();
    New<AttributeStore>();
    // `StartObservation` adds a handler to this store's `OnTechTreeUpdated`, so the store must
    // exist before the observer starts.
    New<TechTreeStore>();
    New<BankStore>();
    New<GroupStore>();
    New<CityStore>();
    New<RealmStore>();
    New<NoticeStore>();
    New<BlockStore>();
    New<ResourceStore>();
    New<RequirementStore>();
    New<TimeSyncStore>();
    New<ConfigStore>();
    New<DurationQuestStore>();
    New<ItemStore>();
    New<EquipmentStore>();
    New<ExperimentStore>();
    New<HeroStore>();
    New<ClanRewardStore>();
    New<CompetitionStore>();
    New<ConversationStore>();
    New<ConnectivityStore>();
    New<StoreStore>();
    New<TutorialStore>();
    New<RealmActivityReportStore>();
    New<ChatStore>();
    New<PrivateChatStore>();
    New<MailStore>();
    New<TransientNoticeStore>();
    New<TimerStore>();
    New<StoryQuestStore>();
    New<RelationshipStore>();
    New<RewardedVideoStore>();
    New<ActionRecordStore>();
    New<SharedStoreManager>();
    New<HelpshiftStore>();
    New<CrossPromoStore>();
    New<CheckInStore>();
    New<GiftStateStore>();
    // A store added at the end can use all the others while it is created, but none of them can
    // use it during their own creation.
    New<ObserverStore>();
}

} // namespace Pellory
