#pragma once

#include "localserver/common/rewards.h"

namespace LocalServer {

/// A hero's experience before and after they have gained some.
struct ExperienceGain {
    int64_t before = 0;
    int64_t after = 0;
};

/// Reports to the player what a job has paid, even if the march has left the job early. If the pay is 0, the report
/// says that the march came too late.
void ReportJob(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity, const DictionaryRef& job,
               const Reward& pay, const ExperienceGain& experience);
/// Reports to the player what they gave to a fund, and what they received for it.
void ReportGift(const Player& owner, const DictionaryRef& activity, const DictionaryRef& fund, const Reward& gift,
                const std::vector<Reward>& thanks);

} // namespace LocalServer
