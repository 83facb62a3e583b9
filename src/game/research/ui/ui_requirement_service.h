#pragma once

#include "engine/scene/scene_node.h"
#include "net/base_api.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct ResearchResponsePacket;

/// What screens do to a research, with the sounds and alerts that go with it. Rewards burst from the given
/// node, if there is one.
class UIRequirementService {
public:
    /// Starts the next level. Whatever stands in the way is shown instead, and then neither callback runs.
    static void StartResearch(int researchId, const std::string& outOfSlotsPopupTitle,
                              const std::string& outOfSlotsOneOngoingResearchErrorMessage,
                              const std::string& outOfSlotsMultipleOngoingResearchErrorMessage,
                              Completion<> successCallback = {}, RemoteFailureCallback<> failureCallback = {});

    // The next four do nothing unless the research is running.

    static void CompleteResearch(int researchId, const Handle<SceneNode>& collectionTransform,
                                 RemoteFailureCallback<> failureCallback = {});
    /// Does not check that the player has the points.
    static void CompleteResearchWithPoints(int researchId, const Handle<SceneNode>& collectionTransform);
    static void SpeedupResearchRewardedVideo(const std::string& ticketId, int researchId,
                                             const Handle<SceneNode>& collectionTransform);
    static void RequestHelpForResearch(int researchId);

    static void HandleResearchResponsePacket(const ResearchResponsePacket& response,
                                             const Handle<SceneNode>& burstTransform);

    /// Where the player can raise a research or a room, if anywhere.
    static std::optional<ValueList> GetViewParamsForRequirement(int requirementId);
    /// Where the player can buy what grants the group: the one product's own page, or `chooser` for several.
    static std::optional<ValueList> GetBuyAttributeGroupViewParams(const std::string& attributeGroup,
                                                                   const ViewLayerPair& chooser,
                                                                   const ValueDictionary& attributeContext = {});
};

} // namespace Pellory
