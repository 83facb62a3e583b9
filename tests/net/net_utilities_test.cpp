/*
 * Exercises the small helpers that the remote client builds on: retry waits, configuration
 * loading, the map of client information, lenient and strict JSON reading, saved objects and
 * shipped files. Most tests share a fixture that holds one file path in a temporary folder. They
 * write content there, call a helper on it, and check both the result and the errors that the log
 * has captured.
 */
#include "engine/frame/routine.h"
#include "engine/scene/scene_node.h"
#include "net/client_information_utility.h"
#include "net/device_id_controllers.h"
#include "net/exponential_backoff.h"
#include "net/json_utility.h"
#include "net/serialization_utility.h"
#include "net/streaming_assets_utility.h"
#include "platform/device/device.h"
#include "platform/storage/device_storage.h"
#include "tests/net/remote_fixture.h"
#include "tests/support/temp_folder.h"

namespace Nuvo {
namespace {

using testing::Each, testing::ElementsAre, testing::HasSubstr, testing::Not, testing::SizeIs, testing::StartsWith,
    testing::ThrowsMessage;

class NetUtilities : public EngineTest {
protected:
    std::filesystem::path Write(std::string_view content) const {
        WriteFileAtomically(file, content);
        return file;
    }

    LogCapture log;
    // `folder` must stay above `file` and `storage`. Members are initialised in the order of their
    // declaration, and both of these are built from its path.
    TempFolder folder;
    std::filesystem::path file = folder.Path() / "file.json";
    DeviceStorage storage{folder.Path()};
    TestClientInformation information;
};

// Moves the backoff once and resets it before recording, so the expected lists also show that
// `Reset` returns to the first step. The floor itself isn't a step: with a floor of 8 and a factor
// of 2, the first recorded value is 16.
std::vector<float> Steps(ExponentialBackoff&& backoff, int count) {
    backoff.MoveNext();
    backoff.Reset();
    std::vector<float> steps;
    while (count-- > 0)
        steps.push_back(backoff.MoveNext());
    return steps;
}

TEST(ExponentialBackoff, GrowsFromItsFloorToItsLimit) {
    const ScopedRandom random([] { return 0.5; });
    EXPECT_THAT(Steps({8, 2, 100}, 5), ElementsAre(16, 32, 64, 100, 100));
    // A floor of 0 would stay 0 when multiplied, so the steps are expected to start at 1. In the
    // next line, a negative limit means that there is none.
    EXPECT_THAT(Steps({0, 2, 3}, 4), ElementsAre(1, 2, 3, 3));
    EXPECT_THAT(Steps({1, 3, -1}, 3), ElementsAre(3, 9, 27));
    // With the random number fixed at 0.5, each wait lies halfway between 1 and the step without
    // jitter. The steps 4, 8, 10 and 10 thus give 2.5, 4.5, 5.5 and 5.5.
    EXPECT_THAT(Steps(ExponentialBackoffWithJitter(2, 2, 10), 4), ElementsAre(2.5, 4.5, 5.5, 5.5));
    EXPECT_THAT(Steps(ExponentialBackoffWithJitter(0, 2, 60), 2), ElementsAre(1, 1.5));
}

TEST_F(NetUtilities, AConfigurationFileGoesOverTheShippedValues) {
    const auto config = RemoteClientConfiguration::Load(Write(
        R"({"appServerDomain": "a.test", "clientSecret": "s", "assetServerCDN": "cdn", "assetServerDomain": "origin"})"));
    EXPECT_EQ(config->AppServerUrl(), "a.test");
    EXPECT_EQ(config->clientSecret, "s");
    // The file doesn't mention this field, so its value has to come from the shipped
    // configuration.
    EXPECT_TRUE(config->useSecureWebSocket);
    EXPECT_EQ(config->AssetServerUrl(), "cdn");
    config->SkipAssetServerCDN();
    EXPECT_EQ(config->AssetServerUrl(), "origin");
}

TEST_F(NetUtilities, ABadConfigurationNamesItsFileAndField) {
    const auto load = [&] { RemoteClientConfiguration::Load(file); };
    // Nothing has written the file yet, so this first load fails on reading and not on content.
    // That is an `IoError`, whereas the cases below expect a `DataError`.
    EXPECT_THAT(load, ThrowsMessage<IoError>(HasSubstr(file.string())));
    // Pairs of a file's content and the start of the message after the file's path. List entries
    // are counted from 0, so `appServerHeaders.1.value` is in the second header. For the missing
    // certificate, only the field is compared, and the rest of the message is left open.
    const std::pair<std::string, std::string> cases[] = {
        {"{\n\"a\" 1}", "line 2"},
        {"null", "expected a dictionary"},
        {R"({"appServerSecurePort": "high"})", "appServerSecurePort: expected a number"},
        {R"({"appServerSecurePort": "443"})", "appServerSecurePort: expected a number, found a text"},
        {R"({"useSecureWebSocket": 1})", "useSecureWebSocket: expected a truth value, found a number"},
        {R"({"clientSecret": 1234})", "clientSecret: expected a text, found a number"},
        {R"({"subscriptionServerPort": 70000})", "subscriptionServerPort: expected a port"},
        {R"({"appServerDomain": "https://a.test"})", "appServerDomain: expected a host"},
        {R"({"appServerHeaders": [{"name": "x"}]})", "appServerHeaders.0.name: there is no such field"},
        {R"({"caFile": "missing.pem"})", "caFile: "},
        {R"({"caFile": "file.json"})", "caFile: expected the path of a certificate file"},
        {R"({"appServerHostHeader": "a.test\r\nX: y"})", "appServerHostHeader: expected a host"},
        {R"({"subscriptionServerHostHeader": "a.test/x"})", "subscriptionServerHostHeader: expected a host"},
        {R"({"appServerHeaders": [{"header": "A", "value": "b"}, {"header": "A", "value": "b\r\n\r\nPOST /"}]})",
         "appServerHeaders.1.value: expected a text without control characters"},
        {R"({"appServerHeaders": [{"header": "A: b\r\nB", "value": ""}]})", "appServerHeaders.0.header: expected"},
        {R"({"appServerHeaders": [{"header": "content-length", "value": "0"}]})",
         "appServerHeaders.0.header: expected"},
    };
    // Each case overwrites the same file, which `load` reads afresh whenever it is called.
    for (const auto& [content, fault] : cases) {
        Write(content);
        EXPECT_THAT(load, ThrowsMessage<DataError>(StartsWith(file.string() + ": " + fault)));
    }
}

TEST_F(NetUtilities, ClientInformationLeavesOutWhatIsUnknownOrShared) {
    struct UnseededDevice : Device {
        std::string UniqueIdentifier() const override { return "cfcd208495d565ef66e7dff9f98764da"; }
        std::string AndroidId() const override { return "9774d56d682e549c"; }
        std::string Locale() const override { return "en_GB"; }
        std::string BuildModel() const override { throw Error("No such field"); }
    };
    // This map has to be taken before the `UnseededDevice` below exists, because it must contain
    // the `android_id` that the other map lacks.
    const DictionaryRef usual = ClientInformationUtility::GetClientInformationMap(information);
    EXPECT_EQ(usual, ClientInformationUtility::GetClientInformationMap(information));
    EXPECT_THAT(log.TakeMessages(), Each(Not(HasSubstr(usual.At("android_id").AsText()))));

    // The device isn't passed to `GetClientInformationMap`. Constructing it is enough for the next
    // map to report its values.
    UnseededDevice device;
    device.RetrieveAppSetId();
    const DictionaryRef map = ClientInformationUtility::GetClientInformationMap(information);
    // The list fixes the order of the keys too. `android_id` is left out altogether, while
    // `vantle_uuid` keeps its key with a null value.
    EXPECT_THAT(map.Keys(), ElementsAre("bundle_id", "vantle_uuid", "os_name", "android_advertising", "app_set_id",
                                        "ether_map", "os_version", "device_model", "hardware_version",
                                        "limit_ad_tracking", "screen_width", "screen_height", "locale", "os_build"));
    EXPECT_TRUE(map.At("vantle_uuid").IsNull());
    EXPECT_EQ(map.At("locale"), "en-GB");
    // `BuildModel` throws, yet the map is complete and has the model. The failure shows only as an
    // error in the log.
    EXPECT_EQ(map.At("device_model"), device.Model());
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Error getting ClientInformation.Device")));
}

TEST_F(NetUtilities, TheLoginWaitsABoundedTimeForBothPlugins) {
    const auto node = SceneNode::Create("Plugins");
    node->AddComponent<AppSetIdController>();
    // Only one of the two plugins exists so far. After 1.2 seconds, the routine with a limit of 1
    // second has given up, which counts as success but logs an error. The one with 10 seconds
    // still waits, and ends soon after the second plugin is added.
    const auto patient = RunningRoutine::Start(&information, ClientInformationUtility::InitializeAsync(10));
    const auto hasty = RunningRoutine::Start(&information, ClientInformationUtility::InitializeAsync(1));
    RunSeconds(1.2);
    EXPECT_TRUE(hasty->Succeeded());
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("maximum allotted time of 1 seconds")));
    EXPECT_FALSE(patient->IsDone());

    node->AddComponent<PlayInstallReferrerController>();
    RunSeconds(0.1);
    EXPECT_TRUE(patient->Succeeded());
}

TEST_F(NetUtilities, IntegersAreReadLenientlyAndTimestampsStrictly) {
    // Fractions are cut off, and what can't be read becomes 0. 3'000'000'000 is above the largest
    // `int`, 2'147'483'647. Two errors are expected for the six values, so most of these
    // conversions are silent.
    for (const auto& [token, number] : std::vector<std::pair<Value, int>>{
             {"12", 12}, {true, 1}, {2.5, 2}, {nullptr, 0}, {"abc", 0}, {3'000'000'000, 0}})
        EXPECT_EQ(JsonUtility::GetInt(token), number);
    EXPECT_THAT(log.TakeErrors(), SizeIs(2));

    ReadContext context;
    std::optional<DateTime> date;
    TimestampJsonConverter::Read(60.5, date, context);
    EXPECT_EQ(date, DateTime::UnixEpoch().AddSeconds(60.5));
    EXPECT_THROW(TimestampJsonConverter::Read("60", date, context), DataError);
    // `emplace` returns a plain `DateTime&`, which selects the reading of a required date, where
    // null is refused. For the optional date in the next line, null is valid and clears the value
    // it holds.
    EXPECT_THROW(TimestampJsonConverter::Read(nullptr, date.emplace(), context), DataError);
    TimestampJsonConverter::Read(nullptr, date, context);
    EXPECT_FALSE(date);
}

TEST_F(NetUtilities, SavedObjectsComeBackAndDamagedOnesAreDeleted) {
    using Scores = Dictionary<int64_t, std::string>;
    // The key 5'000'000'000 doesn't fit into 32 bits, and the texts cover a character outside of
    // ASCII and an empty one.
    const Scores scores{{5'000'000'000, "é"}, {1, ""}};
    // The parameter is there only for its type, so that both formats go through the same steps.
    const auto check = [&]<class Utility>(Utility) {
        Utility::Save(file, scores);
        EXPECT_EQ(Utility::template Load<Scores>(file), scores);
        // Cutting off the last byte leaves a file that exists but is incomplete, in either format.
        std::filesystem::resize_file(file, std::filesystem::file_size(file) - 1);
        EXPECT_FALSE(Utility::template Load<Scores>(file));
        EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Error deserializing object, deleting it.")));
        EXPECT_FALSE(Utility::template Load<Scores>(file)) << "and, now that it is gone, without an error";
    };
    check(JsonSerializationUtility());
    check(BinarySerializationUtility());

    BinarySerializationUtility::Save(file, scores);
    // A whole file that is read as the wrong type gives nothing either, but it must survive,
    // unlike a damaged one.
    EXPECT_FALSE(BinarySerializationUtility::Load<int>(file));
    EXPECT_TRUE(std::filesystem::exists(file));
}

TEST_F(NetUtilities, AShippedFileReachesOneOfItsTwoCallbacks) {
    // Both callbacks append to `heard`, so a call of both would show up as joined texts. The
    // routine must end within `Start`, because `heard` is returned right after it.
    const auto read = [&] {
        std::string heard;
        RunningRoutine::Start(&information, StreamingAssetsUtility::GetJsonStreamingAssetAsync<int>(
                                                file, [&](int number) { heard += ToText(number); },
                                                [&](const std::string& error) { heard += error; }));
        return heard;
    };
    EXPECT_EQ(read(), "File does not exist");
    // The file starts with a UTF-8 byte order mark, which the reader has to skip. The literal is
    // split because the 7 would otherwise be taken as another digit of the last hexadecimal
    // escape.
    Write("\xEF\xBB\xBF"
          "7");
    EXPECT_EQ(read(), "7");
    Write("[]");
    EXPECT_THAT(read(), HasSubstr("expected a number"));
}

} // namespace
} // namespace Nuvo
