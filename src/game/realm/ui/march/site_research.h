#pragma once

namespace Pellory {

struct RequirementAttributeProcessed;

/// Finds the research that unlocks sites of this level, and tells the player about it. `research` must raise the same
/// attribute. If no research unlocks this level, the message names `research` itself.
void OpenResearchForSite(const RequirementAttributeProcessed& research, int siteLevel);

} // namespace Pellory
