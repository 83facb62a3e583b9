/*
 * Holds one encounter report and the number of the round on show, and declares the steps that turn
 * this round into widget data. The const methods can't reassign the view's own fields: they return
 * a dictionary or receive the one to work on as `data`. The steps for a single side take that side
 * as an argument, so the same code can serve attacker and defender.
 */
#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/reports/model/encounter_model_extensions.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class HeroStatsDisplaySetting;

/// A fight, one round at a time: what the two sides put in, and what it cost them.
class EncounterReportRoundBreakdownPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<EncounterReportRoundBreakdownPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    using Side = EncounterParticipantSide;

    /// Does nothing for a round that never was.
    void UpdateWithRound(int number);
    void PopulateMeter(const EncounterReportSummary& summary);
    ValueDictionary PopulateEncounterHeroSummary(Side side, Side otherSide,
                                                 const EncounterReportSummary& summary) const;
    // `hero` comes as a `Ref` and can therefore be null, whereas `summary` is a plain reference
    // and must exist.
    void PopulateMainHero(const ValueDictionary& data, Side side, const Ref<EncounterHero>& hero,
                          const EncounterReportSummary& summary) const;
    void PopulateContributions(const ValueDictionary& data, Side side, const Ref<EncounterHero>& hero,
                               const Ref<EncounterHero>& opponent, const EncounterReportSummary& summary) const;

    void PresentPerformance(bool isYourSide);

    Ref<HeroStatsDisplaySetting> heroStatsDisplaySetting;
    ViewLayerPair bonusBreakdownView;
    ViewLayerPair influenceReferenceView;
    ViewLayerPair roundPerformanceDialogView;
    ViewLayerPair abilityDetailView;

    Ref<EncounterReport> encounterReport;
    /// From 0.
    int roundNumber = 0;
    // Stays -1 until a value is assigned.
    int interiorId = -1;
};

} // namespace Pellory
