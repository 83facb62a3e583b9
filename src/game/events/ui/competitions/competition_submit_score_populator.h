#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/events/records/competition_instance.h"

namespace Pellory {

struct Competition;

/// Submits what the rooms are worth at this moment. Its argument is the player's standing.
class CompetitionSubmitScorePopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CompetitionSubmitScorePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void TakeSnapshot();
    int64_t GetScore() const;
    void OnSubmitScore();

    LocalizedString successMessage = "You've submitted your score!";
    Ref<Competition> competition;
    /// The values that make up the score, by the names of their groups.
    Dictionary<std::string, int> attributeGroupValues;
    bool isSubmitting = false;
};

} // namespace Pellory
