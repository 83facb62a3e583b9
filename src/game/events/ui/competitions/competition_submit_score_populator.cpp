#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/equipment/model/equipment_api.h"
#include "game/equipment/model/equipment_store.h"
#include "game/events/model/competitions/competition_extension.h"
#include "game/events/model/competitions/user_competition_extension.h"
#include "game/events/records/competition_instance.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

/// Lets the player submit a score for a competition. The score is computed from the current attributes of their home.
/// The argument is the player's `UserCompetition`.
class CompetitionSubmitScorePopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CompetitionSubmitScorePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void RefreshScore();
    int64_t ScoreFromAttributeGroups() const;
    void OnSubmitScore();

    LocalizedString successMessage = "You've submitted your score!";
    Ref<Competition> competition;
    /// The values from which the score is computed. The keys are the names of attribute groups.
    Dictionary<std::string, int> attributeGroupValues;
    bool isSubmitting = false;
};

} // namespace

void CompetitionSubmitScorePopulator::Describe(Fields<CompetitionSubmitScorePopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("successMessage", &CompetitionSubmitScorePopulator::successMessage);
}

void CompetitionSubmitScorePopulator::RuntimeInitialize() {
    widgetData["has_score"] = false;
    AddCallback("on_submit_score", &CompetitionSubmitScorePopulator::OnSubmitScore);
}

void CompetitionSubmitScorePopulator::RuntimeSetup(const ListRef& args) {
    Ref<UserCompetition> userCompetition;
    ReadArguments(args, userCompetition);
    competition = UserCompetitionExtension::GetCompetition(*userCompetition);
    if (!competition || !competition->properties ||
        !CompetitionPropertiesExtension::CanSubmitScore(*competition->properties))
        throw NotImplementedError("This competition takes no submitted scores");
}

void CompetitionSubmitScorePopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&CompetitionSubmitScorePopulator::RefreshScore,
                       *EquipmentStore::Instance().GetObservableEquipDict(EntityType::Land));
}

void CompetitionSubmitScorePopulator::RefreshScore() {
    attributeGroupValues.Clear();
    for (const std::string& group : competition->properties->snapshotAttributeGroups)
        attributeGroupValues.Set(group, FloorToInt(AttributeService::Query(group)));
    const int64_t score = ScoreFromAttributeGroups();
    // If some attribute groups cost points, the score can be negative. Then the view doesn't show the score, and the
    // player can't submit it.
    widgetData["has_score"] = score >= 0;
    widgetData["score_text"] = LocalizationUtility::FormatDecimal(score, /*shortenFromThisNumber=*/NameOfNumber::NONE);
}

int64_t CompetitionSubmitScorePopulator::ScoreFromAttributeGroups() const {
    int64_t score = 0;
    for (const Ref<CompetitionAction>& action : competition->properties->actionsDescription) {
        // An action that counts for a submitted score has an attribute group as its target.
        const int* groupValue = action ? attributeGroupValues.Find(action->actionTargetId.ToString()) : nullptr;
        if (groupValue)
            score += int64_t{CompetitionActionExtension::GetPoints(*action, *competition)} * *groupValue;
    }
    return score;
}

void CompetitionSubmitScorePopulator::OnSubmitScore() {
    if (isSubmitting)
        return;
    isSubmitting = true;
    const auto onSubmitted = [self = Handle(this), message = successMessage](const Value&) {
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::CompetitionSubmitScoreSuccess, message);
        if (self)
            self->DismissView();
    };
    const auto onFailed = [this](const Value&, const std::string&) { isSubmitting = false; };
    // Submits the player's home to all running contests that rate homes. The server calculates the scores itself, and
    // refuses the call if its values differ from `attributeGroupValues`.
    LandEquipmentAPI::Snapshot(attributeGroupValues, onSubmitted, GetPlayerFacingFailureCallback({this, onFailed}),
                               /*retry=*/false);
}

const Registration competitionSubmitScorePopulator([](TypeRegistry& types) {
    types.Add<CompetitionSubmitScorePopulator>();
});

} // namespace Pellory
