/*
 * Works out how much a hero's skills add to groups of attributes, and how much the hero can carry
 * as a result. The tables lead from the hero's type and tier to skills, from a skill to its
 * effects, and from an effect's curve and the hero's rank to an amount. `SumOfSkills` totals these
 * amounts for `CarryCapacityOf`.
 */
#include "localserver/heroes/skills.h"

#include "localserver/core/world.h"
#include "localserver/heroes/heroes.h"

namespace LocalServer {
namespace {

constexpr float basisPoints = 10000;

} // namespace

std::vector<SkillEffect> SkillEffectsOf(const DictionaryRef& hero, SkillBeneficiary beneficiary) {
    std::vector<SkillEffect> effects;
    const Value& tiers = World::RequireRow("hero_tier_skills", hero.At("hero_type").As<int>());
    for (const Value& skill : tiers.Get(hero.At("hero_tier").ToString()).AsOrDefault<ListRef>()) {
        const std::string id = skill.Get("skill_id").AsText();
        for (const Value& row : World::Table("skill_attributes").Get(id).AsOrDefault<ListRef>()) {
            const Value& amountByRank =
                World::RequireRow("attribute_curves", row.Get("attribute_amount_curve_id").As<int>()).Get("levels");
            // The "source" says whom the effect helps.
            if (row.Get("source") == Value(beneficiary))
                effects.push_back({id, row.Get("attribute_group_name").AsText(),
                                   amountByRank.Get(hero.At("hero_rank").ToString()).AsOr(0)});
        }
    }
    return effects;
}

// Gives 0 if no effect belongs to the group.
int SumOfSkills(const DictionaryRef& hero, SkillBeneficiary beneficiary, const std::string& group) {
    int sum = 0;
    for (const SkillEffect& effect : SkillEffectsOf(hero, beneficiary))
        sum += effect.group == group ? effect.amount : 0;
    return sum;
}

int CarryCapacityOf(const DictionaryRef& hero) {
    const auto bonus = static_cast<float>(SumOfSkills(hero, SkillBeneficiary::Owner, "carry"));
    // A bonus of 2500 turns a stat of 333 into 333 * 1.25 = 416.25, and the cast drops the
    // fraction, which leaves 416.
    return static_cast<int>(static_cast<float>(StatOf(hero, "carry")) * (1 + bonus / basisPoints));
}

} // namespace LocalServer
