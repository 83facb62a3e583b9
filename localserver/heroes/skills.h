#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Whom an effect of a skill helps: the hero and their owner, or another player whose home the hero defends.
enum class SkillSource { Hero = 2, OtherPlayersDefender = 2005 };

/// The amount that one of a hero's skills adds to a group of attributes.
struct SkillEffect {
    std::string skillId;
    std::string group;
    int amount;
};

/// Returns those effects of the hero's skills that have this source. The hero's tier decides which skills they have,
/// and the hero's rank how strong the effects are.
std::vector<SkillEffect> SkillEffectsOf(const DictionaryRef& hero, SkillSource source);
int SumOfSkills(const DictionaryRef& hero, SkillSource source, const std::string& group);

/// Returns how much of each resource the hero can take from another player. It is rounded as in the client.
int CarryCapacityOf(const DictionaryRef& hero);

} // namespace LocalServer
