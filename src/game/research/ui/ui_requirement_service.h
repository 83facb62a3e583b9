#pragma once

#include "engine/scene/scene_node.h"

namespace Pellory {

struct ResearchResponsePacket;

/// What screens do to a research, with the sounds and alerts that go with it. Rewards burst from the given node.
class UIRequirementService {
public:
    /// Does nothing unless the research is running.
    static void SpeedupResearchRewardedVideo(const std::string& ticketId, int researchId,
                                             const Handle<SceneNode>& collectionTransform);

    static void HandleResearchResponsePacket(const ResearchResponsePacket& response,
                                             const Handle<SceneNode>& burstTransform);

    // TODO(UIRequirementService): starting and completing a research, asking for help, and the view parameters.
};

} // namespace Pellory
