/*
 * Declares a view populator that is bound to a single research by its id. Setup reads the id, the
 * populating methods turn the research into nested lists and dictionaries for the tabs, and the
 * click handlers act on the same id.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

// Forward declarations are enough because the declarations below use these types only by reference
// or inside `Ref` and `Handle`.
class AbstractTimerTracker;
class CellList;
class ResearchDetailAnimationBehaviour;
struct RequirementLevel;
struct UserRequirement;

/// One research: what its next level brings, needs and costs, and the buttons that run it. Its argument is the
/// research's id.
class ResearchUpgradePopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ResearchUpgradePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    // Until this has run, `researchId` is 0, so nothing that depends on the id may run earlier.
    void RuntimeSetup(const ValueList& args) override { ReadArguments(args, researchId); }
    void StartRuntimePopulating() override;

private:
    void OnDataUpdate();
    void PopulateMissingResearch();
    ValueList MainPageCells(const UserRequirement& held, const Ref<RequirementLevel>& next) const;
    void AddNeeds(const CellList& cells, const RequirementLevel& next) const;
    // Not const, unlike PopulateRewardsTab, so it may change the populator's own fields.
    ValueDictionary PopulateDetailsTab(const std::string& description, const ValueList& mainPage,
                                       const ValueList& infoPage);
    ValueDictionary PopulateRewardsTab(const RequirementLevel& next) const;

    void ShowMainPage(bool isMainPage);
    // The two info handlers are opposites and differ only in the flag that they pass to
    // ShowMainPage.
    void OnShowUpgradeInfoClick() { ShowMainPage(false); }
    void OnHideUpgradeInfoClick() { ShowMainPage(true); }
    void OnUpgradeButtonClick();
    void OnSpeedupButtonClick(const Ref<AbstractTimerTracker>& tracker, const Handle<SceneNode>& button);
    void OnCompleteClicked(const Value& tracker, const Handle<ResearchDetailAnimationBehaviour>& celebration,
                           const Handle<SceneNode>& button);
    void OnRequestHelpClicked();
    static void OnPresentView(const ValueList& viewParams);

    // Initial values of the cell identifiers, one for each kind of cell that the pages contain.
    std::string upgradeHeaderCellIdentifier = "upgrade_level";
    std::string infoHeaderCellIdentifier = "tier_level";
    std::string attributeCellIdentifier = "bonus_list";
    std::string costCellIdentifier = "requirement_list";
    std::string rewardCellIdentifier = "reward_list";
    LocalizedString noAvailableSlotTitle = "No Available Research Slot";
    LocalizedString oneResearchOngoingErrorMessage =
        "You're currently studying another research! Use Gems or Speedups to finish it first.";
    LocalizedString multipleResearchOngoingErrorMessage =
        "You're currently studying your maximum number of researches! Use Gems or Speedups to finish one first.";

    int researchId = 0;
    ValueDictionary mainPageWidgetData;
};

} // namespace Pellory
