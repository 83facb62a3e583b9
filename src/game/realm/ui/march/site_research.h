#pragma once

namespace Pellory {

struct RequirementAttributeProcessed;

/// Leads the player to the research that would unlock a place on the map.
void OpenResearchForSite(const RequirementAttributeProcessed& research);

} // namespace Pellory
