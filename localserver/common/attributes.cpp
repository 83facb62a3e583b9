#include "localserver/common/attributes.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"

#include <cmath>

namespace LocalServer {
namespace {

constexpr float percentBase = 10000;

const Feature feature([](Game& game) { game.AddPrerequisite("user_attribute_groups", GroupValue); });

} // namespace

float Attribute(const Player& player, const std::string& name) {
    float sum = 0;
    for (const AttributeSource& source : player.state.game.AttributeSources())
        sum += source(player, name);
    return sum;
}

int GroupValue(const Player& player, const std::string& group) {
    float sum = 0;
    for (const std::string& name : World::Table("attribute_group_sets").Get(group).AsDictionary().Keys())
        sum += Attribute(player, name);
    return static_cast<int>(std::floor(sum));
}

int Hastened(const Player& player, const Value& seconds, const std::string& speedAttribute) {
    return static_cast<int>(seconds.AsOr<float>() / (Attribute(player, speedAttribute) / percentBase + 1));
}

} // namespace LocalServer
