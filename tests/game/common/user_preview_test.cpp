#include "game/common/ui/user_preview_cache.h"
#include "game/core/records/user_preview.h"
#include "tests/game/harness/game_fixture.h"

#include <numeric>

namespace Pellory {
namespace {

constexpr const char* path = "game/user/get_user_previews/";

using UserPreviewTest = GameTest;

TEST_F(UserPreviewTest, PlayersAreAskedForOnceAndInBatches) {
    const auto cache = New<UserPreviewCache>();
    Spy spy(cache->userPreviews);
    std::vector<int> ids(120);
    std::iota(ids.begin(), ids.end(), 2);
    cache->FetchOtherUsersIfNeeded(ids);
    cache->FetchOtherUsersIfNeeded(ids);
    const SentCall first = TakeCall(path);
    const SentCall second = TakeCall(path);
    const SentCall third = TakeCall(path);
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
    EXPECT_TRUE(first.Field("other_user_ids")->ends_with(",51"));
    EXPECT_TRUE(third.Field("other_user_ids")->starts_with("102,"));

    first.Answer(R"({"user_previews": {"2": {"user_id": 2, "username": "Willow"}, "3": {"user_id": 3}, "4": null}})");
    EXPECT_EQ(spy.TakeCount(), 1);
    EXPECT_EQ(cache->userPreviews.Get(2)->username, "Willow");
    second.Refuse("Not now");
    // The first answer contained no data about players 4 and 5, and the client doesn't ask for them again. The second
    // call was refused, so the client asks again for player 52, who was part of it.
    cache->FetchOtherUsersIfNeeded({2, 4, 5, 52, 102});
    ExpectCall(path, {{"other_user_ids", 52}});
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
}

} // namespace
} // namespace Pellory
