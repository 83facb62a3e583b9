#pragma once

#include "runtime/value.h"

namespace Pellory {

struct Site;
struct SiteConfig;

/// Builds the cells of a list that shows the sites in a building.
class SiteRows {
public:
    /// Returns the cell for a site. For a type of site that has no cell of its own, this is a placeholder.
    static DictionaryRef Create(const Ref<Site>& site, const SiteConfig& views);
};

} // namespace Pellory
