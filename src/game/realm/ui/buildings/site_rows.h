#pragma once

#include "runtime/value.h"

namespace Pellory {

struct Site;
struct SiteConfig;

/// What is on the floors of a building, for a list of them.
class SiteRows {
public:
    /// Of a kind without a row of its own, a placeholder.
    static ValueDictionary Create(const Ref<Site>& site, const SiteConfig& views);
};

} // namespace Pellory
