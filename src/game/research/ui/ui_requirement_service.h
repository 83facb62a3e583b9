#pragma once

#include "engine/scene/scene_node.h"
#include "net/base_api.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct ResearchResponsePacket;

/// Carries out the player's actions on researches, with their sounds and alerts. The animation of collected rewards
/// begins at `rewardOrigin`. If this is null, there is no animation.
class UIRequirementService {
public:
    /// Starts the next level of the research. If the client already knows that the player can't start it, it shows a
    /// message or opens a view instead, and neither callback runs.
    static void StartResearch(int researchId, const std::string& outOfSlotsPopupTitle,
                              const std::string& outOfSlotsOneOngoingResearchErrorMessage,
                              const std::string& outOfSlotsMultipleOngoingResearchErrorMessage,
                              Completion<> successCallback = {}, RemoteFailureCallback<> failureCallback = {});

    // The next four functions do nothing unless the research is running.

    static void CompleteResearch(int researchId, const Handle<SceneNode>& rewardOrigin,
                                 RemoteFailureCallback<> failureCallback = {});
    /// Completes the research immediately for points. Doesn't check whether the player has enough points.
    static void CompleteResearchWithPoints(int researchId, const Handle<SceneNode>& rewardOrigin);
    static void SpeedupResearchRewardedVideo(const std::string& videoTicketId, int researchId,
                                             const Handle<SceneNode>& rewardOrigin);
    static void RequestHelpForResearch(int researchId);

    static void HandleResearchResponsePacket(const ResearchResponsePacket& response,
                                             const Handle<SceneNode>& rewardOrigin);

    /// Returns the parameters for opening the view that helps the player to raise the requirement. Null if there is no
    /// such view.
    static std::optional<ListRef> GetViewParamsForRequirement(int requirementId);
    /// Returns the parameters for opening a view in which the player can buy a product that increases the value of the
    /// attribute group. This is the view of the product, or `chooser` if there are several such products. Null if the
    /// player can't buy any.
    static std::optional<ListRef> GetBuyAttributeGroupViewParams(const std::string& attributeGroup,
                                                                 const ViewLayerPair& chooser,
                                                                 const DictionaryRef& attributeContext = {});
};

} // namespace Pellory
