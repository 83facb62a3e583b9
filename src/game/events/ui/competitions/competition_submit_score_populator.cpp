#include "game/events/ui/competitions/competition_submit_score_populator.h"

#include "foundation/localization/localization_utility.h"
#include "game/boot/pellory_application.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/equipment/model/equipment_api.h"
#include "game/equipment/model/equipment_store.h"
#include "game/events/model/competitions/competition_extension.h"
#include "game/events/model/competitions/user_competition_extension.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {

using Self = CompetitionSubmitScorePopulator;

void Self::Describe(Fields<Self>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("successMessage", &Self::successMessage);
}

void Self::RuntimeInitialize() {
    widgetData["has_score"] = false;
    AddCallback("on_submit_score", &Self::OnSubmitScore);
}

void Self::RuntimeSetup(const ValueList& args) {
    Ref<UserCompetition> userCompetition;
    ReadArguments(args, userCompetition);
    competition = UserCompetitionExtension::GetCompetition(*userCompetition);
    if (!competition || !competition->properties ||
        !CompetitionPropertiesExtension::CanSubmitScore(*competition->properties))
        throw NotImplementedError("This competition takes no submitted scores");
}

void Self::StartRuntimePopulating() {
    KeepFilled(&Self::TakeSnapshot, *EquipmentStore::Instance().GetObservableEquipDict(EntityType::Land));
}

void Self::TakeSnapshot() {
    attributeGroupValues.Clear();
    for (const std::string& group : competition->properties->snapshotAttributeGroups)
        attributeGroupValues.Set(group, FloorToInt(AttributeService::Query(group)));
    const int64_t score = GetScore();
    widgetData["has_score"] = score >= 0;
    widgetData["score_text"] = LocalizationUtility::FormatDecimal(score, NameOfNumber::NONE);
}

int64_t Self::GetScore() const {
    int64_t score = 0;
    for (const Ref<CompetitionAction>& action : competition->properties->actionsDescription) {
        const int* value = action ? attributeGroupValues.Find(action->actionTargetId.ToString()) : nullptr;
        if (value)
            score += int64_t{CompetitionActionExtension::GetPoints(*action, *competition)} * *value;
    }
    return score;
}

void Self::OnSubmitScore() {
    if (std::exchange(isSubmitting, true))
        return;
    const auto onSubmitted = [self = Handle(this), message = successMessage](const Value&) {
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::CompetitionSubmitScoreSuccess, message);
        if (self)
            self->DismissView();
    };
    const auto onFailed = [this](const Value&, const std::string&) { isSubmitting = false; };
    LandEquipmentAPI::Snapshot(attributeGroupValues, onSubmitted,
                               PelloryApplication::GetPlayerFacingFailureCallback({this, onFailed}), false);
}

} // namespace Pellory
