/*
 * Adapts a running research to the common timer classes. The id and the research go to the base
 * class, and the overrides answer from the research that the base class holds as `model`.
 */
#pragma once

#include "game/common/timers/helpable_timer_tracker.h"
#include "game/research/records/user_requirement.h"

namespace Pellory {

/// Counts down one running research. The tracker's id is that of the requirement.
class ResearchTimerTracker : public HelpableTimerTracker<Research> {
public:
    ResearchTimerTracker(int64_t id, Ref<Research> research)
        : HelpableTimerTracker(id, TimerType::RESEARCH, research) {}

    bool CanUseSpeedupTokens() const override { return true; }

    // The scope is the research's id, the same value as the result id. Without a model, the scope,
    // the result id and the result value are all empty.
    std::optional<int> GetScopeId() const override { return GetFireResultId(); }
    std::optional<int> GetFireResultId() const override {
        return model ? std::optional(model->researchId) : std::nullopt;
    }
    std::optional<int> GetFireResultValue() const override {
        return model ? std::optional(model->level) : std::nullopt;
    }
};

} // namespace Pellory
