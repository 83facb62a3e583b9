/*
 * Calls the API classes and compares the path and fields of the requests they queue with the
 * expected ones. One request is also answered, to check that the answer is parsed into records and
 * reaches the success callback. The metrics calls depend on a server time received beforehand.
 */
#include "game/core/api/metrics_api.h"
#include "game/core/api/user_api.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "game/core/split_tests/experiment_event.h"
#include "game/equipment/model/equipment_scout_api.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using CoreCalls = GameTest;

TEST_F(CoreCalls, UserCallsSendTheirFieldsAndReadTheirAnswers) {
    // The ampersand shows that a reserved character reaches the field unchanged.
    UserAPI::ConsumeRenameToken(601, "Bob & Co", {}, {});
    ExpectCall("game/user/consume_rename_token/", {{"item_id", 601}, {"new_name", "Bob & Co"}});
    UserAPI::SelectAvatar(1, 7, {}, {});
    ExpectCall("game/user/select_avatar/", {{"avatar_type", 1}, {"avatar_id", 7}});
    UserAPI::GetUserPreviews({4, 5}, {}, {});
    ExpectCall("game/user/get_user_previews/", {{"other_user_ids", ListRef{4, 5}}});
    EquipmentScoutAPI::GetEquippedEquipmentForUser(4, {}, {});
    ExpectCall("game/equipment/scout/scout_equipped_equipment", {{"target_user_id", 4}});

    Outcome<Ref<OtherUsersPacket>> found;
    UserAPI::SearchByName("Ann", found.Success(), found.Failure());
    ExpectCall("game/user/search_by_name/", {{"username", "Ann"}})
        .Answer(R"({"other_users": {"4": {"user": {"username": "Ann"}}}})");
    // The JSON key is the text "4", but the parsed map is looked up by number.
    EXPECT_EQ(found.answer->otherUsers.At(4)->user->username, "Ann");
}

TEST_F(CoreCalls, ExperimentEventsCarryTheServersTime) {
    // This time has to arrive first, because the events below are expected to carry 500 as their
    // timestamp.
    Receive(R"({"server_time": 500})");
    // An empty list must not cause a request at all.
    MetricsAPI::SendExperimentEvents({});
    EXPECT_TRUE(UntakenCalls().empty());

    const DictionaryRef data{{"step", 2}};
    MetricsAPI::SendExperimentEvent("tap", data);
    // The dictionary travels as JSON text within the field, and 4 is the number written for
    // DataType::Json.
    ExpectCall("game/metrics/send_experiment_event",
               {{"event_name", "tap"}, {"timestamp", 500}, {"data_type", 4}, {"data", R"({"step":2})"}});

    MetricsAPI::SendExperimentEvents({ToValue(ExperimentEvent("tap", ExperimentEvent::DataType::Json, data))});
    EXPECT_EQ(Json::Parse(TakeCall("game/metrics/send_experiment_events").Field("events").value()),
              Json::Parse(R"([{"event_name": "tap", "data_type": 4, "data": "{\"step\":2}", "timestamp": 500}])"));
}

} // namespace
} // namespace Pellory
