#pragma once

namespace Pellory {

struct RequirementAttributeProcessed;

/// Finds the research that unlocks sites of this level, and tells the player about it. `relatedResearch` must raise the
/// same attribute. If no research unlocks this level, the message names `relatedResearch` itself.
void OpenResearchForSite(const RequirementAttributeProcessed& relatedResearch, int siteLevel);

} // namespace Pellory
