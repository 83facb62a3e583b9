#include "localserver/research/requirements.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

/// Gives the player a requirement, such as a research or a timed perk. If the player already has this perk, the new
/// time is added to the remaining time.
void GrantRequirement(const Player& player, const Reward& reward) {
    const int64_t start =
        std::max(player.Now(), player.Row("user_requirements", reward.id).Get("expiry_date").AsOrDefault<int64_t>());
    const int64_t level = reward.amount; // The amount of a requirement is its level.
    const DictionaryRef row{{"requirement_id", reward.id}, {"level", level}, {"last_updated", player.Now()}};
    const Value& levelRow = World::RequireRow("requirements", reward.id).Get("levels").Get(ToText(level));
    if (const auto lifetime = levelRow.Get("expiry_duration_seconds").TryAs<int>())
        row["expiry_date"] = start + *lifetime;
    player.Rows("user_requirements").Set(ToText(reward.id), row);
}

/// Returns the sum of what the player's requirements add to an attribute. Some attributes are levels up to which
/// something is unlocked. For these, returns the highest value instead of the sum.
float AttributeOfRequirements(const Player& player, const std::string& attribute) {
    const bool isUnlock = World::Table("attributes").Get(attribute).Get("is_unlock") == Value(true);
    float total = 0;
    const Value& requirements = World::Table("requirements");
    for (const auto& [id, row] : player.Rows("user_requirements")) {
        const Value& level = requirements.Get(id).Get("levels").Get(row.Get("level").ToString());
        const auto value = level.Get("attributes").Get(attribute).AsOrDefault<float>();
        if (row.Get("expiry_date").AsOr(INT64_MAX) > player.Now())
            total = isUnlock ? std::max(total, value) : total + value;
    }
    return total;
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "user_requirements"});
    game.AddReward(RewardType::Requirement, {.grant = GrantRequirement});
    game.OnTimeJump([](const Player& player, int64_t seconds) {
        for (const auto& [id, held] : player.Rows("user_requirements"))
            RestoreTime(player, held.AsDictionary(), held.Get("last_updated").AsOrDefault<int64_t>(), seconds);
    });
    game.AddPrerequisite("requirements", LevelOf);
    game.AddAttributeSource(AttributeOfRequirements);
});

} // namespace

int LevelOf(const Player& player, const DocumentId& requirementId) {
    return player.Row("user_requirements", requirementId).Get("level").AsOrDefault<int>();
}

void RestoreTime(const Player& player, const DictionaryRef& record, int64_t receivedAt, int64_t jumpSeconds) {
    const bool wasClockPutBack = jumpSeconds < 0;
    const int64_t expiry = record.Get("expiry_date").AsOrDefault<int64_t>(), trueTime = player.Now() + jumpSeconds;
    if (wasClockPutBack && receivedAt <= trueTime && expiry > trueTime)
        record["expiry_date"] = expiry - jumpSeconds;
}

} // namespace LocalServer
