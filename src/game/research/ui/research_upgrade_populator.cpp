/*
 * Fills the widget data of the view for one research and handles its buttons. Setup stores the
 * research's id, then StartRuntimePopulating subscribes OnDataUpdate, which rebuilds the data from
 * the requirement tables and the player's record on each change. The result is a details tab, with
 * a main page and an info page, and a rewards tab if the next level has rewards. The details
 * dictionary is also kept in a field, so that switching pages changes one flag without a rebuild.
 * The button handlers pass the id to the UI services and don't change the player's records here.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/animations/research_detail_animation_behaviour.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/common/ui/prerequisites/prerequisite_widget_data_factory.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/inventory/model/player_balances.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/research/model/user_requirement_extension.h"
#include "game/research/ui/research_widget_data_factory.h"
#include "game/research/ui/ui_requirement_service.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows one research, whose id is the argument: the bonuses, prerequisites and costs of the next level, and the
/// buttons to start and finish it.
class ResearchUpgradePopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ResearchUpgradePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    // The id has to be read before StartRuntimePopulating, which already uses it to find the
    // requirement whose prerequisites it observes.
    void RuntimeSetup(const ListRef& args) override { ReadArguments(args, researchId); }
    void StartRuntimePopulating() override;

private:
    void OnDataUpdate();
    void PopulateMissingResearch();
    ListRef MainPageCells(const UserRequirement& userRequirement, const Ref<RequirementLevel>& nextLevel) const;
    void AddPrerequisitesAndCosts(const CellList& cells, const RequirementLevel& nextLevel) const;
    DictionaryRef PopulateDetailsTab(const std::string& description, const ListRef& mainPage, const ListRef& infoPage);
    DictionaryRef PopulateRewardsTab(const RequirementLevel& nextLevel) const;

    void ShowMainPage(bool isMainPage);
    void OnShowUpgradeInfoClick() { ShowMainPage(false); }
    void OnHideUpgradeInfoClick() { ShowMainPage(true); }
    void OnUpgradeButtonClick();
    void OnSpeedupButtonClick(const Ref<AbstractTimerTracker>& tracker, const Handle<SceneNode>& rewardOrigin);
    void OnCompleteClicked(const Value& tracker, const Handle<ResearchDetailAnimationBehaviour>& celebration,
                           const Handle<SceneNode>& rewardOrigin);
    void OnRequestHelpClicked();
    static void OnPresentView(const ListRef& viewParams);

    // These identifiers and the texts below are defaults. Describe registers them as fields under
    // shorter names.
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
    // The dictionary of the details tab that was built last. ShowMainPage writes to it, so it must
    // be the same one that was given to the tab, not a copy.
    DictionaryRef detailsTabData;
};

// Both tabs are built here, so they differ only in title, page layout and contents.
DictionaryRef CreateTab(const LocalizedString& title, const char* page, const DictionaryRef& contents) {
    return TabWidgetDataHelper(title, {.pageAddress = page, .contents = contents}).GetWidgetData();
}

} // namespace

void ResearchUpgradePopulator::Describe(Fields<ResearchUpgradePopulator>& fields) {
    using Self = ResearchUpgradePopulator;
    // The registered names are separate strings, such as "costCell" for `costCellIdentifier`.
    // Renaming a member therefore leaves the field's name alone, while changing a string here
    // changes it.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("upgradeHeaderCell", &Self::upgradeHeaderCellIdentifier)
        .Add("infoHeaderCell", &Self::infoHeaderCellIdentifier)
        .Add("attributeCell", &Self::attributeCellIdentifier)
        .Add("costCell", &Self::costCellIdentifier)
        .Add("rewardCell", &Self::rewardCellIdentifier)
        .Add("noSlotTitle", &Self::noAvailableSlotTitle)
        .Add("oneOngoingMessage", &Self::oneResearchOngoingErrorMessage)
        .Add("severalOngoingMessage", &Self::multipleResearchOngoingErrorMessage);
}

void ResearchUpgradePopulator::RuntimeInitialize() {
    using Self = ResearchUpgradePopulator;
    // The layer group that the button "Close All" closes.
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
    // These names are what the widget data's users refer to, and each handler's parameters must
    // fit the arguments sent under its name. For example, "on_speedup" brings a tracker and a
    // scene node, while "on_research" brings nothing.
    AddCallback("on_research", &Self::OnUpgradeButtonClick);
    AddCallback("on_speedup", &Self::OnSpeedupButtonClick);
    AddCallback("on_complete", &Self::OnCompleteClicked);
    AddCallback("on_request_help", &Self::OnRequestHelpClicked);
    AddCallback("present_view", &Self::OnPresentView);
}

void ResearchUpgradePopulator::AddCallbacks() {
    AddCallback("on_show_tier_info", &ResearchUpgradePopulator::OnShowUpgradeInfoClick);
    AddCallback("on_hide_tier_info", &ResearchUpgradePopulator::OnHideUpgradeInfoClick);
}

// OnDataUpdate runs once right away and again whenever one of the sources changes. The balances
// are among them because `can_start_upgrade` also depends on whether the player can pay the cost.
void ResearchUpgradePopulator::StartRuntimePopulating() {
    // Observes all requirements of the player, and not only this research, because others can grant a research slot.
    CallNowAndOnChange(&ResearchUpgradePopulator::OnDataUpdate, RequirementStore::Instance().researches,
                       RequirementStore::Instance().userRequirements, PlayerBalances,
                       PrerequisitesOf<RequirementExtension>(RequirementTechTreeUtils::GetRequirement(researchId)));
}

// Builds everything anew instead of patching single values. As PopulateDetailsTab starts with
// "is_main_page" set to true, an update while the info page is open brings the player back to the
// main page.
void ResearchUpgradePopulator::OnDataUpdate() {
    widgetData["tutorial_ui_trigger_name"] = Format("ResearchTierup-{0}", researchId);
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(researchId);
    if (!requirement)
        return PopulateMissingResearch();

    // This must come before the next line, which copies the "can_start_upgrade" that it writes.
    // The same call also sets "is_special", which OnCompleteClicked reads later.
    ResearchWidgetDataFactory::PopulateResearch(widgetData, *requirement, callbacks);
    widgetData["is_researchable"] = widgetData.Get("can_start_upgrade");

    // For a research that the player has never done, this is a new record at level 0.
    const Ref<UserRequirement> userRequirement = RequirementUserDataUtils::GetUserRequirementSafe(researchId);
    // Null if there is no further level. The code below then leaves out rewards, prerequisites and
    // costs.
    const Ref<RequirementLevel> nextLevel = UserRequirementExtension::GetNextRequirementLevel(*userRequirement);
    const ListRef infoPage = AttributeWidgetDataFactory::PopulateAttributeProgressionList(
        RequirementExtension::GetLevelAttributeMap(*requirement), userRequirement->level, infoHeaderCellIdentifier,
        attributeCellIdentifier);
    // The details tab always comes first, so the list has one entry, or two with the rewards tab.
    const ListRef tabs{
        PopulateDetailsTab(requirement->description, MainPageCells(*userRequirement, nextLevel), infoPage)};
    if (nextLevel && !nextLevel->rewards.empty())
        tabs.Add(PopulateRewardsTab(*nextLevel));
    widgetData["tabs"] = tabs;
}

// Stands in for OnDataUpdate's normal path when the id has no requirement. The texts are set after
// PopulateEmptyResearch because that function overwrites the name and description with empty
// strings.
void ResearchUpgradePopulator::PopulateMissingResearch() {
    const std::string unavailableText = LocalizedString("This research is no longer available.");
    ResearchWidgetDataFactory::PopulateEmptyResearch(widgetData);
    widgetData["name_text"] = LocalizedString("Research").ToString();
    widgetData["description_text"] = unavailableText;
    widgetData["is_researchable"] = false;
    widgetData["tabs"] = ListRef{PopulateDetailsTab(unavailableText, /*mainPage=*/{}, /*infoPage=*/{})};
}

// Builds the page from top to bottom: level header, bonuses, rewards header, prerequisites, costs.
// The order of the calls is the order of the cells. Without a next level the page ends after the
// bonuses.
ListRef ResearchUpgradePopulator::MainPageCells(const UserRequirement& userRequirement,
                                                const Ref<RequirementLevel>& nextLevel) const {
    const Ref<RequirementLevel> currentLevel = UserRequirementExtension::GetCurrentRequirementLevel(userRequirement);
    const CellList cells;
    // "next_lv" is written even if that level doesn't exist, and "value_enable_next_lv" tells the
    // two cases apart. With no level above 10, a player at level 10 gets 10, 11 and false.
    cells.Add(upgradeHeaderCellIdentifier, {{"current_lv", userRequirement.level},
                                            {"next_lv", userRequirement.level + 1},
                                            {"value_enable_next_lv", nextLevel != nullptr}});
    // A missing current level counts as one without bonuses. A missing next level is passed as
    // nullopt instead, which keeps it distinct from a next level that exists but grants no
    // bonuses.
    cells.AddAll(attributeCellIdentifier, AttributeWidgetDataFactory::PopulateAttributeList(
                                              currentLevel ? currentLevel->attributes : AttributeValues(),
                                              nextLevel ? std::optional(nextLevel->attributes) : std::nullopt));
    // The rest of the method dereferences `nextLevel`, so this return must stay above it.
    if (!nextLevel)
        return cells;
    if (!nextLevel->rewards.empty()) {
        // The header's dictionary is already in the list, and the flag is added to it afterwards.
        // At level 3 its text is "Level 4 Rewards".
        const DictionaryRef header =
            cells.AddHeader(Format(LocalizedString("Level {0} Rewards"), userRequirement.level + 1));
        // The rewards themselves are in their own tab, to which this header refers.
        header["is_rewards_header"] = true;
    }
    AddPrerequisitesAndCosts(cells, *nextLevel);
    return cells;
}

// Appends to the caller's list, although the method is const. Each section has its own condition,
// so a level without costs gets no "Cost" header.
void ResearchUpgradePopulator::AddPrerequisitesAndCosts(const CellList& cells,
                                                        const RequirementLevel& nextLevel) const {
    if (nextLevel.prerequisites) {
        using enum PrerequisiteWidgetDataFactory::PrerequisiteCellType;
        cells.AddHeader(LocalizedString("Requirement"));
        // A basic prerequisite is a single condition. This view shows all of them in the same kind of cell.
        PrerequisiteWidgetDataFactory::Populate(cells, nextLevel.prerequisites,
                                                /*cellTypes=*/{TEXT_PREREQUISITE, BASIC_PREREQUISITE},
                                                /*useUniversalCellForBasicPrerequisites=*/true);
    }
    // `Reward` records also describe costs.
    if (const auto costs = RequirementLevelExtension::GetCostsAsRewardList(nextLevel); !costs.empty()) {
        cells.AddHeader(LocalizedString("Cost"));
        // Hidden entries are kept among the costs.
        cells.AddAll(costCellIdentifier, RewardDetailWidgetDataFactory::PopulateCosts(
                                             /*dataList=*/{}, costs, /*shouldRemoveHiddenRewards=*/false));
    }
}

// Replaces `detailsTabData` on each call, which is why this method isn't const. Page switches made
// before the call are lost with the old dictionary.
DictionaryRef ResearchUpgradePopulator::PopulateDetailsTab(const std::string& description, const ListRef& mainPage,
                                                           const ListRef& infoPage) {
    // The tab shows either "tierup_list" or "tierup_info", as "is_main_page" says.
    detailsTabData = DictionaryRef{{"description_text", description},
                                   {"tierup_list", mainPage},
                                   {"tierup_info", infoPage},
                                   {"is_main_page", true}};
    return CreateTab("Details", "UI/Layouts/Research/Pages/TabPageWidgetResearchDetail", detailsTabData);
}

// Lists the rewards of the next level, not of the level that the player has. The caller checks
// that there are some, since this method would also build a tab with an empty list.
DictionaryRef ResearchUpgradePopulator::PopulateRewardsTab(const RequirementLevel& nextLevel) const {
    const CellList rewards;
    rewards.AddAll(rewardCellIdentifier, RewardDetailWidgetDataFactory::PopulateRewards(
                                             /*dataList=*/{}, nextLevel.rewards, {.useSubCellIdentifiers = true}));
    return CreateTab("Rewards", "UI/Layouts/Research/Pages/TabPageWidgetResearchRewards", {{"rewards_list", rewards}});
}

// Changes the flag inside the tab that is already shown. The other widget data stays as it is, so
// SetDirty is needed to announce the change.
void ResearchUpgradePopulator::ShowMainPage(bool isMainPage) {
    detailsTabData["is_main_page"] = isMainPage;
    SetDirty();
}

// Makes no check of its own. The service gets the title and both messages along with the id, one
// for a single ongoing research and one for several.
void ResearchUpgradePopulator::OnUpgradeButtonClick() {
    UIRequirementService::StartResearch(researchId, noAvailableSlotTitle, oneResearchOngoingErrorMessage,
                                        multipleResearchOngoingErrorMessage);
}

// The tap may arrive after the research has been completed, and then nothing happens. Otherwise
// the player is asked to confirm first, and the completion is passed along as a callback.
void ResearchUpgradePopulator::OnSpeedupButtonClick(const Ref<AbstractTimerTracker>& tracker,
                                                    const Handle<SceneNode>& rewardOrigin) {
    // `researches` contains a research from its start until it is completed.
    if (!RequirementStore::Instance().researches.Get(researchId))
        return;
    // Captures the id by value instead of `this`, so the callback doesn't depend on the populator
    // still existing when the player confirms.
    const auto speedUp = [rewardOrigin, id = researchId] {
        UIRequirementService::CompleteResearchWithPoints(id, rewardOrigin);
    };
    UIInventoryService::ConfirmSpeedup(tracker, speedUp);
}

// Starts the celebration before the request is sent, so the player doesn't wait for the answer. If
// the request fails, `onFailure` takes the animation back.
void ResearchUpgradePopulator::OnCompleteClicked(const Value& /*tracker*/,
                                                 const Handle<ResearchDetailAnimationBehaviour>& celebration,
                                                 const Handle<SceneNode>& rewardOrigin) {
    // A missing "is_special" counts as false and leads to the default animation.
    if (widgetData.Get("is_special").AsOrDefault<bool>())
        celebration->PlaySpecialCelebrationAnimation();
    else
        celebration->PlayDefaultCelebrationAnimation();
    // The handle is tested again here because the callback runs later, when the animation's object
    // may be gone. The parameter pack accepts whatever the service reports about the failure, and
    // ignores it.
    const auto onFailure = [celebration](const auto&...) {
        if (celebration)
            celebration->Reset();
    };
    UIRequirementService::CompleteResearch(researchId, rewardOrigin, onFailure);
}

void ResearchUpgradePopulator::OnRequestHelpClicked() {
    UIRequirementService::RequestHelpForResearch(researchId);
}

// Static because the link is described entirely by `viewParams` and needs nothing from this
// research.
void ResearchUpgradePopulator::OnPresentView(const ListRef& viewParams) {
    ViewPresentorUtility::FollowLink(viewParams);
}

// Runs during static initialization. The class above is in an unnamed namespace, so code in other
// files can't name it and has to get it through the type registry.
const Registration researchUpgradePopulator([](TypeRegistry& types) { types.Add<ResearchUpgradePopulator>(); });

} // namespace Pellory
