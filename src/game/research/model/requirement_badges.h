#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "game/research/records/requirement.h"

namespace Pellory {

/// Shows a badge while the player can start and pay for something of the type `requirementType`, such as a research.
/// For researches, also shows the badge while one is ready to complete.
class ActionableRequirementBadgeDataSource : public AbstractBadgeDataSource {
public:
    static void Describe(Fields<ActionableRequirementBadgeDataSource>& fields);

    RequirementType requirementType = RequirementType::NONE;

protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the free research slots, and the running researches that the player can complete or get help for. Free slots
/// don't count once all researches are completed.
class ResearchTimerMenuButtonBadgeDataSource : public AbstractBadgeDataSource {
protected:
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
