/*
 * These tests run the client against a server that can't recognise a repeated call, and lose,
 * garble or refuse answers on purpose. The client must then not repeat a call that may already
 * have taken effect. Instead, it has to ask for the state and show what really happened. Begin
 * switches the keys off and starts the game, and faults are injected just before the call that
 * they should hit. Afterwards, the tests count the requests or compare the client's stores with
 * the server.
 */
#include "app/launch_settings.h"
#include "game/boot/pellory_application.h"
#include "game/chat/model/chat_api.h"
#include "game/chat/model/private_chat_api.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/wall.h"
#include "game/common/records/reward.h"
#include "game/core/api/user_api.h"
#include "game/equipment/model/equipment_api.h"
#include "game/events/model/errands/duration_quest_api.h"
#include "game/events/model/errands/duration_quest_store.h"
#include "game/groups/model/ally_api.h"
#include "game/groups/model/gift_api.h"
#include "game/groups/model/group_api.h"
#include "game/heroes/model/hero_api.h"
#include "game/home/model/city_api.h"
#include "game/home/model/city_store.h"
#include "game/home/ui/ui_home_service.h"
#include "game/inventory/model/inventory_api.h"
#include "game/realm/model/calls/shard_api.h"
#include "game/realm/model/calls/world_api.h"
#include "game/research/model/requirement_api.h"
#include "game/store/model/catalogue/store_api.h"
#include "game/story/model/quests/story_quest_api.h"
#include "net/remote_client.h"
#include "tests/launch/goods.h"
#include "tests/launch/room_fixture.h"
#include "ui/views/view_manager.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using LocalServer::Fault;

// The neighbour with whom the player trades, chats and becomes friends in these tests.
constexpr int hazel = 900001;
constexpr const char* statePath = "game/auth/resume_connection/";

/// Makes calls that must not take effect twice, such as those by which the player pays or writes. The server refuses
/// most of them here. That is enough, because the test only counts how often each call arrives.
void PayAndSpeak() {
    // Each call permits a retry. So it is up to the client to hold back when the server has no
    // keys, and that is what the count of requests shows.
    constexpr bool retry = true;
    AllyAPI::BuyAlly(hazel, 1, 5, {}, {}, retry);
    ChatAPI::SendGlobalMessage("Hello", {}, {}, retry);
    ChatAPI::SendCrossGlobalChat("Hello", {}, {}, retry);
    ChatAPI::SendGroupChat(1, "Hello", false, {}, {}, retry);
    ChatAPI::SendGroupScoutReport(1, 1, {}, {}, retry);
    ChatAPI::SendGroupCombatReport(1, 1, {}, {}, retry);
    ChatAPI::ReportPlayer({.message = "Hello", .authorId = hazel}, {}, {}, retry);
    CityAPI::AttackLandPve(1, {1}, {}, {}, {}, retry);
    CityAPI::StartBuildingConstruction(2, 2, 3, true, {}, {}, retry);
    CityAPI::SpeedupBuildingConstruction(2, {}, {}, retry);
    CityAPI::SpeedupBuildingConstructionToken(2, 101, 1, 0, {}, {}, retry);
    CityAPI::StartLandExploration(1, false, {}, {}, retry);
    CityAPI::SpeedupLandExploration(1, {}, {}, retry);
    CityAPI::SpeedupLandExplorationToken(1, 101, 1, 0, {}, {}, retry);
    DurationQuestAPI::RefreshCityQuestsWithRewardedVideo({}, {}, retry);
    DurationQuestAPI::RefreshClanQuestsWithRewardedVideo({}, {}, retry);
    GiftAPI::SendGiftRequest(hazel, RewardType::RESOURCE, 1, {}, 10, "For you", {}, {}, retry);
    GroupAPI::CreateGroup("New Crew", "NEW", "", true, true, true, "en", {}, {}, retry);
    HeroAPI::HireHero(1, {}, {}, retry);
    HeroAPI::HealHero(1, 10, {}, {}, {}, retry);
    HeroAPI::SpeedupHeroHeal(1, {}, {}, retry);
    HeroAPI::SpeedupHeroHealWithTokens(1, 101, 1, 0, {}, {}, retry);
    HeroAPI::FeedHero(1, {{1, 1}}, {}, {}, retry);
    HeroAPI::TierHero(1, 2, true, {}, {}, {}, retry);
    HeroAPI::BuyTierSpeedup(1, 2, {}, {}, retry);
    HeroAPI::SpeedupTierUpWithTokens(1, 2, 101, 1, 0, {}, {}, retry);
    HeroAPI::SpeedupTierUpWithResources(1, 2, {}, {}, {}, retry);
    HeroAPI::RankUp(1, 2, true, {}, {}, retry);
    HeroEquipmentAPI::Buy(1, "product", {}, {}, retry);
    HeroEquipmentAPI::IncreaseXpWithEnergy(1, EquipmentProgressionType::A, 1, 1, 1, {}, {}, retry);
    HeroEquipmentAPI::ApplyXpAndUpgradeProgressionLevel(1, EquipmentProgressionType::A, 1, 1, 1, 1, {}, {}, retry);
    ItemAPI::PurchaseItemsWithPoints(101, 1, {}, {}, retry);
    PrivateChatAPI::SendPrivateMessage(hazel, "Hello", {}, {}, retry);
    PurchaseAPI::BuyLocalStoreProduct("pellory.speedup", 1, {}, {}, retry);
    PurchaseAPI::SpeedupProductCooldownWithPoints("pellory.speedup", 0, {}, {}, retry);
    PurchaseAPI::SpeedupProductCooldownWithTokens("pellory.speedup", 101, 1, 0, {}, {}, retry);
    RequirementAPI::StartResearch(1, 1, {}, 0, {}, {}, {}, retry);
    RequirementAPI::CompleteResearchWithPoints(1, 1, {}, {}, retry);
    RequirementAPI::SpeedupResearchWithTokens(1, 1, 101, 1, 0, {}, {}, retry);
    ResourceAPI::UseResourceTokens(1, 1, {}, {}, retry);
    ResourceAPI::UseEnergyItems(1, 1, {}, {}, retry);
    ShardAPI::TransferUser(2, 1, {}, {}, retry);
    StoryQuestAPI::ChooseChoice(1, 1, true, {}, {}, retry);
    StoryQuestAPI::CompleteStoryQuestStage(1, {}, {}, retry);
    UserAPI::ConsumeRenameToken(1, "Annabel", {}, {}, retry);
    UserAPI::SelectAvatar(1, 1, {}, {}, retry);
    WallAPI::PostWallComment(hazel, "Hello", {}, {}, retry);
    WorldAPI::ApplyInstantSpell(1, 0, 0, {}, {}, {}, retry);
    WorldAPI::CreateBookmark(1, 1, "Here", Bookmark::Type::DEFAULT, {}, {}, retry);
    WorldAPI::MoveUserReusableMarch(MarchType::USER_REUSABLE, 1, 0, 0, 0, {}, {}, {}, retry);
    WorldAPI::SendUserReusableMarch({1}, {}, {}, {}, {}, retry);
}

/// Tests a server that doesn't support idempotency keys. It serves every call that arrives, even a repeated one.
class ServerWithoutKeys : public RoomLaunchTest {
protected:
    void Begin(const LocalServer::Beginning& beginning) {
        // Has to come before the start of the game, so that the client runs without keys from its
        // first call.
        LaunchSettings::serverConfiguration->idempotencyKeysEnabled = false;
        StartNewGame(beginning);
    }
};

TEST_F(ServerWithoutKeys, ServesWhateverCountsOnlyOnce) {
    const std::pair<const char*, Fault> faults[] = {
        {"dropped before it is served", Fault::Drop()},
        {"dropped after it was served", Fault::DropInBody()},
        {"garbled", Fault::Garble()},
        {"late", Fault::Delay()},
        {"502", Fault::Answer(502, "<html>Back soon")},
        {"503", Fault::Answer(503, "<html>Back soon")},
    };
    Begin({.livingRoom = 3, .crew = 1});
    HashSet<std::string> paths;
    bool isNoting = true;
    // Notes the paths while PayAndSpeak runs for the first time, which saves keeping a second list
    // of them. The flag then ends the noting, so that calls made in the background later aren't
    // held to the count.
    PelloryApplication::Instance().GetRemoteClient().AddRemoteCallPrehook(
        [&](const std::string& path, const RemoteParameters&) {
            if (isNoting)
                paths.Add(path);
        });
    PayAndSpeak();
    isNoting = false;
    // Gives the first round time to finish without faults. It accounts for the first request to
    // each path.
    Play(30);
    size_t timesCalled = 1;
    for (const auto& [what, fault] : faults) {
        SCOPED_TRACE(what);
        for (const std::string& path : paths)
            server.Inject(path, fault);
        PayAndSpeak();
        // Leaves a minute in which a forbidden repetition would arrive. Delayed answers are
        // released only after it, so the client has long stopped waiting for them.
        Play(60);
        server.ReleaseDelayed();
        // Each fault may add a single request per path. After the six faults, the count is
        // therefore seven.
        ++timesCalled;
        for (const std::string& path : paths)
            EXPECT_EQ(server.Requests(path).size(), timesCalled) << path;
    }
    // Although nothing was repeated, the client must end up with the same goods as the server.
    Await([&] { return GoodsAtOdds(server).empty(); });
    log.TakeErrors();
}

TEST_F(ServerWithoutKeys, WhatALostAnswerHasDoneIsShown) {
    // Each entry names a call that ends a construction, its land, the time to skip before it and
    // the function that makes it. Completing needs a construction that has run out, hence the 600
    // seconds. A speed-up needs one that is still running, hence 0.
    const struct {
        const char* path;
        int landId;
        double secondsBefore;
        void (*end)(int landId);
    } endings[] = {
        {"game/city/complete_building_construction/", 2, 600, [](int id) { UIHomeService::CompleteConstruction(id); }},
        {"game/city/speedup_building_construction/", 3, 0, [](int id) { UIHomeService::ConstructionSpeedup(id); }},
    };
    Begin({.livingRoom = 3});
    const CityStore& city = CityStore::Instance();
    for (const auto& [path, landId, secondsBefore, end] : endings) {
        SCOPED_TRACE(path);
        const auto level = [&] { return *city.userLands.At(landId)->buildingLevel; };
        const int levelBefore = level();
        UIHomeService::UpgradeBuildingOnLand(landId);
        Await([&] { return city.userConstructions.Contains(landId); });
        Skip(secondsBefore);
        server.Inject(path, Fault::DropInBody());
        // Refuses the request for the state as well, so the client has to ask again before it can
        // learn what happened.
        server.Inject(statePath, Fault::Refuse("Busy", 500));
        end(landId);
        // Both must hold: the level has risen by exactly one, and the construction is gone from
        // the store.
        Await([&] { return level() == levelBefore + 1 && !city.userConstructions.Contains(landId); });
        player.Tap("Okay");
    }
    log.TakeErrors();
}

TEST_F(ServerWithoutKeys, WhateverIsRefusedShowsHowThingsAre) {
    Begin({.livingRoom = 3});
    const CityStore& city = CityStore::Instance();
    UIHomeService::UpgradeBuildingOnLand(2);
    Await([&] { return city.userConstructions.Contains(2); });
    // Cuts off the WebSocket, so that the client receives no pushes any more.
    server.Inject(LocalServer::Request::handshake, Fault::Drop(), LocalServer::Server::always);
    // The fault on the handshake is already in place, so the client can't connect again after
    // this.
    server.DropSockets();
    Play(5);
    // Ends the construction on the server in the player's name, without the client taking part.
    server.Perform(1, "game/city/speedup_building_construction/", {{"land_id", 2}});
    Play(1);
    // The rest of the test proves something only if the client still believes in the construction.
    ASSERT_TRUE(city.userConstructions.Contains(2));
    // The server has nothing left to complete and refuses. The client must take that as a reason
    // to look up how things are.
    UIHomeService::CompleteConstruction(2);
    Await([&] { return !city.userConstructions.Contains(2); });
    log.TakeErrors();
}

TEST_F(ServerWithoutKeys, AnErrandWhoseAnswerWasLostIsGone) {
    constexpr const char* listPath = "game/duration_quests/get_quests/";
    Begin({.livingRoom = 2});
    const DurationQuestMap& errands = DurationQuestStore::Instance().cityQuestMap;
    const int callsBefore = CountRequests(statePath);
    server.Inject(listPath, Fault::DropInBody());
    DurationQuestAPI::GetQuests({}, {}, false);
    Play(10);
    // A list that was merely read changes nothing, so its loss must not cause a request for the
    // whole state. It is simply fetched again.
    EXPECT_EQ(CountRequests(statePath), callsBefore) << "nothing but the list can have been lost";
    DurationQuestAPI::GetQuests({}, {}, false);
    Await([&] { return !errands.IsEmpty(); });
    const int64_t id = errands.Keys().at(0);
    DurationQuestAPI::StartCityQuest(id, {}, {}, false);
    // The date is set once the start has arrived. Only then can the time be skipped until the
    // errand is due.
    Await([&] { return errands.At(id)->completionDate > 0; });
    Skip(600);
    server.Inject("game/duration_quests/collect_city_quest/", Fault::DropInBody());
    // The server hands out the reward, but the client never hears of it. The errand must still
    // vanish from the store.
    DurationQuestAPI::CollectCityQuest(id, {}, {}, /*retry=*/true);
    Await([&] { return !errands.Contains(id); });
    log.TakeErrors();
}

TEST_F(ServerWithoutKeys, ALineWhoseAnswerWasLostIsInTheConversation) {
    Begin({.livingRoom = 2});
    // Each of the two adds the other, so that the relationship exists on both sides before they
    // chat.
    for (const auto& [from, to] : {std::pair(1, hazel), {hazel, 1}})
        server.Perform(from, "game/relationship/add_relationship/", {{"other_user_id", to}});
    ViewManager::Instance().PresentView("Social/PrivateChatDialog", "dialog", {hazel});
    player.WaitForView("Social/PrivateChatDialog");
    server.Inject("game/private_message/send_private_message/", Fault::DropInBody());
    player.Type("Message", "Are you in?");
    player.Tap("Send");
    // Waits for exactly one message: none would mean that the lost answer hid it, and two that it
    // was sent again. The list may be missing at first, hence the check for null.
    Await([] {
        const auto ids = PrivateChatStore::Instance().privateMessageIdListByUser.Get(hazel);
        return ids && ids->Count() == 1;
    });
    player.Tap("Okay");
    log.TakeErrors();
}

TEST_F(ServerWithoutKeys, IsAskedForTheStateByOneCallAtATime) {
    Begin({});
    // Drops every request outside the WebSocket, so that neither the calls nor the requests for
    // the state succeed.
    server.Disturb([](const LocalServer::Request& request) {
        return request.overSocket ? std::nullopt : std::optional(Fault::Drop());
    });
    const int callsBefore = CountRequests(statePath);
    for (int tap = 0; tap < 10; ++tap) {
        GroupAPI::LeaveGroup(1, {}, {}, /*retry=*/false);
        Play(2);
    }
    Play(40);
    // At least one full round of four tries must have been made. The calls and the wait take 60
    // seconds, which leaves room for 60 / 8 = 7.5 rounds of four tries, thus 30 requests. Ten
    // failed calls that each asked for the state separately could exceed that.
    EXPECT_GE(CountRequests(statePath) - callsBefore, 4);
    EXPECT_LE(CountRequests(statePath) - callsBefore, 30) << "four tries and a pause take eight seconds at least";

    server.ChangePlayer(R"({"bank_account": {"points": 77}})");
    server.ClearFaults();
    // Once calls get through again, the client must reach the server's state, including the
    // changed points.
    Await([&] { return GoodsAtOdds(server).empty(); });
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
