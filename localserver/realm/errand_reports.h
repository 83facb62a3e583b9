#pragma once

#include "localserver/common/rewards.h"

namespace LocalServer {

/// A hero's experience before and after an errand.
struct Lesson {
    int64_t before = 0;
    int64_t after = 0;
};

/// Tells the player what a job has paid. One that was left early still counts. It pays nothing to whoever
/// came too late.
void ReportGathering(const Player& owner, const ValueDictionary& march, const ValueDictionary& work,
                     const ValueDictionary& job, const Reward& pay, const Lesson& lesson);
/// Tells the player what has reached a fund, and how that was thanked for.
void ReportDumping(const Player& owner, const ValueDictionary& visit, const ValueDictionary& fund, const Reward& gift,
                   const std::vector<Reward>& thanks);

} // namespace LocalServer
