/*
 * Answers questions about one hero in one turn of an encounter from the report's contributions,
 * and decides which skills count as used. The contribution lookups narrow the report down by turn,
 * participant, type and hero, and end in an empty result, null or 0 when nothing matches.
 * GetSkillsUsedPredicate combines the attribute groups from the tech tree tables with the source
 * types from the skill contributions, and tests them against two contexts that its caller
 * supplies. The context methods only gather facts from the report and leave the filling to
 * EncounterUtility.
 */
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_level_curve.h"
#include "game/heroes/records/hero_stats.h"
#include "game/heroes/records/pve_hero.h"
#include "game/reports/model/encounter_hero_extensions.h"
#include "game/reports/model/encounter_model_extensions.h"
#include "game/reports/model/encounter_utility.h"

namespace Pellory {
namespace {

// A hero has no owner type of its own, so this goes through the participant. If the report lacks
// the participant, the result is nullopt, which compares unequal to PVE, so TagsOf and
// GetAttributeGroupForStat then use the tables for players' heroes.
std::optional<EncounterParticipantType> OwnerTypeOf(const EncounterReport& report, const EncounterHero& hero) {
    const Ref<EncounterParticipant> participant = report.encounterParticipants.Get(hero.participantId);
    return participant ? std::optional(participant->ownerType) : std::nullopt;
}

EncounterUtility::Tags TagsOf(const EncounterReport& report, const Ref<EncounterHero>& hero) {
    if (!hero)
        return {};
    // Generic, so that it takes the row from either lookup below. A hero without a row gets no
    // tags.
    const auto tagsOfRow = [](const auto& heroRow) { return heroRow ? heroRow->tags : EncounterUtility::Tags(); };
    return OwnerTypeOf(report, *hero) == EncounterParticipantType::PVE
               ? tagsOfRow(EncounterHeroExtensions::GetPveHero(*hero))
               : tagsOfRow(EncounterHeroExtensions::GetHero(*hero));
}

/// Finds the skills that increased the hero's attack rating in this turn. Maps the id of each skill to the attribute
/// source types that the report names for it. These can include source types for other heroes of the same participant.
Dictionary<std::string, HashSet<AttributeSourceType>> SourceTypesByUsedSkill(const EncounterReport& report,
                                                                             int turnIndex, const EncounterHero& hero) {
    // The list covers the whole participant, so it can also hold skills of their other heroes.
    const auto contributions =
        EncounterModelExtensions::GetContributionsForParticipant(report, turnIndex, hero.participantId)
            .Get(ContributionType::SKILL);
    Dictionary<std::string, HashSet<AttributeSourceType>> sourceTypesByUsedSkill;
    // This pass must finish before the next one, because another hero's entry for a skill can come
    // first in the list. Example for hero 1: the entries (hero 2, skill A), (hero 1, skill A),
    // (hero 2, skill B) leave only A as a key. The next pass then gives A the source types of the
    // first two entries and skips B.
    for (const Ref<EncounterTurnContribution>& contribution : contributions) {
        if (contribution->heroId == hero.id)
            sourceTypesByUsedSkill.TryAdd(contribution->contributionId, {});
    }
    // Collects the source types of these skills from all heroes of the participant.
    for (const Ref<EncounterTurnContribution>& contribution : contributions) {
        // An entry without a source type counts as SOURCE_TYPE_HERO. As this pass also visits the
        // entries that created the keys, no used skill ends up with an empty set.
        const std::optional<int> sourceType = contribution->heroSourceType;
        if (HashSet<AttributeSourceType>* sourceTypes = sourceTypesByUsedSkill.Find(contribution->contributionId))
            sourceTypes->Add(sourceType ? static_cast<AttributeSourceType>(*sourceType)
                                        : AttributeSourceType::SOURCE_TYPE_HERO);
    }
    return sourceTypesByUsedSkill;
}

} // namespace

EncounterReport::Contributions EncounterModelExtensions::GetContributionsForParticipant(const EncounterReport& report,
                                                                                        int turnIndex,
                                                                                        int64_t participantId) {
    // A turn without contributions gives an empty dictionary, so callers can ask for a type
    // straight away without checking the turn first.
    const auto* byParticipant = report.encounterTurnContributions.Find(turnIndex);
    return byParticipant ? byParticipant->Get(participantId) : EncounterReport::Contributions();
}

Ref<EncounterTurnContribution> EncounterModelExtensions::GetContributionOfTypeForHero(const EncounterReport& report,
                                                                                      int turnIndex,
                                                                                      int64_t participantId,
                                                                                      const EncounterHero& hero,
                                                                                      ContributionType type) {
    // Held by value, because the dictionary it comes from is a temporary that is gone after this
    // statement.
    const auto contributions = GetContributionsForParticipant(report, turnIndex, participantId).Get(type);
    // Takes the first match, so further contributions of the same type for this hero are ignored.
    // The search uses the `participantId` passed in, not the one stored in the hero.
    const auto contribution = std::ranges::find(contributions, hero.id, &EncounterTurnContribution::heroId);
    return contribution != contributions.end() ? *contribution : nullptr;
}

int EncounterModelExtensions::GetContributionAmountOfTypeForHero(const EncounterReport& report, int turnIndex,
                                                                 int64_t participantId, const EncounterHero& hero,
                                                                 int baseStatValue, ContributionType type) {
    const auto contribution = GetContributionOfTypeForHero(report, turnIndex, participantId, hero, type);
    if (!contribution)
        return 0;
    // With MULTIPLICATION, the value is a share of `baseStatValue`. Otherwise it is the amount
    // itself, and the factor is 1.
    const bool isShareOfStat = contribution->mathType == EncounterTurnContribution::MathType::MULTIPLICATION;
    // Rounds down only after scaling: a share of 0.25 with a base of 150 gives 37.5 and so 37,
    // whereas rounding the share first would give 0.
    return FloorToInt(contribution->value * static_cast<float>(isShareOfStat ? baseStatValue : 1));
}

DictionaryRef EncounterModelExtensions::GetEncounterContext(const EncounterReport& report,
                                                            const DictionaryRef& contextToFill, Side actingSide,
                                                            Side targetSide, int interiorId) {
    const std::vector<Ref<EncounterParticipant>> participants = report.encounterParticipants.Values();
    // The projection dereferences each participant, so it relies on the dictionary holding no
    // nulls. With three attackers and one defender, this is true for Attacking and false for
    // Defending.
    const auto hasSeveralParticipants = [&](Side side) {
        return std::ranges::count(participants, side, &EncounterParticipant::side) >= 2;
    };
    // The two flags at the end are relative to the acting side, so a call with the sides swapped
    // also swaps them. Designated initializers must stay in the order in which the struct declares
    // its members.
    const EncounterCircumstances fight{.conflictType = report.conflictType,
                                       .siteType = report.siteType,
                                       .isRally = report.isRally,
                                       .attackerType = report.attackerType,
                                       .defenderType = report.defenderType,
                                       .actingSide = actingSide,
                                       .interiorId = interiorId,
                                       .selfHasMultipleParticipants = hasSeveralParticipants(actingSide),
                                       .opponentHasMultipleParticipants = hasSeveralParticipants(targetSide)};
    return EncounterUtility::GetEncounterContext(contextToFill, fight);
}

DictionaryRef EncounterModelExtensions::UpdateContextWithHeroes(const EncounterReport& report,
                                                                const DictionaryRef& contextToFill,
                                                                const Ref<EncounterHero>& actingHero,
                                                                const Ref<EncounterHero>& targetHero,
                                                                bool isActingParticipantMain) {
    // Only the target's owner type is passed on, not the acting hero's. It is nullopt if there is
    // no target hero or the report lacks their participant.
    return EncounterUtility::UpdateContextWithHeroes(
        contextToFill, TagsOf(report, actingHero), TagsOf(report, targetHero),
        targetHero ? OwnerTypeOf(report, *targetHero) : std::nullopt, isActingParticipantMain);
}

std::optional<std::string> EncounterModelExtensions::GetAttributeGroupForStat(const EncounterReport& report,
                                                                              const std::string& statUsed,
                                                                              const EncounterHero& actingHero) {
    // Looks in the row for the hero's type, then for the stat by name, and gives nullopt if the
    // stat isn't there. The `heroType` of a rival's character belongs to a different table than
    // that of a player's hero, so the table has to be chosen by owner type.
    const auto bonusGroupIn = [&](const auto& table) {
        const auto stat = table[actingHero.heroType].Get(statUsed);
        return stat ? std::optional(stat->bonusAttributeGroup) : std::nullopt;
    };
    const AccessibleTechTree& tables = TechTreeStore::Tables();
    return OwnerTypeOf(report, actingHero) == EncounterParticipantType::PVE ? bonusGroupIn(tables.pveHeroStats)
                                                                            : bonusGroupIn(tables.heroLevelStats);
}

auto EncounterModelExtensions::GetSkillsUsedPredicate(const EncounterReport& report, const std::string& statUsed,
                                                      int turnIndex, const Ref<EncounterHero>& actingHero,
                                                      const DictionaryRef& actingHeroContext,
                                                      const DictionaryRef& targetHeroContext) -> SkillPredicate {
    if (!actingHero)
        return {}; // Without a predicate, no skills are shown.
    // A skill only counts if it can change the stat of this turn, or the damage.
    HashSet<std::string> attributeGroups;
    // If `statUsed` is the damage stat itself, both rounds find the same group and the set keeps
    // it once. A stat without a group adds nothing.
    for (const std::string& stat : {statUsed, std::string(AbstractHeroStats::DAMAGE)}) {
        if (const std::optional<std::string> group = GetAttributeGroupForStat(report, stat, *actingHero))
            attributeGroups.Add(*group);
    }
    const auto sourceTypesByUsedSkill = SourceTypesByUsedSkill(report, turnIndex, *actingHero);
    // Captures copies, because the returned function outlives these locals. The groups and source
    // types are worked out once above, so testing many skills doesn't search the report again.
    return [=](const Skill& skill) {
        // Null means that the report names no contribution of this skill for the hero in this
        // turn. The check has to come before `*sourceTypes` below.
        const HashSet<AttributeSourceType>* sourceTypes = sourceTypesByUsedSkill.Find(skill.skillId);
        return skill.active && sourceTypes &&
               SkillExtension::ContextMatchAnyAttribute(skill, actingHeroContext, targetHeroContext, attributeGroups,
                                                        *sourceTypes);
    };
}

} // namespace Pellory
