#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Whom an effect of a skill helps: the hero's owner, or a crewmate whose home the hero defends. The tables call this
/// the "source" of the effect.
enum class SkillBeneficiary { Owner = 2, DefendedCrewmate = 2005 };

/// The amount that one of a hero's skills adds to a group of attributes.
struct SkillEffect {
    std::string skillId;
    std::string group;
    int amount;
};

/// Returns those effects of the hero's skills that help this beneficiary. The hero's tier decides which skills they
/// have, and the hero's rank how strong the effects are.
std::vector<SkillEffect> SkillEffectsOf(const DictionaryRef& hero, SkillBeneficiary beneficiary);
int SumOfSkills(const DictionaryRef& hero, SkillBeneficiary beneficiary, const std::string& group);

/// Returns how much of each resource the hero can take from another player. It is rounded as in the client.
int CarryCapacityOf(const DictionaryRef& hero);

} // namespace LocalServer
