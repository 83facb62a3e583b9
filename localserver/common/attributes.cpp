/*
 * Computes a player's attributes by asking each registered source for its share, so nothing is
 * stored here. Group values and shortened durations build on these sums.
 */
#include "localserver/common/attributes.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"

#include <cmath>

namespace LocalServer {
namespace {

/// A speed attribute of this value doubles the speed.
constexpr float basisPoints = 10000;

const Feature feature([](Game& game) { game.AddPrerequisite("user_attribute_groups", AttributeGroupValue); });

} // namespace

float Attribute(const Player& player, const std::string& name) {
    float sum = 0;
    for (const AttributeSource& sourceValue : player.state.game.AttributeSources())
        sum += sourceValue(player, name);
    return sum;
}

int AttributeGroupValue(const Player& player, const std::string& group) {
    float sum = 0;
    for (const std::string& name : World::Table("attribute_group_sets").Get(group).AsDictionary().Keys())
        sum += Attribute(player, name);
    // Rounds only the total, so two attributes of 0.5 give 1. Negative sums round away from zero.
    return static_cast<int>(std::floor(sum));
}

int ShortenedDuration(const Player& player, const Value& seconds, const std::string& speedAttribute) {
    // An attribute of 2500 gives a speed of 1.25, so 100 seconds become 80. Fractions of a second
    // are cut off.
    const float speed = 1 + Attribute(player, speedAttribute) / basisPoints;
    return static_cast<int>(seconds.AsOrDefault<float>() / speed);
}

} // namespace LocalServer
