#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Whom a skill helps.
enum class SkillSource { Hero = 2, OtherPlayersDefender = 2005 };

/// What one of a hero's skills adds to a group of attributes.
struct SkillEffect {
    std::string skillId;
    std::string group;
    int amount;
};

/// Those that the hero has at their tier, for their rank.
std::vector<SkillEffect> SkillEffectsOf(const ValueDictionary& hero, SkillSource source);
int SumOfSkills(const ValueDictionary& hero, SkillSource source, const std::string& group);

/// How much of each resource the hero can take from another player, rounded as clients do.
int CarryOf(const ValueDictionary& hero);

} // namespace LocalServer
