#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "game/research/records/requirement.h"

namespace Pellory {

/// Shows 1 while a requirement of the type can be started, or while a research is ready to complete.
class ActionableRequirementBadgeDataSource : public AbstractBadgeDataSource {
public:
    static void Describe(Fields<ActionableRequirementBadgeDataSource>& fields);

    RequirementType requirementType = RequirementType::NONE;

protected:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;
};

/// Counts the free research slots, and the running researches that the player can complete or get help for.
class ResearchTimerMenuButtonBadgeDataSource : public AbstractBadgeDataSource {
protected:
    void Observe() override;
    void UpdateBadgeCount() override;
};

} // namespace Pellory
