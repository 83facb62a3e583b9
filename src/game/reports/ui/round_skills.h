#pragma once

#include "game/reports/model/encounter_report.h"
#include "runtime/value.h"

namespace Pellory {

/// Finds the skills that acted for the heroes of one side in one round.
class RoundSkills {
public:
    /// The two heroes stand for that side and for the other. Either may be null.
    RoundSkills(const EncounterReport& report, int turnIndex, EncounterParticipantSide side, int interiorId,
                const Ref<EncounterHero>& mainHero, const Ref<EncounterHero>& opponent);

    /// Appends the icons of the kit's `AbilityIcon`.
    void AddIcons(const ValueList& icons, const Ref<EncounterHero>& hero) const;

private:
    ValueDictionary ContextWith(const ValueDictionary& facts, const Ref<EncounterHero>& hero,
                                const Ref<EncounterHero>& target) const;

    const EncounterReport& report;
    int turnIndex;
    std::string stat;
    Ref<EncounterHero> opponent;
    ValueDictionary context;
    ValueDictionary opponentContext;
};

} // namespace Pellory
