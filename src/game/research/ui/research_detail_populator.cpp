#include "game/research/ui/research_detail_populator.h"

#include "engine/canvas/rect_transform.h"
#include "engine/controls/recycling_scroller.h"
#include "game/common/ui/pellory_view_constants.h"
#include "game/inventory/model/resource_store.h"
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

using Self = ResearchDetailPopulator;

Handle<RectTransform> CreateConnectorContainer(RecyclingScroller& scroller, std::string name) {
    const Handle<RectTransform> container = RectTransform::Create(std::move(name), &scroller.Underlay().Node());
    container->SetAnchors(AnchorPreset::TopLeft);
    container->SetAnchoredPosition({});
    return container;
}

} // namespace

void ResearchDetailPopulator::Describe(Fields<Self>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("columns", &Self::columnCount)
        .Add("headerCell", &Self::headerCellIdentifier)
        .Add("tileCell", &Self::tileCellIdentifier)
        .Add("scroller", &Self::scroller)
        .Add("lines", &Self::connectionMapper);
}

void ResearchDetailPopulator::RuntimeInitialize() {
    AddCallback("on_tierup", &Self::OnResearchUpgradeClick);
}

void ResearchDetailPopulator::StartRuntimePopulating() {
    ObserveStores();
    OnDataUpdate();

    if (scroller->Underlay().Node().Children().empty()) {
        const Handle<RectTransform> inactive = CreateConnectorContainer(*scroller, "Inactive Connections");
        connectionMapper->SetupConnectionContainers(inactive,
                                                    CreateConnectorContainer(*scroller, "Active Connections"));
    }
    RunLogged(this, [this] { connectionMapper->CreateConnections(Layout()); });
    connectionMapper->StartObserving();
}

void ResearchDetailPopulator::StopRuntimePopulating() {
    PrerequisiteService::RemoveObservation({this, &Self::OnDataUpdate});
    connectionMapper->Clean();
}

ResearchTreeLayout ResearchDetailPopulator::Layout() const {
    return {RequirementTechTreeUtils::GetRequirementsByCategory(category), columnCount};
}

void ResearchDetailPopulator::ObserveStores() {
    const ObserverCallback<> update{this, &Self::OnDataUpdate};
    if (const Ref<RequirementCategory> record = RequirementTechTreeUtils::GetRequirementCategory(category))
        RequirementCategoryExtension::ObservePrerequisites(*record, update);
    for (const auto& [id, requirement] : RequirementTechTreeUtils::GetRequirementsByCategory(category))
        RequirementExtension::ObservePrerequisites(*requirement, update);
    observations.Observe(RequirementStore::Instance().researches, update);
    observations.Observe(RequirementStore::Instance().userRequirements, update);
    observations.Observe(ResourceStore::Instance().displayedResources, update);
}

void ResearchDetailPopulator::OnDataUpdate() {
    const ValueList cells;
    widgetData["content"] = cells;
    SetDirty();
    const Ref<RequirementCategory> record = RequirementTechTreeUtils::GetRequirementCategory(category);
    widgetData["subject_name_text"] = record ? record->name : "";
    if (!record)
        return;

    cells.Add(ResearchWidgetDataFactory::PopulateResearchCategory({{"cell_identifier", headerCellIdentifier}}, record));
    const ResearchTreeLayout layout = Layout();
    for (const Ref<Requirement>& requirement : layout.GetCellRequirementList()) {
        const ValueDictionary cell = ResearchWidgetDataFactory::PopulateResearchNode(requirement);
        cell["cell_identifier"] = tileCellIdentifier;
        cells.Add(cell);
    }
}

void ResearchDetailPopulator::OnResearchUpgradeClick(int researchId) {
    ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewResearchTierupPopup, {researchId});
}

} // namespace Pellory
