/*
 * Declares one large record that groups the player's data by subject, from lands and heroes to
 * quests and gifts. Its members come in three forms that differ in how they express absence: an
 * optional can have no value, a Ref can be empty, and a plain int is just a number. Code that
 * takes its part of the state must therefore check for presence in the way that fits the member.
 * The record holds data only, and its Describe function links the members to their keys.
 */
#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

// Forward declarations are enough here because the members hold these records through Ref. Code
// that looks inside a record must include that record's own header.
struct ActiveCampaign;
struct AllyStatsInfo;
struct BankAccount;
struct Bookmark;
struct ClanChestRewardStats;
struct CompetitionInstance;
struct Construction;
struct EntityActionRecord;
struct Exploration;
struct GiftRequest;
struct GroupCounterUnit;
struct HelpshiftContext;
struct HeroHealingTimer;
struct HeroRankTimer;
struct HeroTierTimer;
struct Notice;
struct Relationship;
struct Research;
struct StoryQuestGameState;
struct User;
struct UserCheckInRewardStatus;
struct UserCity;
struct UserClanChest;
struct UserCompetition;
struct UserConversation;
struct UserCounterUnit;
struct UserEnergy;
struct UserEquipmentAttributeUnlock;
struct UserEquipmentInstance;
struct UserGroupInfo;
struct UserHero;
struct UserLandState;
struct UserMarchReward;
struct UserRaidConversation;
struct UserRequirement;
struct UserResource;
struct UserSubscription;
struct UserTransientConversation;
struct UserTutorialStage;
struct World;
struct WorldStatePacket;
struct WorldTag;

/// The player's whole state, of which each store takes its part. Many members are optional, because for some stores, a
/// missing member means "no change", and an empty one means "none".
struct GameState : Object {
    // Test the optional before using the dictionary. Treating a missing value like an empty
    // dictionary would turn "no change" into "none" for a store that tells them apart.
    std::optional<Dictionary<int64_t, Ref<UserLandState>>> userLands;
    std::optional<Dictionary<int64_t, Ref<Exploration>>> explorations;
    std::optional<Dictionary<int64_t, Ref<Construction>>> constructions;
    std::optional<Dictionary<int, Ref<UserResource>>> resources;
    std::optional<Dictionary<int, int64_t>> unlootableResources;
    std::optional<Dictionary<int, int>> noticesLastViewedIdMap;
    // The inner vector is not optional, so a key that is present always has a list, though the
    // list may be empty. Only the map as a whole can be missing.
    std::optional<Dictionary<int, std::vector<Ref<Notice>>>> noticesMap;
    // No optional is needed around a Ref, because an empty Ref already stands for a missing
    // record.
    Ref<BankAccount> bankAccount;
    Ref<UserGroupInfo> groupInfo;
    // A plain int can't tell a missing value from a real 0, so these two counters can't express
    // "no change" as the optional members do.
    int groupInviteCount = 0;
    int groupInviteUnreadCount = 0;
    std::optional<Dictionary<int, Ref<GroupCounterUnit>>> groupItems;
    // The conversations come as lists without keys, so finding one means searching, and nothing in
    // the type rules out duplicates.
    std::optional<std::vector<Ref<UserConversation>>> conversations;
    std::optional<std::vector<Ref<UserTransientConversation>>> transientConversations;
    std::optional<std::vector<Ref<UserRaidConversation>>> raidConversations;
    std::optional<Dictionary<int, Ref<UserRequirement>>> userRequirements;
    std::optional<std::vector<Ref<Research>>> researches;
    std::optional<Dictionary<int, Ref<UserHero>>> userHeroes;
    Ref<HeroTierTimer> heroTierTimer;
    Ref<HeroRankTimer> heroRankTimer;
    std::optional<Dictionary<int, Ref<HeroHealingTimer>>> heroHealingTimers;
    std::optional<Dictionary<int, Ref<UserCounterUnit>>> userItems;
    Ref<UserCity> userCity;
    Ref<WorldStatePacket> worldState;
    std::optional<Dictionary<int, Ref<Bookmark>>> bookmarks;
    Ref<World> world;
    std::optional<std::vector<Ref<WorldTag>>> worldTags;
    std::optional<Dictionary<std::string, Ref<UserSubscription>>> userSubscriptions;
    std::optional<Dictionary<int64_t, Ref<UserEquipmentInstance>>> userEquipmentInstances;
    // Both levels are optional, so a lookup takes several checks. To read the entry 7 → 3, make
    // sure that the outer dictionary exists, that it contains 7, that the value under 7 is
    // present, and that this inner dictionary contains 3.
    std::optional<Dictionary<int64_t, std::optional<Dictionary<int64_t, Ref<UserEquipmentAttributeUnlock>>>>>
        userEquipmentAttributeUnlocks;
    Ref<ClanChestRewardStats> userClanChestRewardStats;
    std::optional<Dictionary<int64_t, Ref<UserClanChest>>> userClanChests;
    // Has two optional levels like userEquipmentAttributeUnlocks, so a key can be present while
    // its inner dictionary is missing.
    std::optional<Dictionary<int, std::optional<Dictionary<int, Ref<UserTutorialStage>>>>> tutorial;
    std::optional<Dictionary<int64_t, Ref<CompetitionInstance>>> competitionInstances;
    std::optional<Dictionary<int64_t, Ref<UserCompetition>>> competitionProgresses;
    std::optional<Dictionary<int, Ref<UserEnergy>>> userEnergy;
    std::optional<Dictionary<int64_t, std::vector<Ref<UserMarchReward>>>> userMarchRewards;
    Ref<AllyStatsInfo> allyStatsInfo;
    std::optional<Dictionary<int, Ref<User>>> blockedUsers;
    Ref<StoryQuestGameState> storyQuests;
    std::optional<std::vector<Ref<EntityActionRecord>>> entityActionRecords;
    std::optional<Dictionary<int, Ref<Relationship>>> followersFull;
    std::optional<Dictionary<int, Ref<Relationship>>> followedFull;
    // This count is a field of its own and is not computed from pendingGifts, so it can be set
    // while that dictionary is missing.
    int numPendingGifts = 0;
    std::optional<Dictionary<int64_t, Ref<GiftRequest>>> pendingGifts;
    Ref<HelpshiftContext> helpshiftContext;
    // Optional, so that having no timestamp differs from a timestamp of 0.
    std::optional<int64_t> lastReportedMessageTimestamp;
    std::optional<int64_t> lastReportedWallCommentTimestamp;
    Ref<UserCheckInRewardStatus> checkInRewardStatus;
    Ref<ActiveCampaign> incomingCrossPromoCampaign;

    GameState();
    // Overrides the virtual destructor of Object, so deleting a GameState through an Object
    // pointer also destroys these members. Declaring it suppresses the implicit move operations,
    // so std::move on a whole GameState doesn't move its containers.
    ~GameState() override;

    static void Describe(Fields<GameState>& fields);
};

} // namespace Pellory
