#pragma once

#include "foundation/localization/localized_string.h"
#include "game/reports/ui/encounter_report_ui_utility.h"
#include "game/reports/ui/report_detail_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class InterruptedEncounterDisplaySettings;

/// One fight from the player's side: how it went, who took part, and what it brought or cost. Its rounds are a view of
/// their own.
class EncounterReportDetailDialogPopulator final : public ReportDetailPopulator {
public:
    static void Describe(Fields<EncounterReportDetailDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    using Side = EncounterParticipantSide;
    using Loots = std::vector<Ref<EncounterLoot>>;
    using HeroDisplays = EncounterReportUIUtility::HeroDisplays;

    RealmCoordinate Place() const override;

    void MarkEncounterReportViewed();
    void PopulateTitle();
    void PopulateConflictResult(const EncounterReportSummary& summary);
    void PopulateChallengeMeter(int highestTierAwarded, int totalStatContribution);
    void PopulateResultHeading();
    void PopulateResultCaption();
    void PopulateDetail();
    void PopulateNormalRewardInfo(const Loots& loots);
    void PopulateStolenRewardInfo(const Loots& loots);
    void PopulateDestroyedRewardInfo(const Loots& loots);
    void PopulateRewardList(const char* listKey, const char* enableKey, const Loots& loots,
                            bool (*isListed)(const Ref<EncounterLoot>&));
    void PopulateSides(const EncounterReportSummary& summary);
    ValueDictionary PopulateEncounterHeroSummary(Side side, const HeroDisplays& heroDisplays,
                                                 const SideDisplayData& sideDisplay,
                                                 const EncounterReportSummary& summary) const;

    // These three are by the kind of interruption. One without a setting has a plain text and no image.
    Value GetEncounterInterruptResultImage() const;
    LocalizedString GetEncounterInterruptResultHeading() const;
    std::string GetEncounterInterruptResultCaption(const std::string& attackerName,
                                                   const std::string& defenderName) const;
    std::string GetFoughtCaption(const std::string& attackerName, const std::string& defenderName) const;
    std::string GetDestinationImage() const;
    bool HasMainHero(Side side) const;

    void FetchInterior(const Callback<>& then);
    void OnViewBreakdownClicked();
    void DisplayViewBreakDown();
    void ToggleTipStolen();
    void ToggleTipDestroyed();

    std::string playerArtAddress;
    std::string otherPlayerArtAddress;
    std::string pveArtAddress;
    ViewLayerPair detailsBreakdownDialog;
    Ref<InterruptedEncounterDisplaySettings> interruptDisplaySettings;

    /// The store's own, so that every screen hears when it has been viewed.
    Ref<EncounterReport> report;
    bool stolenTipShown = false;
    bool destroyedTipShown = false;
    /// Of the building in which it happened, once the map has answered.
    std::optional<int> interiorId;
};

} // namespace Pellory
