#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Tells the player which level of a research is needed for something, and offers to go to that research.
class UnmetResearchPopulator : public ViewWidgetPopulator {
public:
    /// Returns the first two arguments of this view. `UIPrerequisiteService` appends the others.
    static ListRef BuildArgs(int researchId, int researchLevel) { return {researchId, researchLevel}; }
    /// Returns all arguments of this view, which tells the player to complete the research "to unlock" `blockedAction`.
    /// If `customReasonText` isn't blank, the view shows this text instead of "to unlock ...".
    static ListRef BuildArgs(int researchId, int researchLevel, const std::string& blockedAction,
                             const std::string& customReasonText) {
        return {researchId, researchLevel, blockedAction, customReasonText};
    }

    static void Describe(Fields<UnmetResearchPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void OnConfirm();

    ViewLayerPair researchDetailViewPair;
    LocalizedString descriptionBaseFormat = "Complete <color=#D63EC6>level {1}</color> of <color=#D63EC6>{0}</color> "
                                            "in <color=#D63EC6>Pellory Academy</color> {2}";
    LocalizedString descriptionActionDefaultFormat = "to unlock {0}";

    int researchId = 0;
    int researchLevel = 0;
    std::string blockedAction;
    std::string customReasonText;
};

} // namespace Pellory
