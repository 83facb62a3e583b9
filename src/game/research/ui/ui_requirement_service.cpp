#include "game/research/ui/ui_requirement_service.h"

#include "game/core/audio/audio_controller.h"
#include "game/core/pellory_application.h"
#include "game/research/requirements/requirement_api.h"
#include "game/research/requirements/requirement_store.h"
#include "game/services/timers/timer_tracking_controller.h"

namespace Pellory {

void UIRequirementService::SpeedupResearchRewardedVideo(const std::string& ticketId, int researchId,
                                                        const Handle<SceneNode>& collectionTransform) {
    const Ref<Research> research = RequirementStore::Instance().researches.Get(researchId);
    if (!research)
        return;
    const int finishTime =
        TimerTrackingController::Instance().GetTracker(TimerType::RESEARCH, researchId)->FinishTime();
    const auto onSpedUp = [collectionTransform](const Ref<ResearchResponsePacket>& response) {
        if (response)
            HandleResearchResponsePacket(*response, collectionTransform);
    };
    RequirementAPI::SpeedupResearchRewardedVideo(ticketId, researchId, research->level, finishTime, onSpedUp,
                                                 PelloryApplication::GetPlayerFacingFailureCallback(), false);
}

void UIRequirementService::HandleResearchResponsePacket(const ResearchResponsePacket& response,
                                                        const Handle<SceneNode>& /*burstTransform*/) {
    // TODO(BurstRewardRevealUtility): with a burstTransform and any rewards, RevealRewards from it.

    if (!response.userRequirements.IsEmpty())
        AudioController::Play("stinger.research.complete");
}

} // namespace Pellory
