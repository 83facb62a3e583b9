/*
 * Shows one category of research as a header cell followed by a grid of tiles, with connecting
 * lines beneath the tiles. `RuntimeSetup` reads the category, which the later steps need.
 * `StartRuntimePopulating` then fills the cells, refills them on changes of the watched data, and
 * creates the lines, and `StopRuntimePopulating` cleans the lines up. Cells and lines both take
 * their positions from `BuildLayout`, so they match.
 */
#include "engine/canvas/rect_transform.h"
#include "engine/controls/recycling_scroller.h"
#include "engine/data/type_registry.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/inventory/model/player_balances.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/ui/research_widget_data_factory.h"
#include "game/research/ui/tree/research_tree_connection_mapper.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Shows one category of research as a tree. The argument is the category's number.
class ResearchDetailPopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ResearchDetailPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override { ReadArguments(args, category); }
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    ResearchTreeLayout BuildLayout() const;
    void OnDataUpdate();
    void OnResearchUpgradeClick(int researchId);

    int columnCount = 7;
    std::string headerCellIdentifier = "top";
    std::string tileCellIdentifier = "tree";
    Handle<RecyclingScroller> scroller;
    // Comes from data through `Describe`, like the scroller, and is used without a null check.
    // Data that leaves out "lines" would break the view when it starts.
    Ref<ResearchTreeConnectionMapper> connectionMapper;

    int category = 0;
};

// Puts the container in the scroller's underlay, anchored at the top left with no offset, so that
// positions inside it count from that corner.
Handle<RectTransform> CreateConnectorContainer(RecyclingScroller& scroller, std::string name) {
    const Handle<RectTransform> container = RectTransform::Create(std::move(name), &scroller.Underlay().Node());
    container->SetAnchors(AnchorPreset::TopLeft);
    container->SetAnchoredPosition({});
    return container;
}

} // namespace

void ResearchDetailPopulator::Describe(Fields<ResearchDetailPopulator>& fields) {
    using Self = ResearchDetailPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("columns", &Self::columnCount)
        .Add("headerCell", &Self::headerCellIdentifier)
        .Add("tileCell", &Self::tileCellIdentifier)
        .Add("scroller", &Self::scroller)
        .Add("lines", &Self::connectionMapper);
}

void ResearchDetailPopulator::RuntimeInitialize() {
    // A tile's click arrives here under the name "on_tierup", so this name must match the one that
    // the cells use.
    AddCallback("on_tierup", &ResearchDetailPopulator::OnResearchUpgradeClick);
}

void ResearchDetailPopulator::StartRuntimePopulating() {
    RequirementStore& store = RequirementStore::Instance();
    // The first call happens at once, so the cells are filled before the lines below are created.
    // The prerequisites of the category and of its requirements are watched too, because they can
    // change without a change to the researches or levels.
    CallNowAndOnChange(
        &ResearchDetailPopulator::OnDataUpdate, store.researches, store.userRequirements, PlayerBalances,
        PrerequisitesOf<RequirementCategoryExtension>(RequirementTechTreeUtils::GetRequirementCategory(category)),
        PrerequisitesOf<RequirementExtension>(RequirementTechTreeUtils::GetRequirementsByCategory(category).Values()));

    // Creates the containers only once, although this function runs again after another view has covered this one.
    // The second one is drawn above the first one.
    if (scroller->Underlay().Node().Children().empty()) {
        // This container is created in a statement of its own, because C++ doesn't fix the order
        // in which the arguments of a call are evaluated. With both calls in one argument list,
        // the active lines could end up beneath the inactive ones.
        const Handle<RectTransform> inactive = CreateConnectorContainer(*scroller, "Inactive Connections");
        connectionMapper->SetupConnectionContainers(inactive,
                                                    CreateConnectorContainer(*scroller, "Active Connections"));
    }
    // If a line can't be created, the view still opens.
    RunAndLogErrors(this, [this] { connectionMapper->CreateConnections(BuildLayout()); });
    // Runs even if creating the lines has failed, because `RunAndLogErrors` deals with the error
    // before this point.
    connectionMapper->StartObserving();
}

void ResearchDetailPopulator::StopRuntimePopulating() {
    // The lines are created again at each start, so they must be cleaned up at each stop. The two
    // containers are kept for the next start.
    connectionMapper->Clean();
}

ResearchTreeLayout ResearchDetailPopulator::BuildLayout() const {
    return {RequirementTechTreeUtils::GetRequirementsByCategory(category), columnCount};
}

void ResearchDetailPopulator::OnDataUpdate() {
    // The widget data shares this list, so it also contains the cells that are added below.
    const CellList cells;
    // Each update builds a new list instead of changing the old one, so no cell of an earlier
    // state is left over.
    widgetData["content"] = cells;
    const Ref<RequirementCategory> categoryRecord = RequirementTechTreeUtils::GetRequirementCategory(category);
    // With an unknown category, the view has an empty title and no cells.
    widgetData["subject_name_text"] = categoryRecord ? categoryRecord->name : "";
    if (!categoryRecord)
        return;

    cells.Add(headerCellIdentifier, ResearchWidgetDataFactory::PopulateResearchCategory(/*data=*/{}, categoryRecord));
    // The layout contains a null for each empty cell of the tree.
    const ResearchTreeLayout layout = BuildLayout();
    // The nulls are passed on to get a tile too. If one were skipped, all later tiles would move
    // up by one place and no longer fit the lines.
    for (const Ref<Requirement>& requirement : layout.GetCellRequirementList())
        cells.Add(tileCellIdentifier, ResearchWidgetDataFactory::PopulateResearchNode(requirement));
}

void ResearchDetailPopulator::OnResearchUpgradeClick(int researchId) {
    ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewResearchTierupPopup, {researchId});
}

const Registration researchDetailPopulator([](TypeRegistry& types) { types.Add<ResearchDetailPopulator>(); });

} // namespace Pellory
