/*
 * Fills a popup that names a research and the level the player still has to reach, and leads the
 * player there on confirmation. RuntimeSetup stores the arguments, StartRuntimePopulating turns
 * them into widget data, and OnConfirm uses the same researchId to open further views. Both look
 * the research up by its id when they run, so each handles an id that has no requirement.
 */
#include "game/research/ui/unmet_research_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/records/unfolding.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/ui/research_widget_data_factory.h"
#include "runtime/fields.h"
#include "runtime/text.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void UnmetResearchPopulator::Describe(Fields<UnmetResearchPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("categoryView", &UnmetResearchPopulator::researchDetailViewPair)
        .Add("descriptionFormat", &UnmetResearchPopulator::descriptionBaseFormat)
        .Add("actionFormat", &UnmetResearchPopulator::descriptionActionDefaultFormat);
}

void UnmetResearchPopulator::RuntimeInitialize() {
    AddCallback("on_confirm", &UnmetResearchPopulator::OnConfirm);
}

void UnmetResearchPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, researchId, researchLevel, Optional(blockedAction), Optional(customReasonText));
}

void UnmetResearchPopulator::StartRuntimePopulating() {
    if (const Ref<Requirement> research = RequirementTechTreeUtils::GetRequirement(researchId)) {
        const std::string reason =
            IsBlank(customReasonText) ? Format(descriptionActionDefaultFormat, blockedAction) : customReasonText;
        // The format places the name at {0}, the level at {1} and the reason at {2}. Level 5 with
        // the blocked action "Raids" and no custom text reads, without its color tags, "Complete
        // level 5 of (name) in Pellory Academy to unlock Raids".
        widgetData["description_text"] = Format(descriptionBaseFormat, research->name, researchLevel, reason);
        widgetData["research"] = ResearchWidgetDataFactory::PopulateResearch(/*data=*/{}, *research);
    } else {
        widgetData["description_text"] = LocalizedString("This research is no longer available.");
        widgetData["research"] = ResearchWidgetDataFactory::PopulateEmptyResearch(/*data=*/{});
    }
    SetDirty();
}

void UnmetResearchPopulator::OnConfirm() {
    // A true result ends the handling here: this view isn't dismissed and no research view opens.
    if (UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::RESEARCH))
        return;
    // Runs before the lookup, so the popup closes even if the research is gone, and then nothing
    // opens in its place.
    DismissView();
    // The popup about the research opens on top of the view with all research of its category.
    if (const Ref<Requirement> research = RequirementTechTreeUtils::GetRequirement(researchId)) {
        ViewManager::Instance().PresentView(researchDetailViewPair, {research->category});
        ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewResearchTierupPopup, {researchId});
    }
}

const Registration unmetResearchPopulator([](TypeRegistry& types) { types.Add<UnmetResearchPopulator>(); });

} // namespace Pellory
