#include "game/reports/ui/round_skills.h"

#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/reports/model/encounter_model_extensions.h"

namespace Pellory {
namespace {

using enum EncounterParticipantSide;
using Facts = EncounterModelExtensions;

} // namespace

RoundSkills::RoundSkills(const EncounterReport& report, int turnIndex, EncounterParticipantSide side, int interiorId,
                         const Ref<EncounterHero>& mainHero, const Ref<EncounterHero>& opponent)
    : report(report), turnIndex(turnIndex), stat(Facts::GetStatBySide(report, turnIndex, side)), opponent(opponent) {
    const EncounterParticipantSide otherSide = side == Attacking ? Defending : Attacking;
    // Skills can be limited to certain fights or places, so these contexts describe the encounter. The first one still
    // lacks its heroes, because `AddIcons` can be called for several heroes.
    ownSkillContextWithoutHeroes =
        Facts::GetEncounterContext(report, /*contextToFill=*/{}, side, otherSide, interiorId);
    opponentSkillContext = ContextWithHeroes(
        Facts::GetEncounterContext(report, /*contextToFill=*/{}, otherSide, side, interiorId), opponent, mainHero);
}

void RoundSkills::AddIcons(const ListRef& icons, const Ref<EncounterHero>& hero) const {
    const DictionaryRef skillContext = ContextWithHeroes(ownSkillContextWithoutHeroes, hero, opponent);
    const auto hasSkillHadEffect =
        Facts::GetSkillsUsedPredicate(report, stat, turnIndex, hero, skillContext, opponentSkillContext);
    auto skills =
        Facts::GetContributionsForParticipant(report, turnIndex, hero->participantId).Get(ContributionType::SKILL);
    // Removes the skills of the participant's other heroes, because they are listed with those heroes.
    std::erase_if(skills, [&](const Ref<EncounterTurnContribution>& skill) { return skill->heroId != hero->id; });
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(icons, skills, hasSkillHadEffect, hero->heroType,
                                                       hero->heroRank);
}

DictionaryRef RoundSkills::ContextWithHeroes(const DictionaryRef& encounterContext, const Ref<EncounterHero>& hero,
                                             const Ref<EncounterHero>& target) const {
    const Ref<EncounterParticipant> owner = hero ? report.encounterParticipants.Get(hero->participantId) : nullptr;
    const ParticipantKey key = owner ? EncounterParticipantExtensions::GetParticipantKey(*owner) : ParticipantKey();
    const bool isMain = owner && (key == report.AttackerKey() || key == report.DefenderKey());
    return Facts::UpdateContextWithHeroes(report, encounterContext.Clone(), hero, target, isMain);
}

} // namespace Pellory
