/*
 * Binds the player's state to the keys of its serialized form, with one entry in Describe for each
 * data member of GameState. The include list is long because the header only forward-declares the
 * record types, while this code works with their definitions. A LoginPacket carries this state
 * under its own game_state key, so the entries here also shape what a login delivers. A new member
 * needs a declaration in the header, an entry in Describe and, if it refers to a new record type,
 * that record's header in the list below.
 */
#include "game/core/records/game_state.h"

#include "game/chat/records/notice.h"
#include "game/chat/records/relationship.h"
#include "game/core/records/helpshift_context.h"
#include "game/core/records/user.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "game/events/records/check_in.h"
#include "game/events/records/competition_instance.h"
#include "game/events/records/user_clan_chest.h"
#include "game/groups/records/ally.h"
#include "game/groups/records/gift_request.h"
#include "game/groups/records/group.h"
#include "game/heroes/records/hero_timer.h"
#include "game/heroes/records/user_hero.h"
#include "game/home/records/construction.h"
#include "game/home/records/user_land_state.h"
#include "game/inventory/records/bank_account.h"
#include "game/inventory/records/energy.h"
#include "game/inventory/records/resource.h"
#include "game/inventory/records/user_counter_unit.h"
#include "game/realm/records/bookmark.h"
#include "game/realm/records/user_city.h"
#include "game/realm/records/user_march_reward.h"
#include "game/realm/records/world.h"
#include "game/realm/records/world_state_packet.h"
#include "game/research/records/action_record.h"
#include "game/research/records/user_requirement.h"
#include "game/store/records/active_campaign.h"
#include "game/store/records/subscription.h"
#include "game/story/records/conversation_instance.h"
#include "game/story/records/story_quest_state.h"
#include "game/story/records/tutorial_stage.h"
#include "runtime/fields.h"

namespace Pellory {

// Defaulted here and not in the header, so that the code which sets up the many Ref and container
// members is generated where the record types are complete. The starting values are those written
// in the header: the counters begin at 0 and the optionals without a value.
GameState::GameState() = default;

// Out of line like the constructor: destroying the members can mean destroying the records they
// refer to, which calls for complete types. Defaulting it in the header could force the includes
// above on code that only holds a GameState.
GameState::~GameState() = default;

// The keys are plain strings, so the compiler can't check them against the data. Renaming a C++
// member is harmless while its string stays the same, but changing a string cuts the member off
// from its data. No types are listed because each member pointer carries its own:
// &GameState::groupInviteCount already says that the value is an int.
void GameState::Describe(Fields<GameState>& fields) {
    // The entries follow the order of the declarations in the header, so comparing the two lists
    // from top to bottom shows whether a member lacks its entry.
    fields.Add("user_lands", &GameState::userLands)
        .Add("explorations", &GameState::explorations)
        .Add("constructions", &GameState::constructions)
        .Add("resources", &GameState::resources)
        .Add("unlootable_resources", &GameState::unlootableResources)
        .Add("notices_last_viewed_id_map", &GameState::noticesLastViewedIdMap)
        .Add("notices_map", &GameState::noticesMap)
        .Add("bank_account", &GameState::bankAccount)
        .Add("group_info", &GameState::groupInfo)
        .Add("group_invite_count", &GameState::groupInviteCount)
        .Add("group_invite_unread_count", &GameState::groupInviteUnreadCount)
        .Add("group_items", &GameState::groupItems)
        .Add("conversations", &GameState::conversations)
        .Add("transient_conversations", &GameState::transientConversations)
        .Add("raid_conversations", &GameState::raidConversations)
        .Add("user_requirements", &GameState::userRequirements)
        .Add("researches", &GameState::researches)
        .Add("user_heroes", &GameState::userHeroes)
        .Add("hero_tier_timer", &GameState::heroTierTimer)
        .Add("hero_rank_timer", &GameState::heroRankTimer)
        .Add("hero_healing_timers", &GameState::heroHealingTimers)
        .Add("user_items", &GameState::userItems)
        .Add("user_city", &GameState::userCity)
        .Add("world_state", &GameState::worldState)
        .Add("bookmarks", &GameState::bookmarks)
        .Add("world", &GameState::world)
        .Add("world_tags", &GameState::worldTags)
        .Add("user_subscriptions", &GameState::userSubscriptions)
        .Add("user_equipment_instances", &GameState::userEquipmentInstances)
        .Add("user_equipment_attribute_unlocks", &GameState::userEquipmentAttributeUnlocks)
        .Add("user_clan_chest_reward_stats", &GameState::userClanChestRewardStats)
        .Add("user_clan_chests", &GameState::userClanChests)
        .Add("tutorial", &GameState::tutorial)
        .Add("competition_instances", &GameState::competitionInstances)
        .Add("competition_progresses", &GameState::competitionProgresses)
        .Add("user_energy", &GameState::userEnergy)
        .Add("user_march_rewards", &GameState::userMarchRewards)
        .Add("ally_stats_info", &GameState::allyStatsInfo)
        .Add("blocked_users", &GameState::blockedUsers)
        .Add("story_quests", &GameState::storyQuests)
        .Add("entity_action_records", &GameState::entityActionRecords)
        .Add("followers_full", &GameState::followersFull)
        .Add("followed_full", &GameState::followedFull)
        .Add("num_pending_gifts", &GameState::numPendingGifts)
        .Add("pending_gifts", &GameState::pendingGifts)
        .Add("helpshift_context", &GameState::helpshiftContext)
        .Add("last_reported_message_timestamp", &GameState::lastReportedMessageTimestamp)
        .Add("last_reported_wall_comment_timestamp", &GameState::lastReportedWallCommentTimestamp)
        .Add("check_in_reward_status", &GameState::checkInRewardStatus)
        .Add("incoming_cross_promo_campaign", &GameState::incomingCrossPromoCampaign);
}

} // namespace Pellory
