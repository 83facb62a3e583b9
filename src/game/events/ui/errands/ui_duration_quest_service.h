#pragma once

#include "game/events/records/duration_quest.h"

namespace Nuvo {
class ViewController;
}

namespace Pellory {

struct RewardedVideoDisplaySetting;

class UIDurationQuestService {
public:
    /// Shows a video, and requests new errands when the player has watched it. For players who may skip videos,
    /// requests the errands immediately. `questType` says whether the errands are for the player or for the crew. Does
    /// nothing if the player has no videos left for these errands, or while an earlier request for them is running.
    static void RefreshWithRewardedVideo(QuestType questType, const Ref<RewardedVideoDisplaySetting>& settings,
                                         const ViewController& presentingViewController);
};

} // namespace Pellory
