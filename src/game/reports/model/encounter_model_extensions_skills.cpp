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

std::optional<EncounterParticipantType> OwnerTypeOf(const EncounterReport& report, const EncounterHero& hero) {
    const Ref<EncounterParticipant> participant = report.encounterParticipants.Get(hero.participantId);
    return participant ? std::optional(participant->ownerType) : std::nullopt;
}

EncounterUtility::Tags TagsOf(const EncounterReport& report, const Ref<EncounterHero>& hero) {
    if (!hero)
        return {};
    const auto tagsOf = [](const auto& record) { return record ? record->tags : EncounterUtility::Tags(); };
    return OwnerTypeOf(report, *hero) == EncounterParticipantType::PVE
               ? tagsOf(EncounterHeroExtensions::GetPveHero(*hero))
               : tagsOf(EncounterHeroExtensions::GetHero(*hero));
}

/// Finds the skills that increased the hero's attack rating in this turn. Maps the id of each skill to the attribute
/// source types that the report names for it. These can include source types for other heroes of the same participant.
Dictionary<std::string, HashSet<AttributeSourceType>> SourceTypesBySkill(const EncounterReport& report, int turnIndex,
                                                                         const EncounterHero& hero) {
    const auto contributions =
        EncounterModelExtensions::GetContributionsForParticipant(report, turnIndex, hero.participantId)
            .Get(ContributionType::SKILL);
    Dictionary<std::string, HashSet<AttributeSourceType>> skills;
    for (const Ref<EncounterTurnContribution>& contribution : contributions) {
        if (contribution->heroId == hero.id)
            skills.TryAdd(contribution->contributionId, {});
    }
    for (const Ref<EncounterTurnContribution>& contribution : contributions) {
        const std::optional<int> source = contribution->heroSourceType;
        if (HashSet<AttributeSourceType>* sources = skills.Find(contribution->contributionId))
            sources->Add(source ? static_cast<AttributeSourceType>(*source) : AttributeSourceType::SOURCE_TYPE_HERO);
    }
    return skills;
}

} // namespace

EncounterReport::Contributions EncounterModelExtensions::GetContributionsForParticipant(const EncounterReport& report,
                                                                                        int turnIndex,
                                                                                        int64_t participantId) {
    const auto* byParticipant = report.encounterTurnContributions.Find(turnIndex);
    return byParticipant ? byParticipant->Get(participantId) : EncounterReport::Contributions();
}

Ref<EncounterTurnContribution> EncounterModelExtensions::GetContributionOfTypeForHero(const EncounterReport& report,
                                                                                      int turnIndex,
                                                                                      int64_t participantId,
                                                                                      const EncounterHero& hero,
                                                                                      ContributionType type) {
    const auto contributions = GetContributionsForParticipant(report, turnIndex, participantId).Get(type);
    const auto found = std::ranges::find(contributions, hero.id, &EncounterTurnContribution::heroId);
    return found != contributions.end() ? *found : nullptr;
}

int EncounterModelExtensions::GetContributionAmountOfTypeForHero(const EncounterReport& report, int turnIndex,
                                                                 int64_t participantId, const EncounterHero& hero,
                                                                 int baseStatValue, ContributionType type) {
    const auto contribution = GetContributionOfTypeForHero(report, turnIndex, participantId, hero, type);
    if (!contribution)
        return 0;
    const bool isFactor = contribution->mathType == EncounterTurnContribution::MathType::MULTIPLICATION;
    return FloorToInt(contribution->value * static_cast<float>(isFactor ? baseStatValue : 1));
}

ValueDictionary EncounterModelExtensions::GetEncounterContext(const EncounterReport& report,
                                                              const ValueDictionary& context, Side actingSide,
                                                              Side targetSide, int interiorId) {
    const std::vector<Ref<EncounterParticipant>> participants = report.encounterParticipants.Values();
    const auto hasSeveral = [&](Side side) {
        return std::ranges::count(participants, side, &EncounterParticipant::side) >= 2;
    };
    const EncounterCircumstances fight{.conflictType = report.conflictType,
                                       .siteType = report.siteType,
                                       .isRally = report.isRally,
                                       .attackerType = report.attackerType,
                                       .defenderType = report.defenderType,
                                       .actingSide = actingSide,
                                       .interiorId = interiorId,
                                       .selfHasMultipleParticipants = hasSeveral(actingSide),
                                       .opponentHasMultipleParticipants = hasSeveral(targetSide)};
    return EncounterUtility::GetEncounterContext(context, fight);
}

ValueDictionary EncounterModelExtensions::UpdateContextWithHeroes(const EncounterReport& report,
                                                                  const ValueDictionary& context,
                                                                  const Ref<EncounterHero>& actingHero,
                                                                  const Ref<EncounterHero>& targetHero,
                                                                  bool isMainParticipant) {
    return EncounterUtility::UpdateContextWithHeroes(context, TagsOf(report, actingHero), TagsOf(report, targetHero),
                                                     targetHero ? OwnerTypeOf(report, *targetHero) : std::nullopt,
                                                     isMainParticipant);
}

std::optional<std::string> EncounterModelExtensions::GetAttributeGroupForStat(const EncounterReport& report,
                                                                              const std::string& statUsed,
                                                                              const EncounterHero& actingHero) {
    const auto groupIn = [&](const auto& table) {
        const auto stat = table[actingHero.heroType].Get(statUsed);
        return stat ? std::optional(stat->bonusAttributeGroup) : std::nullopt;
    };
    const AccessibleTechTree& tables = TechTreeStore::Tables();
    return OwnerTypeOf(report, actingHero) == EncounterParticipantType::PVE ? groupIn(tables.pveHeroStats)
                                                                            : groupIn(tables.heroLevelStats);
}

auto EncounterModelExtensions::GetSkillsUsedPredicate(const EncounterReport& report, const std::string& statUsed,
                                                      int turnIndex, const Ref<EncounterHero>& actingHero,
                                                      const ValueDictionary& actingHeroContext,
                                                      const ValueDictionary& targetHeroContext) -> SkillPredicate {
    if (!actingHero)
        return {};
    HashSet<std::string> groups;
    for (const std::string& stat : {statUsed, std::string(AbstractHeroStats::DAMAGE)}) {
        if (const std::optional<std::string> group = GetAttributeGroupForStat(report, stat, *actingHero))
            groups.Add(*group);
    }
    return [=, used = SourceTypesBySkill(report, turnIndex, *actingHero)](const Skill& skill) {
        const HashSet<AttributeSourceType>* sources = used.Find(skill.skillId);
        return skill.active && sources &&
               SkillExtension::ContextMatchAnyAttribute(skill, actingHeroContext, targetHeroContext, groups, *sources);
    };
}

} // namespace Pellory
