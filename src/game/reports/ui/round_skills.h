#pragma once

#include "game/reports/model/encounter_report.h"
#include "runtime/value.h"

namespace Pellory {

/// Finds the skills that had an effect for the heroes of one side in one round.
class RoundSkills {
public:
    /// `mainHero` is the main hero of `side`, and `opponent` that of the other side. Either may be null.
    RoundSkills(const EncounterReport& report, int turnIndex, EncounterParticipantSide side, int interiorId,
                const Ref<EncounterHero>& mainHero, const Ref<EncounterHero>& opponent);

    /// Appends the widget data for icons of the hero's skills. The kit's `AbilityIcon` shows them.
    void AddIcons(const ListRef& icons, const Ref<EncounterHero>& hero) const;

private:
    DictionaryRef ContextWithHeroes(const DictionaryRef& encounterContext, const Ref<EncounterHero>& hero,
                                    const Ref<EncounterHero>& target) const;

    const EncounterReport& report;
    int turnIndex;
    std::string stat;
    Ref<EncounterHero> opponent;
    DictionaryRef ownSkillContextWithoutHeroes;
    DictionaryRef opponentSkillContext;
};

} // namespace Pellory
