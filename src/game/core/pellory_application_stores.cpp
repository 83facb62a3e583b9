/*
 * Creates most of the game's stores, one after another, when PreInitialize calls it. The results
 * of New are dropped, since other code reaches a store through its static instance. The stores for
 * preferences, login and the user are made by the Instantiate functions instead, and PreInitialize
 * makes the ObserverStore right after this list.
 */
#include "game/core/help/helpshift_store.h"
#include "game/core/pellory_application.h"
#include "game/core/split_tests/experiment_store.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_store.h"
#include "game/events/checkin/check_in_store.h"
#include "game/events/clanchests/clan_reward_store.h"
#include "game/events/competitions/competition_store.h"
#include "game/events/errands/duration_quest_store.h"
#include "game/heroes/model/hero_store.h"
#include "game/home/model/city_store.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/reports/realm_activity_report_store.h"
#include "game/research/action_records/action_record_store.h"
#include "game/research/attributes/attribute_store.h"
#include "game/research/requirements/requirement_store.h"
#include "game/services/timers/timer_store.h"
#include "game/services/unfolding/unfolding_store.h"
#include "game/social/chat/model/block_store.h"
#include "game/social/chat/model/chat_store.h"
#include "game/social/chat/model/mail_store.h"
#include "game/social/chat/model/notice_store.h"
#include "game/social/chat/model/private_chat_store.h"
#include "game/social/chat/model/relationship_store.h"
#include "game/social/groups/model/gift_state_store.h"
#include "game/social/groups/model/group_store.h"
#include "game/store/catalogue/store_api.h"
#include "game/store/catalogue/store_store.h"
#include "game/store/cross_promo/cross_promo_store.h"
#include "game/store/video/rewarded_video_store.h"
#include "game/story/conversations/conversation_store.h"
#include "game/story/quests/story_quest_store.h"
#include "game/story/tutorial/tutorial_store.h"

namespace Pellory {

// The order is behaviour: a store may use those before it, and hooks on one key run in this order.
void PelloryApplication::CreateStores() {
    New<UnfoldingStore>();
    New<AttributeStore>();
    // Only constructed here. PreInitialize calls its Initialize once the whole list exists and a
    // listener is attached.
    New<TechTreeStore>();
    New<BankStore>();
    New<GroupStore>();
    New<CityStore>();
    New<RealmStore>();
    New<NoticeStore>();
    New<BlockStore>();
    New<ResourceStore>();
    New<RequirementStore>();
    // Notifications with a server timestamp need this store. A store above this line can't
    // schedule one in its constructor, but those below can.
    New<TimeSyncStore>();
    // The stores above can't read the server's configuration while they are being constructed.
    New<ConfigStore>();
    New<DurationQuestStore>();
    New<ItemStore>();
    New<EquipmentStore>();
    New<ExperimentStore>();
    New<HeroStore>();
    New<ClanRewardStore>();
    New<CompetitionStore>();
    New<ConversationStore>();
    // OnSubscriptionConnected uses this store without checking that it exists, so it must be made
    // before a connection can open.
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
    // The last store can use all the others in its constructor, and its hooks run after theirs. A
    // new store is best added here, because an insertion further up changes what runs before what.
    New<GiftStateStore>();
}

} // namespace Pellory
