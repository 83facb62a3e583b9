#include "game/common/ui/prerequisites/ui_prerequisite_service.h"

#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/ui/alert_popup_populator.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/ui/requirement_prerequisites.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_set.h"

namespace Pellory {
namespace {

/// Whether the parameters contain the address and the layer of a view.
bool NamesView(const std::optional<ListRef>& viewParams) {
    return viewParams && viewParams->Count() >= 2;
}

/// Whether the condition is hidden from players. This applies to invisible requirements, and to conditions that compare
/// texts, such as the client's language.
bool IsHidden(const BasicPrerequisite& condition, std::string_view group) {
    const bool isAboutClient = PrerequisiteGroupType::HasStringOperand(group);
    if (isAboutClient)
        return true;
    const Ref<Requirement> requirement =
        group == RequirementPrerequisiteGroupFactory::GROUP
            ? RequirementTechTreeUtils::GetRequirement(condition.prerequisiteId.value_or(0))
            : nullptr;
    return requirement && requirement->invisible;
}

ListRef LockedAlertParams(const std::string& message) {
    return ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewAlertPopup,
        AlertPopupPopulator::BuildArgs(LocalizedString("Locked"), message, LocalizedString("Okay")));
}

} // namespace

bool UIPrerequisiteService::DisplayViewIfUnmet(const Ref<PrerequisiteSet>& prerequisites,
                                               const std::string& blockedAction) {
    const std::optional<ListRef> viewParams = GetPrerequisiteNotMetErrorParams(prerequisites, blockedAction);
    if (viewParams)
        PresentView(*viewParams);
    return viewParams.has_value();
}

// Tells the player that they need this level of the requirement, if there is a view for this.
void UIPrerequisiteService::DisplayViewForRequirementAsPrerequisite(int requirementId, int level,
                                                                    std::string_view group,
                                                                    const std::string& blockedAction,
                                                                    const std::string& customReasonText) {
    if (!RequirementTechTreeUtils::GetRequirement(requirementId)) {
        Logging::LogError("UIPrerequisiteService - DisplayViewForRequirementAsPrerequisite - Requirement null {0}",
                          requirementId);
        return;
    }
    // The explanation is made for a condition, so this creates one from the parameters.
    const auto condition = New<BasicPrerequisite>();
    condition->prerequisiteId = requirementId;
    condition->operand = level;
    if (const auto viewParams = BasicPrerequisiteExtension::GetPrerequisiteNotMetErrorParams(*condition, group)) {
        viewParams->Add(blockedAction);
        viewParams->Add(customReasonText);
        PresentView(*viewParams);
    }
}

std::optional<ListRef>
UIPrerequisiteService::GetPrerequisiteNotMetActionParams(const Ref<PrerequisiteSet>& prerequisites) {
    if (!prerequisites)
        return std::nullopt;
    const PrerequisiteSetEvalResult result = prerequisites->Eval();
    for (const auto& [group, unmet] : result.unmetBasicPrerequisites) {
        if (unmet.empty())
            continue;
        // Looks for a view that helps the player to meet the first of these conditions.
        const auto viewParams = BasicPrerequisiteExtension::GetPrerequisiteNotMetActionParams(*unmet.front(), group);
        if (NamesView(viewParams))
            return viewParams;
    }
    return std::nullopt;
}

std::optional<ListRef>
UIPrerequisiteService::GetPrerequisiteNotMetErrorParams(const Ref<PrerequisiteSet>& prerequisites,
                                                        const std::string& blockedAction) {
    if (!prerequisites)
        return std::nullopt;
    const PrerequisiteSetEvalResult result = prerequisites->Eval();
    if (result.met)
        return std::nullopt;
    for (const auto& [group, unmet] : result.unmetBasicPrerequisites) {
        if (unmet.empty() || IsHidden(*unmet.front(), group))
            continue;
        const auto viewParams = BasicPrerequisiteExtension::GetPrerequisiteNotMetErrorParams(*unmet.front(), group);
        // If a view explains the condition, `viewParams` contains this view, and then its arguments.
        if (!NamesView(viewParams))
            return GetDefaultPrerequisiteErrorParams(group, *unmet.front(), blockedAction);
        viewParams->Add(blockedAction);
        return viewParams;
    }
    // `Eval` stops at the first unmet group, so the loop has seen at most one. Its first unmet condition is hidden from
    // players, or `Eval` has listed none, for example because this client doesn't know the group. The action must still
    // be blocked, so this returns a general message.
    return LockedAlertParams(Format(LocalizedString("You'll unlock this later: {0}"), blockedAction));
}

ListRef UIPrerequisiteService::GetDefaultPrerequisiteErrorParams(std::string_view group,
                                                                 const BasicPrerequisite& condition,
                                                                 const std::string& blockedAction) {
    return LockedAlertParams(Format(LocalizedString("Unlock {1} with {0}."),
                                    BasicPrerequisiteExtension::GetPrerequisiteName(condition, group), blockedAction));
}

void UIPrerequisiteService::PresentView(const ListRef& viewParams) {
    ViewPresentorUtility::PresentView(viewParams);
}

} // namespace Pellory
