#pragma once

namespace Pellory {

struct RequirementAttributeProcessed;

/// Leads the player to the research that would unlock places of that level on the map.
void OpenResearchForSite(const RequirementAttributeProcessed& research, int siteLevel);

} // namespace Pellory
