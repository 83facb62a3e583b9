/*
 * Follows events, screens and errors from `SharedMetricsManager` to the places that receive them:
 * a call sent at once, a queue sent in batches, and the analytics service. Each has its own form
 * and limits, so one event is compared in all of them. The last test covers the crash reporter,
 * which gets the player's id and the log lines, also after the application has been restarted.
 */
#include "app/metrics/shared_metrics_manager.h"
#include "foundation/logging/logging.h"
#include "game/boot/metrics/crash_report_helper.h"
#include "game/boot/pellory_application.h"
#include "net/remote_client_configuration.h"
#include "platform/device/analytics_service.h"
#include "platform/device/attribution_service.h"
#include "platform/device/crash_reporter.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using testing::Contains, testing::ElementsAre, testing::EndsWith, testing::IsEmpty, testing::MatchesRegex;

constexpr const char* keyPath = "game/metrics/android/event/";
constexpr const char* batchPath = "game/metrics/send_experiment_events";

class Metrics : public GameTest {
protected:
    // Metrics have to be enabled before the application starts, and the login comes last. The
    // restart test calls this function a second time after `StopApplication`, so it must work
    // repeatedly.
    void SetUp() override {
        configuration->metricsEnabled = true;
        StartApplication();
        RunFrames(2);
        LoadSampleTables();
        LogIn();
    }

    // The call carries the events as JSON text in a form field, so the list has to be parsed from
    // it.
    ListRef TakeBatch() { return Json::Parse(*TakeCall(batchPath).Field("events")).AsList(); }

    AnalyticsService analytics;
    AttributionService attribution;
};

TEST_F(Metrics, EachDriverGetsAnEventInItsOwnForm) {
    Receive(R"({"resources": {"1": {"resource_type": 1, "amount": 8589934592}}})");
    const std::string essay(120, 'x');
    // The values probe the limits: analytics cuts the text of 120 characters to 100, and
    // `UINT64_MAX` is too large for a signed integer, so it gets that one as text. The call and
    // the batch keep the whole text.
    SharedMetricsManager::LogEvent("e", {{"a", 1}, {"b", nullptr}, {"c", essay}, {"d", UINT64_MAX}, {"f", 0.5f}});
    ExpectCall(keyPath, {{"key", "e__a_1__b_null__c_" + essay + "__d_18446744073709551615__f_0.5"}}).Answer();

    const DictionaryRef reported = analytics.events.at(0).parameters;
    EXPECT_EQ(reported.Get("a").Kind(), ValueKind::Int64);
    EXPECT_EQ(reported.Get("c"), essay.substr(0, 100));
    EXPECT_EQ(reported.Get("d"), "18446744073709551615");
    EXPECT_EQ(reported.Get("f").Kind(), ValueKind::Double);
    EXPECT_EQ(reported.Get("bank_points"), 0);
    EXPECT_EQ(analytics.userId, "1");
    EXPECT_EQ(attribution.customUserId, "1");

    // A screen causes no call of its own. It waits in the queue with the event above, so the batch
    // after 31 seconds has two entries.
    SharedMetricsManager::LogScreen("Shop");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    RunSeconds(31);
    const ListRef batch = TakeBatch();
    ASSERT_EQ(batch.Count(), 2);
    EXPECT_EQ(batch[0].Get("data_type"), 4);
    const Value data = Json::Parse(batch[0].Get("data").AsText());
    EXPECT_EQ(data.Get("c"), essay);
    EXPECT_FALSE(data.AsDictionary().Contains("townhall_level"));
    EXPECT_EQ(data.Get("resource_1"), 8589934592);
    // `At` and `IsNull` show that the member is present with a null value, unlike
    // "townhall_level", which is left out.
    EXPECT_TRUE(data.AsDictionary().At("client_locale").IsNull());
    EXPECT_EQ(batch[1].Get("event_name"), "ui_view_enter_Shop");
}

TEST_F(Metrics, AnIntervalOfZeroDropsTheQueueAndAPauseSendsIt) {
    ReceiveConfig(R"({"experiment_events_flush_interval": 0})");
    SharedMetricsManager::LogScreen("Dropped");
    RunSeconds(31);
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    // The new interval doesn't bring back what was dropped: the batch has one entry, "Sent". The
    // pause sends it without waiting for the 30 seconds.
    ReceiveConfig(R"({"experiment_events_flush_interval": 30})");
    SharedMetricsManager::LogScreen("Sent");
    PelloryApplication::Instance().OnApplicationPaused.Invoke();
    const ListRef batch = TakeBatch();
    ASSERT_EQ(batch.Count(), 1);
    EXPECT_EQ(batch[0].Get("event_name"), "ui_view_enter_Sent");
}

TEST_F(Metrics, ErrorsCarryTheVersionsAndABlockedOneReachesOnlyAnalytics) {
    Receive(R"({"device_config": {"metrics_error_key_blacklist": ["noisy"]}})");
    SharedMetricsManager::LogError("noisy");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    EXPECT_EQ(analytics.events.at(0).name, "Error_noisy");

    SharedMetricsManager::LogError("rare");
    EXPECT_THAT(*TakeCall(keyPath).Field("key"), MatchesRegex("Error_rare__cl_ver_.+__tt_ver_1__ab_ver_.+"));
}

TEST_F(Metrics, CrashReportsGetThePlayerAndEachLineOnceAfterARestart) {
    StopApplication();
    SetUp();
    CrashReporter& reporter = CrashReporter::Instance();
    EXPECT_EQ(reporter.UserId(), "1");
    EXPECT_EQ(reporter.CustomKey("BuildNumber"), PelloryApplication::Instance().ClientVersion());

    // Taking the lines empties the record, so the next check sees only the warning.
    reporter.TakeLines();
    Console::LogWarning("Low tide");
    EXPECT_THAT(reporter.TakeLines(), ElementsAre("Warning: Low tide\n"));
    // A line from another thread reaches the reporter only when the main thread runs a frame.
    // Joining the thread first makes sure that the line has been logged before the check.
    std::thread([] { Logging::Log("From afar"); }).join();
    EXPECT_THAT(reporter.TakeLines(), IsEmpty());
    RunFrames();
    EXPECT_THAT(reporter.TakeLines(), Contains(EndsWith("From afar")).Times(1));

    CrashReportHelper::SetKeyValue("mood", "");
    EXPECT_EQ(reporter.CustomKey("mood"), "None");
}

} // namespace
} // namespace Pellory
