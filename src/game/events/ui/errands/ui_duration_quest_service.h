#pragma once

#include "game/events/records/duration_quest.h"

namespace Nuvo {
class ViewController;
}

namespace Pellory {

struct RewardedVideoDisplaySetting;

class UIDurationQuestService {
public:
    /// Shows a video, and then requests new errands. `questType` says whether they are for the player or for the crew.
    /// Does nothing if the player has already used all videos for these errands, or while an earlier request is
    /// running.
    static void RefreshWithRewardedVideo(QuestType questType, const Ref<RewardedVideoDisplaySetting>& settings,
                                         const ViewController& presentingViewController);
};

} // namespace Pellory
