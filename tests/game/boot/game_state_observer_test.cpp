/*
 * Checks how an answer to a request for the whole game state is merged with what the stores hold
 * and with answers that came while the request was under way. A typical test fills the stores with
 * `Receive`, sends the request through `RequestState`, receives something newer, and only then
 * answers the held request with older data. The stores are singletons that are read directly
 * afterwards, so a row or a value shows which source has won. `RowIdsByMember` and `RowsWith`
 * serve the tests that treat many members alike; the others spell out their JSON. The order of
 * asking, receiving and answering is what matters in these tests.
 */
#include "engine/frame/frame_loop.h"
#include "game/boot/pellory_application.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/core/records/game_state.h"
#include "game/core/stores/user_store.h"
#include "game/equipment/model/equipment_store.h"
#include "game/events/model/clanchests/clan_reward_api.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/events/records/user_clan_chest.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/user_hero.h"
#include "game/home/model/city_store.h"
#include "game/home/records/construction.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/resource_update_controller.h"
#include "game/inventory/records/resource.h"
#include "game/realm/model/realm_store.h"
#include "game/research/model/action_record_store.h"
#include "game/research/model/requirement_store.h"
#include "game/research/records/action_record.h"
#include "game/research/records/user_requirement.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/records/subscription.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/quests/story_quest_store.h"
#include "net/remote_client_configuration.h"
#include "runtime/fields.h"
#include "tests/game/inventory/inventory_fixture.h"

#include <gmock/gmock.h>

#include <set>

namespace Pellory {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAre;

constexpr const char* statePath = "game/auth/resume_connection/";

class WholeState : public InventoryTest {
protected:
    // Lets the application send the request and takes it without answering. The caller decides
    // when to answer, so whatever it receives in between has come after the request was sent.
    SentCall RequestState() {
        PelloryApplication::Instance().CatchUp();
        return TakeCall(statePath);
    }

    /// Returns members of the game state, each with the ids of the rows that the client has now.
    static std::vector<std::pair<std::string, std::vector<int64_t>>> RowIdsByMember() {
        // The result is a copy of the ids, in the fixed order of the calls below. Loops can
        // therefore change the stores while they go through it, as
        // `KnowsWhatHadComeLongBeforeTheServerWroteIt` does.
        std::vector<std::pair<std::string, std::vector<int64_t>>> all;
        const auto addIds = [&](const char* member, const auto& rows) {
            const auto keys = rows.Keys();
            all.emplace_back(member, std::vector<int64_t>(keys.begin(), keys.end()));
        };
        addIds("explorations", CityStore::Instance().userExplorations);
        addIds("constructions", CityStore::Instance().userConstructions);
        addIds("user_lands", CityStore::Instance().userLands);
        addIds("resources", ResourceStore::Instance().serverResources);
        addIds("user_energy", ResourceStore::Instance().userEnergy);
        addIds("user_requirements", RequirementStore::Instance().userRequirements);
        addIds("user_heroes", HeroStore::Instance().userHeroes);
        addIds("hero_healing_timers", HeroStore::Instance().heroHealingTimers);
        addIds("user_items", ItemStore::Instance().userItems);
        addIds("group_items", ItemStore::Instance().groupItems);
        addIds("user_equipment_instances", EquipmentStore::Instance().userEquipmentInstances);
        addIds("user_clan_chests", ClanRewardStore::Instance().chests);
        addIds("bookmarks", RealmStore::Instance().bookmarks);
        addIds("user_march_rewards", RealmStore::Instance().userMarchRewards);
        addIds("blocked_users", BlockStore::Instance().blockedUsers);
        return all;
    }

    /// Returns an answer with all members of `RowIdsByMember`. Each has one row, with this id.
    static DictionaryRef RowsWith(int id) {
        // The `const` holds for the reference only. Members can still be added to the dictionary
        // to which it refers.
        const DictionaryRef answer;
        // Only the names are used here. The ids in the stores have no influence on the answer, so
        // the function gives the same result before and after a change.
        for (const auto& [member, keys] : RowIdsByMember()) {
            // Rewards of a march are a list under their id, while the other members have one
            // dictionary there. That dictionary repeats the id under three field names, so one
            // shape serves all of them: `RowsWith(2)` gives `{"2": {"land_id": 2, "hero_type": 2,
            // "instance_id": 2}}`.
            const Value row = member == "user_march_rewards"
                                  ? Value(ListRef{DictionaryRef{{"amount", 1}}})
                                  : Value(DictionaryRef{{"land_id", id}, {"hero_type", id}, {"instance_id", id}});
            answer[member] = DictionaryRef{{ToText(id), row}};
        }
        return answer;
    }
};

// Row 1 is there when the request is sent, and row 2 comes while it is under way. The answer lists
// no rows, which ends row 1 but says nothing about row 2.
TEST_F(WholeState, ReplacesWhatTheStoresHeldWhenItWasAskedFor) {
    // Quests have their rows one level deeper, under "instances", so `RowIdsByMember` can't cover
    // them and they are checked separately.
    const auto quests = [](int id) {
        return DictionaryRef{{"instances", DictionaryRef{{ToText(id), DictionaryRef{{"instance_id", id}}}}}};
    };
    Receive(RowsWith(1));
    Receive({{"story_quests", quests(1)}});
    Receive(R"({"unlootable_resources": {"1": 50}})");
    const SentCall state = RequestState();
    Receive(RowsWith(2));
    Receive({{"story_quests", quests(2)}});
    // The quests are not empty here: the answer brings quest 3. Quest 1 must go because the answer
    // lacks it, quest 2 must stay because it came later, and quest 3 must be added.
    const DictionaryRef empty{{"story_quests", quests(3)}, {"unlootable_resources", DictionaryRef()}};
    // Each member has to be present with an empty dictionary. That is how the answer says that no
    // rows are left, as opposed to not mentioning the member.
    for (const auto& [member, keys] : RowIdsByMember())
        empty[member] = DictionaryRef();
    state.Answer(Json::Write(DictionaryRef{{"game_state", empty}}));
    for (const auto& [member, keys] : RowIdsByMember())
        EXPECT_THAT(keys, ElementsAre(2)) << member;
    EXPECT_THAT(StoryQuestStore::Instance().storyQuestInstances.Keys(), UnorderedElementsAre(2, 3));
    EXPECT_EQ(ResourceStore::Instance().unlootableResources.Get(1), 0);
    log.TakeErrors(); // The tables have no furniture with these ids.
}

// Guards the other tests against new members: a dictionary that is added to `GameState` fails here
// until somebody has decided whether its rows can be removed.
TEST_F(WholeState, HasNoRowsThatTheseTestsForget) {
    // The function `RowIdsByMember` leaves out these members of the game state, because they are checked elsewhere, or
    // because the server never removes their rows.
    std::set<std::string> known{"unlootable_resources",
                                "notices_last_viewed_id_map",
                                "notices_map",
                                "user_subscriptions",
                                "user_equipment_attribute_unlocks",
                                "tutorial",
                                "competition_instances",
                                "competition_progresses",
                                "followers_full",
                                "followed_full",
                                "pending_gifts"};
    for (const auto& [member, keys] : RowIdsByMember())
        known.insert(member);
    for (const Field& field : FieldsOf<GameState>().All()) {
        // The choice goes by the text of the type's name, so fields of other types, such as plain
        // lists, are not checked here.
        if (TypeName(field.Type()).find("Dictionary") != std::string::npos)
            EXPECT_TRUE(known.contains(field.Key())) << field.Key() << " must be added to `Rows` or to this list";
    }
}

// The same text is received first and given as the answer last, with changes in between. The
// answer thus repeats an outdated state in full, and each difference from the changed state would
// show as a row that returns or a value that goes back.
TEST_F(WholeState, BringsBackNothingThatHasChangedSinceItWasAskedFor) {
    const CityStore& city = CityStore::Instance();
    const HeroStore& heroes = HeroStore::Instance();
    const RequirementStore& studies = RequirementStore::Instance();
    // Construction 3 is the control: nothing touches it later, so it must still be there at the
    // end. The group is missing on purpose, because it arrives only while the request is under
    // way.
    const char* before = R"({"game_state": {
        "explorations": {"1": {}}, "constructions": {"1": {}, "2": {"completion_date": 9000}, "3": {}},
        "hero_healing_timers": {"1": {"hero_type": 1}}, "hero_tier_timer": {"hero_type": 1},
        "hero_rank_timer": {"hero_type": 1}, "researches": [{"research_id": 1, "level": 2}],
        "user_requirements": {"1": {"requirement_id": 1, "level": 1}}, "resources": {"1": {"amount": 400}},
        "user_equipment_instances": {"1": {"instance_id": 1}},
        "entity_action_records": [{"entity_type": "USER", "action_id": 1, "amount": 4}],
        "user_subscriptions": {"club": {"product_id": "club", "expiry_date": 10}},
        "conversations": [{"id": 5, "conversation": {}}], "unlootable_resources": {"1": 300}}})";
    Receive(before);
    const SentCall state = RequestState();
    // Several kinds of change are mixed here: `null` removes a row or a timer, an empty list ends
    // what the list held, and other rows get new values. An amount of 0 is a value of its own that
    // must hold against the older 300.
    Receive(R"({"explorations": {"1": null}, "constructions": {"1": null, "2": {"completion_date": 10}},
        "hero_healing_timers": {"1": null}, "hero_tier_timer": null, "hero_rank_timer": null, "researches": [],
        "user_requirements": {"1": {"requirement_id": 1, "level": 2}}, "resources": {"1": {"amount": 900}},
        "user_equipment_instances": {"1": null}, "group_info": {"group_id": 7},
        "entity_action_records": [{"entity_type": "USER", "action_id": 1, "amount": 5}], "conversations": [],
        "user_subscriptions": {"club": {"product_id": "club", "expiry_date": 9000}},
        "unlootable_resources": {"1": 0}})");
    state.Answer(before);

    // Construction 1 was removed meanwhile and stays away. Construction 2 keeps the date 10
    // instead of going back to 9000.
    EXPECT_THAT(city.userConstructions.Keys(), UnorderedElementsAre(2, 3));
    EXPECT_EQ(city.userConstructions.Get(2)->completionDate, 10);
    EXPECT_EQ(studies.userRequirements.Get(1)->level, 2);
    EXPECT_EQ(ResourceStore::Instance().serverResources.Get(1)->amount, 900);
    // The answer has no "group_info", but that must not count as having left the group, which came
    // after the request.
    EXPECT_TRUE(GroupStore::Instance().groupInfo.Val());
    EXPECT_EQ(ActionRecordStore::Instance().userActionRecords.Get(1)->amount, 5);
    // Each of these had a row before the request and lost it while the request was under way. A
    // list that isn't empty means that the answer has brought the row back.
    for (const std::vector<int64_t>& ended :
         {city.userExplorations.Keys(), heroes.heroHealingTimers.Keys(), heroes.heroTierTimers.Keys(),
          heroes.heroRankTimers.Keys(), studies.researches.Keys(),
          EquipmentStore::Instance().userEquipmentInstances.Keys()})
        EXPECT_THAT(ended, IsEmpty());
    EXPECT_TRUE(ConversationStore::Instance().userConversations.IsEmpty());
    EXPECT_EQ(ResourceStore::Instance().unlootableResources.Get(1), 0);
    EXPECT_EQ(StoreStore::Instance().userSubscriptions.Get("club")->expiryDate, 9000);

    // The client could settle all these conflicts by itself, so it must not ask for the state
    // again. `IsTheOneThatWasAskedForLast` waits equally long and does expect another request.
    RunSeconds(6);
    EXPECT_THAT(UntakenCalls(), Not(Contains(statePath)));
}

// What counts is whether a change came before or after the request, not merely that there was one.
// Hero 2 is removed before it and hero 1 after it, so the same answer brings back hero 2 but not
// hero 1.
TEST_F(WholeState, KnowsWhatHasNotChangedSince) {
    const auto& heroes = HeroStore::Instance().userHeroes;
    const auto& chests = ClanRewardStore::Instance().chests;
    const char* before = R"({"game_state": {"user_clan_chests": {"1": {"clan_chest_id": 1}, "2": {"clan_chest_id": 1}},
        "researches": [], "followers_full": {}, "followed_full": {},
        "user_heroes": {"1": {"hero_type": 1}, "2": {"hero_type": 2}}}})";
    Receive(before);
    Receive(R"({"user_heroes": {"2": null}})");
    const SentCall state = RequestState();
    // This change comes through the answer to another call instead of `Receive`. Chest 1 must keep
    // its "collected" flag although the state's row lacks it, and chest 2, which that answer
    // doesn't mention, must stay as well.
    ClanRewardAPI::CollectClanChest(1, false, false, {}, {}, false);
    TakeCall(ClanRewardAPI::collectUserClanChestPath)
        .Answer(R"({"user_clan_chests": {"1": {"clan_chest_id": 1, "collected": true}}})");
    // The research and the followed user arrive under other names than the state uses: "research"
    // against "researches", and "followed" against "followed_full". The empty members of the state
    // must not erase them.
    Receive(R"({"user_heroes": {"1": null}, "research": {"research_id": 1, "level": 2},
        "followed": {"8": {"user_id": 8, "is_followed": true, "is_follower": true}}})");
    state.Answer(before);
    EXPECT_THAT(heroes.Keys(), ElementsAre(2));
    EXPECT_THAT(chests.Keys(), UnorderedElementsAre(1, 2));
    EXPECT_TRUE(chests.At(1)->collected);
    EXPECT_THAT(RequirementStore::Instance().researches.Keys(), ElementsAre(1));
    EXPECT_THAT(RelationshipStore::Instance().followed.Keys(), ElementsAre(8));
}

// The user stands beside "game_state" in the answer, not in it. The outer members must therefore
// give way to later changes, too: "Alice" came after the request, so "Al" is outdated.
TEST_F(WholeState, BringsBackNoFormerName) {
    const char* before = R"({"user": {"user_id": 1, "username": "Al"}, "game_state": {}})";
    Receive(before);
    const SentCall state = RequestState();
    Receive(R"({"user": {"user_id": 1, "username": "Alice"}})");
    state.Answer(before);
    EXPECT_EQ(UserStore::Instance().GetGameUser()->username, "Alice");
}

// The change names only "group_info", but the answer also brings the crew and its members outside
// "game_state". All three have to stay empty, or parts of a crew would be left without a
// membership.
TEST_F(WholeState, BringsNothingOfACrewThatWasLeftMeanwhile) {
    const GroupStore& crews = GroupStore::Instance();
    const char* before = R"({"group": {"id": 7}, "group_member_info": {"members": [{"user_id": 8}]},
        "game_state": {"group_info": {"group_id": 7, "role": 3}}})";
    Receive(before);
    const SentCall state = RequestState();
    Receive(R"({"group_info": null})");
    state.Answer(before);
    EXPECT_FALSE(crews.groupInfo.Val());
    EXPECT_FALSE(crews.group.Val());
    EXPECT_FALSE(crews.groupMemberInfo.Val()) << "the minimap would go on showing their homes";
}

// Either half of the news, the membership or the crew itself, makes the crew in the pending answer
// doubtful. The loop tries each of them alone, with a request of its own.
TEST_F(WholeState, BringsNoOlderCrewThanTheOneThatCameMeanwhile) {
    const GroupStore& crews = GroupStore::Instance();
    for (const char* change : {R"({"group_info": {"group_id": 7, "role": 3}})", R"({"group": {"id": 7}})"}) {
        const SentCall state = RequestState();
        Receive(change);
        state.Answer(R"({"group": {"id": 7, "name": "Old"}, "group_member_info": {"members": [{"user_id": 8}]},
            "game_state": {"group_info": {"group_id": 7, "role": 3}}})");
        // The client must ask for the crew separately, and this answer decides. The name becomes
        // "New", and the empty list of members replaces user 8 from the older answer.
        TakeCall("game/group/get_user_group_status_v2/")
            .Answer(R"({"group": {"id": 7, "name": "New"}, "group_member_info": {"members": []}})");
        EXPECT_EQ(crews.group.Val()->name, "New");
        EXPECT_THAT(crews.groupMemberInfo.Val()->members, IsEmpty()) << "after somebody has left";
        RunSeconds(6);
    }
}

// A change to one record says nothing about the others. Action 1 keeps the later amount 5 against
// the older 4, while action 2, which only the state contains, has to be added with 3.
TEST_F(WholeState, BringsWhatAnAnswerAboutSomethingElseLeftOut) {
    const SentCall state = RequestState();
    Receive(R"({"entity_action_records": [{"entity_type": "USER", "action_id": 1, "amount": 5}]})");
    // The list begins with `null` so that the test also shows that such an entry doesn't keep the
    // records behind it from being read.
    state.Answer(R"({"game_state": {"entity_action_records": [null,
        {"entity_type": "USER", "action_id": 1, "amount": 4}, {"entity_type": "USER", "action_id": 2, "amount": 3}]}})");
    const auto& deeds = ActionRecordStore::Instance().userActionRecords;
    EXPECT_EQ(deeds.At(1)->amount, 5);
    // A missing record counts as 0 here, so the test reports a wrong amount instead of reading
    // through an empty reference.
    EXPECT_EQ(deeds.Get(2) ? deeds.At(2)->amount : 0, 3);
}

// Where rows have versions, these decide instead of the order of arrival. Hero 1 goes from version
// 2 to 3 and takes the health 105, although the change came after the request. For hero 2 the
// state has only version 1, so the 90 of version 2 remains.
TEST_F(WholeState, BringsWhatFollowedAChangeWithinASecond) {
    const SentCall state = RequestState();
    Receive(R"({"user_heroes": {"1": {"hero_type": 1, "health": 200, "row_version": 2},
        "2": {"hero_type": 2, "health": 90, "row_version": 2}}})");
    state.Answer(R"({"game_state": {"user_heroes": {"1": {"hero_type": 1, "health": 105, "row_version": 3},
        "2": {"hero_type": 2, "health": 200, "row_version": 1}}}})");
    const auto& heroes = HeroStore::Instance().userHeroes;
    EXPECT_EQ(heroes.At(1)->health, 105);
    EXPECT_EQ(heroes.At(2)->health, 90);
}

// The removals arrive after the request, but their server time is ten seconds before that of the
// answer. The server thus wrote the state after the removals, and its rows have to return.
TEST_F(WholeState, KnowsWhatHadComeLongBeforeTheServerWroteIt) {
    Receive(RowsWith(1));
    const SentCall state = RequestState();
    // Each member is removed by an answer of its own, with the server's time. Without that time
    // only the order of arrival would be known, and the rows would have to stay away.
    for (const auto& [member, keys] : RowIdsByMember())
        Receive({{member, DictionaryRef{{"1", nullptr}}}, {"server_time", Now()}});
    RunSeconds(10);
    state.Answer(Json::Write(DictionaryRef{{"game_state", RowsWith(1)}, {"server_time", Now()}}));
    for (const auto& [member, keys] : RowIdsByMember())
        EXPECT_THAT(keys, ElementsAre(1)) << member;
    log.TakeErrors();
}

// An answer can arrive during a pause and be handled only afterwards. Its amount of 900 is then
// ten minutes old, so it must not win against the 40 of a state that the server wrote after the
// pause.
TEST_F(WholeState, IsNewerThanAnAnswerThatWaitedForTheEndOfAPause) {
    ReceiveResource(coins, 1000);
    GroupAPI::LeaveGroup(1, {}, {}, false);
    // The answer is made before the clock moves, so "server_time" holds the moment before the
    // pause.
    const auto answer = DictionaryRef{{"resources", Json::Parse(R"({"1": {"amount": 900}})")}, {"server_time", Now()}};
    // The call to leave has to be sent before the pause begins. Otherwise `LastTransfer` below
    // would not be the one that this test wants to answer.
    RunFrames();
    FrameLoop::SetPaused(true);
    network.LastTransfer().Answer(answer);
    clock.AdvanceSeconds(600);
    FrameLoop::SetPaused(false);
    RunFrames();
    // The test doesn't call `RequestState` here, because the client has to ask by itself when the
    // pause ends.
    TakeCall(statePath).Answer(Json::Write(
        DictionaryRef{{"game_state", Json::Parse(R"({"resources": {"1": {"amount": 40}}})")}, {"server_time", Now()}}));
    EXPECT_EQ(ResourceStore::Instance().GetDisplayedAmount(coins), 40);
}

// An answer that lay unread during a long pause can't be relied on as the current state. The test
// follows a chain of requests, each of which must lead to another one.
TEST_F(WholeState, IsAskedForAgainWhenItHasWaitedForTheEndOfAPause) {
    // `meanwhile` runs after the pause has begun and before the clock moves, so an answer that it
    // gives has waited for all of `seconds` when the frames run again.
    const auto pauseFor = [&](double seconds, auto&& meanwhile) {
        FrameLoop::SetPaused(true);
        meanwhile();
        clock.AdvanceSeconds(seconds);
        FrameLoop::SetPaused(false);
        RunFrames();
    };
    const SentCall missed = RequestState();
    pauseFor(1, [] {});
    // The transfer is kept because the second pause has to answer exactly this request, the one
    // that the end of the first pause has caused.
    const std::shared_ptr<ScriptedTransfer> resumed = network.transfers.back();
    TakeCall(statePath);
    missed.Answer();
    pauseFor(600, [&] { resumed->Answer(); });
    RunSeconds(6);
    TakeCall(statePath);
    // The next request fails with a 502, so the client still has no current state. Once the socket
    // is open, it must ask again within twelve seconds.
    network.LastTransfer().Answer({}, 502);
    RunFrames();
    network.LastSocket().Open();
    RunSeconds(12);
    TakeCall(statePath);
    log.TakeErrors(); // Other calls have failed, too.
}

// After a lost connection the client can't know whether the server has carried out the call. It
// must repeat the call under the same key until a state that was asked for afterwards settles the
// matter.
TEST_F(WholeState, LeavesACallInDoubtUntilAnotherShowsWhatItHasDone) {
    configuration->idempotencyKeysEnabled = true;
    const auto leaveCrew = [&] {
        GroupAPI::LeaveGroup(1, {}, {}, /*retry=*/false);
        RunFrames();
        return *network.LastTransfer().request.headers.Get("Idempotency-Key");
    };
    const SentCall state = RequestState();
    const std::string key = leaveCrew();
    network.LastTransfer().Fail("Reset by peer");
    RunFrames();
    // This state was asked for before the call was made, so it can't show what the call has done.
    // The key therefore stays the same.
    state.Answer();
    EXPECT_EQ(leaveCrew(), key);
    network.LastTransfer().Fail("Reset by peer");
    RunSeconds(6);
    // This request was sent after the calls had failed, so its answer does cover them. The next
    // attempt is a new action and needs a new key.
    TakeCall(statePath).Answer();
    EXPECT_NE(leaveCrew(), key);
    log.TakeErrors();
}

// The second request is dropped, sent again after a second and answered with 40. The first one is
// answered last, with 1000, and must be ignored because it was asked for earlier.
TEST_F(WholeState, IsTheOneThatWasAskedForLast) {
    ReceiveResource(coins, 1000);
    const SentCall first = RequestState();
    PelloryApplication::Instance().ResumeConnection();
    TakeCall(statePath).Drop();
    RunSeconds(1);
    TakeCall(statePath).Answer(R"({"game_state": {"resources": {"1": {"amount": 40}}}})");
    first.Answer(R"({"game_state": {"resources": {"1": {"amount": 1000}}}})");
    EXPECT_EQ(ResourceStore::Instance().GetDisplayedAmount(coins), 40);
    // Two requests for the game state were under way at the same time. The client can't know which answer is newer,
    // because the server may have served the first request last. So it must ask again.
    RunSeconds(6);
    TakeCall(statePath);
    log.TakeErrors(); // The dropped call has logged them.
}

// Production on the client changes the resource after the request, too, but it is only an
// estimate. It must not count as news from the server and keep the 40 out.
TEST_F(WholeState, KnowsBetterThanRoomsThatProduceByThemselves) {
    ReceiveConfig(R"({"is_passive_resource_collection": true})");
    const Handle<SceneNode> production = SceneNode::Create("Production");
    production->AddComponent<ResourceUpdateController>();
    ReceiveResource(coins, 1000, {{"rate", 1}});
    const SentCall state = RequestState();
    RunSeconds(2);
    state.Answer(R"({"game_state": {"resources": {"1": {"amount": 40}}}})");
    EXPECT_EQ(ResourceStore::Instance().GetDisplayedAmount(coins), 40);
}

// Only the answer to a request for the state may remove rows. The request here is refused, and a
// "game_state" that comes by another way merely adds row 2 and leaves row 1 alone.
TEST_F(WholeState, IsNoOtherAnswer) {
    Receive(RowsWith(1));
    RequestState().Refuse("Busy");
    Receive(DictionaryRef{{"game_state", RowsWith(2)}});
    for (const auto& [member, keys] : RowIdsByMember())
        EXPECT_THAT(keys, UnorderedElementsAre(1, 2)) << member;
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
