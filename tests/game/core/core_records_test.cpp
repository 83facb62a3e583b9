/*
 * Parses JSON literals into login, configuration and user records and checks the values and
 * fallbacks that their accessors give. The inputs mix present, empty, null and missing members,
 * because the records must tell some of these apart.
 */
#include "game/core/records/client_configs.h"
#include "game/core/records/game_config.h"
#include "game/core/records/game_state.h"
#include "game/core/records/login_packet.h"
#include "game/core/records/pricing_config.h"
#include "game/core/records/startup_notice.h"
#include "game/core/records/user.h"
#include "runtime/fields.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

TEST(LoginPacket, KeepsAnAbsentSliceApartFromAnEmptyOne) {
    // This context collects members that no record field claims, so a key that is not mapped makes
    // the test fail below.
    StrictReadContext context;
    const auto packet = FromJson<Ref<LoginPacket>>(R"({
        "access_token": "a", "user": {"user_id": 7}, "cluster_id": 2, "tech_tree_branch_info": [["hero", "items"]],
        "game_state": {"followers_full": {}, "researches": null}, "asset_resolution_config": {"skip_cdn": true},
        "device_config": {"metrics_error_key_blacklist": ["noisy"]}, "startup_notice": {"type": 1, "text": "Closed"}
    })",
                                                   context);
    EXPECT_THAT(context.unknownMembers, testing::IsEmpty());
    // An empty object gives a record, while followed_full, which is missing, and researches, which
    // is null, both stay unset.
    EXPECT_TRUE(packet->gameState->followersFull);
    EXPECT_FALSE(packet->gameState->followedFull || packet->gameState->researches);
    EXPECT_TRUE(packet->deviceConfig->IsLowMemoryDevice());
    EXPECT_FALSE(packet->deviceConfig->IsMetricsErrorKeyValid("noisy"));
    EXPECT_TRUE(StartupNoticeExtension::IsBlocking(*packet->startupNotice));
    // The notice has no action text, so the fallback is expected.
    EXPECT_EQ(StartupNoticeExtension::GetSafeActionText(*packet->startupNotice), "View");
}

TEST(GameConfig, ReadsMapsKeyedByNamesAndNumbers) {
    const auto config = FromJson<Ref<GameConfig>>(R"({
        "pricing": {"time_resource_prices": {"RES2": [{"seconds": 60, "points": 5}]}},
        "equipment_progression_vector_xp_resource_types": {"A": 3}, "pve_attack_difficulty_rating": {"0.8": "Hard"},
        "rewarded_video_watch_limits_by_type": {"1": 4}, "tutorial_rename_token_id": null, "ws_disconnect_tolerance": 0
    })");
    // Keys are converted to the type of the map: "RES2" and "A" by enumeration name, "0.8" to a
    // float, and "1" to the enumerator with that number.
    EXPECT_EQ(config->pricing->timeResourcePrices.At(ResourceType::RES2).at(0).points, 5);
    EXPECT_EQ(config->equipmentProgressionVectorXpResourceTypes.At(EquipmentProgressionType::A), 3);
    EXPECT_EQ(config->pveAttackDifficultyRating.At(0.8f), "Hard");
    EXPECT_EQ(config->rewardedVideoWatchLimitsByType.At(RewardedVideoRewardType::SPEEDUP), 4);
    EXPECT_FALSE(config->tutorialRenameTokenId);
    // An explicit 0 must be kept and not be mistaken for a missing member, which gives 5 as in the
    // next line.
    EXPECT_EQ(config->WsDisconnectTolerance(), 0);
    EXPECT_EQ(GameConfig().WsDisconnectTolerance(), 5);
}

TEST(UserExtension, SplitsATagFromAName) {
    // A tag needs a "[" with a "]" somewhere after it; otherwise the whole text is the name. Text
    // before the tag is dropped, and the space after it stays in the name. The "é" takes two bytes
    // in UTF-8, so finding the brackets and cutting the text must count in the same unit.
    const std::tuple<const char*, std::optional<std::string>, const char*> cases[] = {
        {"[ABC] Bob", "ABC", " Bob"},   {"Bob", std::nullopt, "Bob"}, {"Bob]x[", std::nullopt, "Bob]x["},
        {"[Bob", std::nullopt, "[Bob"}, {"é[A]b", "A", "b"},
    };
    for (const auto& [text, tag, name] : cases) {
        const auto [groupTag, username] = UserExtension::SplitTagAndUsername(text);
        EXPECT_EQ(groupTag, tag) << text;
        EXPECT_EQ(username, name) << text;
    }
}

} // namespace
} // namespace Pellory
