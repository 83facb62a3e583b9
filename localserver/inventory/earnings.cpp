/*
 * Keeps a separate balance for each type of resource. `AddEarnings` raises it, one call shows the
 * balances, and another moves them to the player's resources.
 */
#include "localserver/inventory/earnings.h"

#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr const char* earningsKey = "unlootable_resources";

void CollectEarnings(Call&, const Player& player) {
    const DictionaryRef earnings = player.Rows(earningsKey);
    for (const std::string& type : earnings.Keys()) {
        Grant(player, {RewardType::Resource, std::stoi(type), earnings.At(type).As<int64_t>()});
        // The entry stays, with 0, so that collecting again doesn't pay the same amount twice.
        earnings[type] = 0;
    }
}

const Feature feature([](Game& game) {
    game.AddMember({.key = earningsKey});
    game.AddCall("game/resource/get_unlootable_resources/",
                 [](Call& call, const Player& player) { call.answer[earningsKey] = player[earningsKey]; });
    game.AddCall("game/resource/collect_unlootable_resources/", CollectEarnings);
});

} // namespace

void AddEarnings(const Player& player, int resourceType, int64_t amount) {
    // The first earnings of a type start from 0: 200 and then 50 make 250.
    Value& uncollected = player.Rows(earningsKey)[ToText(resourceType)];
    uncollected = uncollected.AsOrDefault<int64_t>() + amount;
}

} // namespace LocalServer
