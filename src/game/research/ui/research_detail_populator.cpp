#include "engine/canvas/rect_transform.h"
#include "engine/controls/recycling_scroller.h"
#include "engine/data/type_registry.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/inventory/model/holdings.h"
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
    void RuntimeSetup(const ValueList& args) override { ReadArguments(args, category); }
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    ResearchTreeLayout Layout() const;
    void OnDataUpdate();
    void OnResearchUpgradeClick(int researchId);

    int columnCount = 7;
    std::string headerCellIdentifier = "top";
    std::string tileCellIdentifier = "tree";
    Handle<RecyclingScroller> scroller;
    Ref<ResearchTreeConnectionMapper> connectionMapper;

    int category = 0;
};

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
    AddCallback("on_tierup", &ResearchDetailPopulator::OnResearchUpgradeClick);
}

void ResearchDetailPopulator::StartRuntimePopulating() {
    RequirementStore& research = RequirementStore::Instance();
    KeepFilled(
        &ResearchDetailPopulator::OnDataUpdate, research.researches, research.userRequirements, Holdings,
        PrerequisitesOf<RequirementCategoryExtension>(RequirementTechTreeUtils::GetRequirementCategory(category)),
        PrerequisitesOf<RequirementExtension>(RequirementTechTreeUtils::GetRequirementsByCategory(category).Values()));

    if (scroller->Underlay().Node().Children().empty()) {
        const Handle<RectTransform> inactive = CreateConnectorContainer(*scroller, "Inactive Connections");
        connectionMapper->SetupConnectionContainers(inactive,
                                                    CreateConnectorContainer(*scroller, "Active Connections"));
    }
    RunLogged(this, [this] { connectionMapper->CreateConnections(Layout()); });
    connectionMapper->StartObserving();
}

void ResearchDetailPopulator::StopRuntimePopulating() {
    connectionMapper->Clean();
}

ResearchTreeLayout ResearchDetailPopulator::Layout() const {
    return {RequirementTechTreeUtils::GetRequirementsByCategory(category), columnCount};
}

void ResearchDetailPopulator::OnDataUpdate() {
    const CellList cells;
    widgetData["content"] = cells;
    const Ref<RequirementCategory> record = RequirementTechTreeUtils::GetRequirementCategory(category);
    widgetData["subject_name_text"] = record ? record->name : "";
    if (!record)
        return;

    cells.Add(headerCellIdentifier, ResearchWidgetDataFactory::PopulateResearchCategory({}, record));
    const ResearchTreeLayout layout = Layout();
    for (const Ref<Requirement>& requirement : layout.GetCellRequirementList())
        cells.Add(tileCellIdentifier, ResearchWidgetDataFactory::PopulateResearchNode(requirement));
}

void ResearchDetailPopulator::OnResearchUpgradeClick(int researchId) {
    ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewResearchTierupPopup, {researchId});
}

const Registration researchDetailPopulator([](TypeRegistry& types) { types.Add<ResearchDetailPopulator>(); });

} // namespace Pellory
