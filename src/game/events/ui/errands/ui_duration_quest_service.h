#pragma once

#include "game/events/records/duration_quest.h"

namespace Nuvo {
class ViewController;
}

namespace Pellory {

struct RewardedVideoDisplaySetting;

class UIDurationQuestService {
public:
    /// Shows a video, and then has the pool's offer replaced. Does nothing once the pool has had all its videos, or
    /// while another refresh is under way.
    static void RefreshWithRewardedVideo(QuestType pool, const Ref<RewardedVideoDisplaySetting>& settings,
                                         const ViewController& presentingViewController);
};

} // namespace Pellory
