#pragma once

#include "localserver/common/rewards.h"

namespace LocalServer {

/// A hero's experience before and after an errand.
struct Lesson {
    int64_t before = 0;
    int64_t after = 0;
};

/// Reports to the player what a job has paid. A job that was left early is reported like any other. A march that came
/// too late gets a report without pay.
void ReportGathering(const Player& owner, const ValueDictionary& march, const ValueDictionary& work,
                     const ValueDictionary& job, const Reward& pay, const Lesson& lesson);
/// Reports to the player what they gave to a fund, and what they received for it.
void ReportDumping(const Player& owner, const ValueDictionary& visit, const ValueDictionary& fund, const Reward& gift,
                   const std::vector<Reward>& thanks);

} // namespace LocalServer
