/*
 * Checks that the rows of the sample world refer only to other rows that exist. The fixture loads
 * the tables, and the tests walk over them without changing anything: first attributes and curves,
 * then the levels that research depends on, then the energy, heroes and tags of targets. Most
 * checks print the id or name at fault, because a single bad row among many would be hard to find
 * otherwise.
 */
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_level_curve.h"
#include "game/heroes/records/skill_attribute.h"
#include "game/home/records/building.h"
#include "game/realm/records/world_pve.h"
#include "game/research/records/attribute.h"
#include "game/research/records/requirement.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "tests/game/core/sample_world.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

class SampleWorld : public testing::Test {
protected:
    void ExpectAttributes(const std::vector<std::string>& names) const {
        for (const std::string& name : names)
            EXPECT_TRUE(tables.attributes[name]) << name;
    }

    // GoogleTest makes a new fixture for every test, so each test loads its own copy of the world.
    const AccessibleTechTree tables{LoadSampleWorld()};
};

TEST_F(SampleWorld, DefinesEveryAttributeAndCurveThatItUses) {
    for (const auto& [name, rules] : tables.attributeGroupSets)
        ExpectAttributes(rules.Keys());
    for (const auto& [id, building] : tables.buildings) {
        for (const auto& [level, stats] : building->stats)
            ExpectAttributes(stats->attributes.Keys());
    }
    for (const auto& [id, requirement] : tables.requirements) {
        for (const auto& [number, level] : requirement->levels)
            ExpectAttributes(level->attributes.Keys());
    }
    for (const auto& [id, cluster] : tables.equipmentAttributeClusters)
        ExpectAttributes(cluster.Keys());
    for (const auto& [id, effects] : tables.skillAttributes) {
        for (const Ref<SkillAttribute>& effect : effects) {
            // The attribute must be in the very group that the effect names. Being defined in some
            // other group is not enough.
            EXPECT_TRUE(tables.attributeGroupSets[effect->attributeGroupName].Contains(effect->attributeName)) << id;
            EXPECT_TRUE(tables.attributeCurves[effect->attributeAmountCurveId]) << id;
        }
    }
    for (const auto& [heroType, stats] : tables.heroLevelStats) {
        for (const auto& [name, stat] : stats)
            EXPECT_TRUE(tables.attributeCurves[stat->statCurveId]) << name;
    }
}

TEST_F(SampleWorld, ResearchDependsOnlyOnLevelsThatExist) {
    for (const auto& [id, requirement] : tables.requirements) {
        EXPECT_EQ(requirement->id, id);
        // Levels count from 1 up to and including maxLevel, and each number must have a row
        // because the result is dereferenced at once.
        for (int number = 1; number <= requirement->maxLevel; ++number) {
            const Ref<PrerequisiteSet> rules = requirement->levels.At(number)->prerequisites;
            // A level may lack prerequisites altogether or have none on other requirements. Both
            // cases leave the rule null, which passes below.
            const Ref<BasePrerequisite> rule = rules ? rules->prerequisites.Get("requirements") : nullptr;
            Dictionary<int, int64_t> levelsAbove;
            for (const auto& [otherId, other] : tables.requirements) {
                // The rule is tried with the best a player could have: the maximum level of
                // everything in a smaller row, and of buildings in whatever row. Research in the
                // same row is left out, so a rule that needs it is not met.
                if (other->row < requirement->row || other->type == RequirementType::BUILDING)
                    levelsAbove.Add(otherId, other->maxLevel);
            }
            EXPECT_TRUE(!rule || rule->Eval(levelsAbove).met) << id;
        }
    }
}

TEST_F(SampleWorld, TargetsHaveTheirHeroesAndTags) {
    for (const auto& [id, pve] : tables.pves) {
        EXPECT_TRUE(tables.energy[pve->energyType]) << id;
        // A hero needs a row that is not null in one table and at least a key in the other.
        for (const int heroType : pve->pveHeroes.Keys())
            EXPECT_TRUE(tables.pveHeroes[heroType] && tables.pveHeroStats.Contains(heroType)) << id;
        for (const std::string& tag : pve->pveTags)
            EXPECT_TRUE(tables.tags[tag]) << id;
    }
}

} // namespace
} // namespace Pellory
