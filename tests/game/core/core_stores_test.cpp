/*
 * Feeds server messages to the application and checks what the core stores make of them: the
 * server's time, the configuration, rules about the client and the state of the connection.
 * Preferences and the observable blackboard are set directly instead. Clocks are moved by hand or
 * by running frames, so a result can depend on whether a frame has passed since a message. Stores
 * are mostly reached as singletons; a new PreferenceStore is created where reading back saved
 * values matters.
 */
#include "game/boot/internet_connection_controller.h"
#include "game/boot/pellory_application.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/observer_store.h"
#include "game/core/stores/preference_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/stores/user_store.h"
#include "net/remote_client.h"
#include "net/remote_client_configuration.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "platform/device/device.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

using CoreStores = GameTest;

TEST_F(CoreStores, TheServersTimeStandsStillDuringAFrame) {
    const ManualClock device(DateTime::FromUnixSeconds(1000), TimeSpan::FromHours(2));
    const TimeSyncStore& time = TimeSyncStore::Instance();
    RunFrames();
    EXPECT_EQ(time.CurrentServerTimestamp(), 1000);
    // The message puts the server 5 seconds behind the device. The frame's time stays at 1000
    // until the next frame, but the thread-safe reading changes at once.
    Deliver(R"({"server_time": 995})");
    EXPECT_EQ(time.CurrentServerTimestamp(), 1000);
    EXPECT_EQ(TimeSyncStore::CurrentServerTimeThreadSafe().ToUnixSeconds(), 995);

    RunFrames();
    // The new frame starts at server time 995, so 1055 is 60 seconds away. Converting to the
    // client's time adds the 5 seconds, and the local date also adds the device's offset of 2
    // hours.
    EXPECT_EQ(time.TimeRemained(1055).TotalSeconds(), 60);
    EXPECT_EQ(time.ServerToClientTimestamp(2000), 2005);
    EXPECT_EQ(time.ServerToLocalClientDateTime(DateTime(2026, 1, 1)), DateTime(2026, 1, 1, 2, 0, 5));

    StopApplication();
    // The difference is read through a static method, so it must be reset when the application
    // stops.
    EXPECT_EQ(TimeSyncStore::ClientServerTimeDifference(), TimeSpan());
}

TEST_F(CoreStores, TheServersClockIsNotSetBackByTheDelayOfAnAnswer) {
    const ManualClock device(DateTime::FromUnixSeconds(1000));
    // The cases build on each other, so their order matters. 997 and 996 would set the clock back
    // by 1 and 2 seconds, which passes for delay, and 998 is kept. 1001 moves it forward and is
    // taken; 990 is 11 seconds back, too much for a delay, and is taken too.
    for (const auto& [told, expected] : {std::pair{998, 998}, {997, 998}, {996, 998}, {1001, 1001}, {990, 990}}) {
        Deliver(Format(R"({{"server_time": {0}}})", told));
        EXPECT_EQ(TimeSyncStore::CurrentServerTimeThreadSafe().ToUnixSeconds(), expected) << told;
    }
}

TEST_F(CoreStores, SpeedUpsArePricedOnTheCurve) {
    const ConfigStore& store = ConfigStore::Instance();
    // Without any prices the result is -1, not 0, which would mean free.
    EXPECT_EQ(store.ConvertSecondsToPoints(30), -1);
    // The entries are out of order on purpose; prices between them are only right if the store
    // sorts them.
    ReceiveConfig(R"({"pricing": {
        "time_point_prices": [{"seconds": 3600, "points": 50}, {"seconds": 0, "points": 1}, {"seconds": 60, "points": 5}],
        "time_resource_prices": {"2": [{"seconds": 40, "points": 90}, {"seconds": 20, "points": 10}]}}})");

    // Between two entries the price is interpolated and rounded up: 30 seconds cost 1 + 4 * 30 /
    // 60 = 3, and 61 seconds cost 5 + 45 / 3540, which becomes 6. Beyond the last entry the price
    // stays at 50, and negative times cost 0.
    for (const auto& [seconds, price] : {std::pair{0, 1}, {30, 3}, {60, 5}, {61, 6}, {3600, 50}, {10000, 50}, {-1, 0}})
        EXPECT_EQ(store.ConvertSecondsToPoints(seconds), price) << seconds;
    EXPECT_EQ(store.GetSpeedupPrice(0, true), 0);
    EXPECT_EQ(store.GetSpeedupPrice(-5, false), 0);
    EXPECT_EQ(store.GetSpeedupPrice(-5, true), 1);

    const DateTime now = TimeSyncStore::Instance().CurrentServerTime();
    // An end date in the past costs nothing, unlike the negative number of seconds above with the
    // same flag.
    EXPECT_EQ(store.GetSpeedupPrice(now.AddSeconds(-3), true), 0);
    // The fraction of a second is dropped: 60.7 costs as much as 60, while 61 would cost 6.
    EXPECT_EQ(store.GetSpeedupPrice(now.AddSeconds(60.7), true), 5);

    // Only the second resource has prices. 30 seconds lie halfway between 20 and 40, which gives
    // 10 + 80 / 2 = 50. Below the first entry its price of 10 applies, but 0 seconds cost nothing.
    EXPECT_THAT(store.ConvertSecondsToResources(30).Values(), ElementsAre(0, 50, 0));
    EXPECT_THAT(store.ConvertSecondsToResources(5).Values(), ElementsAre(0, 10, 0));
    EXPECT_THAT(store.ConvertSecondsToResources(0).Values(), ElementsAre(0, 0, 0));
}

TEST_F(CoreStores, EachConfigurationReplacesAllButThePricing) {
    ConfigStore& store = ConfigStore::Instance();
    Spy spy(store.gameConfig);
    Deliver(R"({"config": {"ping_period": 10, "pricing": {"create_group_point": 7}}, "device_config": {}})");
    Deliver(
        R"({"config": {"battle_fury_durations": {"1": 5, "x": 6, "-2": 7}, "store_points_purchases_enabled": false}})");
    // Null members must leave both stored configurations as they are.
    Receive(R"({"config": null, "device_config": null})");

    // The observer is told once for all three messages. The second configuration has neither a
    // ping period nor pricing: the period falls back to 0, but the pricing of the first one
    // remains.
    EXPECT_EQ(spy.TakeCount(), 1);
    EXPECT_EQ(ConfigStore::Config().pingPeriod, 0);
    EXPECT_EQ(store.Pricing().createGroupPoint, 7);
    // Keys that are not integers are dropped, here "x"; negative ones are kept.
    EXPECT_THAT(ConfigStore::Config().battleFuryDurations.Keys(), ElementsAre("1", "-2"));
    EXPECT_TRUE(store.GetDeviceConfig());
    EXPECT_FALSE(store.StorePointsPurchasesEnabled());

    // With this switched off, both purchase flags read as true, whatever the server says.
    configuration->IAPEnabled = false;
    ReceiveConfig(R"({"store_points_purchases_enabled": false, "store_iap_purchases_enabled": false})");
    EXPECT_TRUE(store.StorePointsPurchasesEnabled() && store.StoreIapPurchasesEnabled());
}

TEST_F(CoreStores, TheSocketIsOpenedForTheLastClusterNamed) {
    Deliver(R"({"cluster_id": 7})");
    EXPECT_EQ(PelloryApplication::Instance().GetRemoteClient().ClusterId(), 7);
}

TEST_F(CoreStores, TypedNamesFollowTheServersPattern) {
    const auto accepts = [](char32_t typed) { return UserExtension::ValidateUsernameCharacters(typed) == typed; };
    EXPECT_TRUE(accepts(U'é'));
    EXPECT_FALSE(accepts('!'));
    // An unclosed bracket is no valid pattern. The error is logged, characters are then no longer
    // restricted, and the rest of the configuration still applies.
    ReceiveConfig(R"({"username_allowed_char_regex_string": "[", "ping_period": 3})");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("pattern")));
    EXPECT_TRUE(accepts('!'));
    EXPECT_EQ(ConfigStore::Config().pingPeriod, 3);

    // Tags are turned into capitals. "ß" has no single capital in the standard case mapping and
    // stays as it is.
    EXPECT_TRUE(UserExtension::ValidateTagCharacters(U'é') == U'É');
    EXPECT_TRUE(UserExtension::ValidateTagCharacters(U'ß') == U'ß');
}

TEST_F(CoreStores, RulesCanAskAboutTheClient) {
    const auto isMet = [](const std::string& rule) {
        return FromJson<Ref<PrerequisiteSet>>(R"({"user_meta": )" + rule + "}")->AreMet();
    };
    Receive(R"({"user": {"avatar_id": 12}})");
    // The avatar id is a number, but rules compare it with text.
    EXPECT_TRUE(isMet(R"({"eq": ["avatar_id", "12"]})"));
    EXPECT_FALSE(isMet(R"({"eq": ["channel_id", "12"]})"));
    const std::string minor = Split(PelloryApplication::Instance().ClientVersion(), ".").at(1);
    EXPECT_TRUE(isMet(R"({"eq": ["client_version_minor", ")" + minor + R"("]})"));
    // A name the client doesn't know has the value -1 and logs an error instead of throwing.
    EXPECT_TRUE(isMet(R"({"eq": ["shoe_size", "-1"]})"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("shoe_size is not yet supported")));
}

TEST_F(CoreStores, TheInternetIsLostWhenTheServersTimeIsOverdue) {
    ConnectivityStore& store = ConnectivityStore::Instance();
    const auto isConnectedAfter = [&](double seconds) {
        clock.AdvanceSeconds(seconds);
        store.CheckInternetConnectivity();
        return store.InternetConnected();
    };
    ReceiveConfig(R"({"ping_period": 10})");
    PelloryApplication::Instance().OnSubscriptionConnected();
    TakeCall("game/auth/resume_connection/").Answer("{}");
    TakeCall("game/duration_quests/get_quests/").Answer("{}");
    // No server time has come since the connection, so even 100 seconds of silence are no loss.
    EXPECT_TRUE(isConnectedAfter(100));
    Deliver(R"({"server_time": 1})");
    // With a ping period of 10, 24 seconds without a server time are tolerated, but 26 are not.
    // The loss also ends the subscription.
    EXPECT_TRUE(isConnectedAfter(24));
    EXPECT_FALSE(isConnectedAfter(2));
    EXPECT_FALSE(store.SubscriptionConnected());

    // The loss alone opens no socket. The next server time restores the internet, and then a new
    // socket can bring back the subscription.
    EXPECT_TRUE(network.sockets.empty());
    Receive(R"({"server_time": 1})");
    EXPECT_TRUE(store.InternetConnected());
    network.LastSocket().Open();
    RunFrames();
    EXPECT_TRUE(store.SubscriptionConnected());

    struct OfflineDevice : Device {
        bool IsInternetReachable() const override { return false; }
    } offline;
    // No time passes here, so the unreachable network alone causes the loss.
    EXPECT_FALSE(isConnectedAfter(0));
}

TEST_F(CoreStores, WithoutTheSubscriptionEveryCheckFailsAndOutagesAreCounted) {
    ConnectivityStore& store = ConnectivityStore::Instance();
    SceneNode::Create("Connection")->AddComponent<InternetConnectionController>();
    RunFrames();
    EXPECT_FALSE(store.InternetConnected());
    // The value is set by hand to reveal when the controller checks again: not within 9.5 seconds,
    // but before 10.5.
    store.internet.SetVal(true);
    RunSeconds(9.5);
    EXPECT_TRUE(store.InternetConnected());
    RunSeconds(1);
    EXPECT_FALSE(store.InternetConnected());

    ReceiveConfig(R"({"ws_disconnect_tolerance": 2})");
    // With a tolerance of 2, the third disconnection in a row is the first one over it. A
    // connection starts the count afresh.
    for (const bool isOver : {false, false, true}) {
        PelloryApplication::Instance().OnSubscriptionDisconnected();
        EXPECT_EQ(store.SubscriptionDisconnectedOverTolerance(), isOver);
    }
    PelloryApplication::Instance().OnSubscriptionConnected();
    EXPECT_FALSE(store.SubscriptionDisconnectedOverTolerance());
}

TEST_F(CoreStores, VolumesAreClampedAnnouncedOnceAndKept) {
    std::vector<float> heard;
    PreferenceStore::Instance().MusicVolumeChanged.Add([&](float amount) { heard.push_back(amount); });
    for (const float amount : {1.5f, -0.2f, 0.0f, 0.25f})
        PreferenceStore::Instance().SetMusicVolumeAmount(amount);
    // 1.5 is clamped to 1, which the volume already was, and -0.2 to 0, so the following 0 is no
    // change either. Only two changes are announced.
    EXPECT_THAT(heard, ElementsAre(0, 0.25f));
    EXPECT_EQ(New<PreferenceStore>()->MusicVolumeAmount(), 0.25f);
    EXPECT_EQ(PreferenceStore::Instance().MasterVolumeAmount(), 1);
}

TEST_F(CoreStores, ThereAreAlwaysThreeReviewSlots) {
    PreferenceStore::Instance().SetLastReviewDate(44);
    // Without usable slots the last review date fills the first one. Known slots keep their
    // places, and missing ones become 0. Of slots with other names, the three latest dates are
    // kept in descending order, duplicates included.
    for (const auto& [stored, expected] : std::vector<std::pair<const char*, std::vector<int64_t>>>{
             {"{}", {44, 0, 0}},
             {"{broken", {44, 0, 0}},
             {R"({"Slot_1": 5})", {0, 5, 0}},
             {R"({"a": 5, "b": 9, "c": 7, "d": 9})", {9, 9, 7}},
         }) {
        DeviceStorage::Preferences().Set("last_review_slots", stored);
        const Dictionary<std::string, int64_t> slots = New<PreferenceStore>()->ReviewSlots();
        EXPECT_EQ((std::vector{slots.At("Slot_0"), slots.At("Slot_1"), slots.At("Slot_2")}), expected) << stored;
        EXPECT_EQ(slots.Count(), 3);
    }
}

TEST_F(CoreStores, TheBlackboardTellsAtOnceEvenInsideAFramesTransaction) {
    ObserverStore& board = ObserverStore::Instance();
    Spy spy;
    board.SetObservableData("room", 1);
    EXPECT_EQ(board.Observe("room", spy.Observer<const Value&, const Value&>()), Value(1));
    Deliver(R"({"cluster_id": 1})");
    board.SetObservableData("room", 1);
    // Setting an equal value tells nobody unless the third argument forces it. No frame runs
    // before the counts are taken, so observers must be told immediately.
    EXPECT_EQ(spy.TakeCount(), 0);
    board.SetObservableData("room", 1, true);
    board.ClearObservableData("room");
    EXPECT_EQ(spy.TakeCount(), 2);
}

} // namespace
} // namespace Pellory
