/*
 * Puts a toast in the queue when a research is ready to be completed. StartProducing gives the
 * inherited Watch the store's running researches and their timer type, and the override turns one
 * such research into a title, a message and the parameters of the popup to open.
 */
#include "game/research/ui/research_toast_producer.h"

#include "foundation/localization/localized_string.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/user_requirement_extension.h"
#include "game/research/records/requirement.h"
#include "ui/views/view_layer_pair_extension.h"

namespace Pellory {

void ResearchToastProducer::StartProducing() {
    Watch(RequirementStore::Instance().researches, TimerType::RESEARCH);
}

void ResearchToastProducer::ProduceReadyToCompleteToast(const Research& research, const Callback<bool()>& isOutdated) {
    // The requirement can be null, and then the localized word "Research" stands in for its name:
    // at level 3 the message reads "Research level 3 is ready to complete!".
    const Ref<Requirement> requirement = ResearchExtension::GetRequirement(research);
    const std::string name = requirement ? requirement->name : LocalizedString("Research").ToString();
    const ViewLayerPair& popup = PelloryViewConstants::Instance().viewResearchTierupPopup;
    // This method doesn't call `isOutdated` itself but hands it on with the toast.
    PelloryToastManager::Instance().Enqueue(
        ToastType::ResearchComplete,
        {{"title", LocalizedString("Pellory Academy Ready")},
         {"message", Format(LocalizedString("{0} level {1} is ready to complete!"), name, research.level)},
         {"present_view_params", ViewLayerPairExtension::ToViewParams(popup, {research.researchId})}},
        isOutdated);
}

} // namespace Pellory
