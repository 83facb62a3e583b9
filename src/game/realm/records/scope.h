#pragma once

#include "runtime/enum_names.h"
#include "runtime/equality.h"

namespace Pellory {

/// The part of the game for which a site, a march or an activity exists, such as a story quest.
NAMED_ENUM(Scope, GENERAL, RAID, RULE_THE_REALM, COMPETITION, STORY_QUEST, STORY_QUEST_STAGE);

struct ScopeInfo {
    Scope scope = Scope::GENERAL;
    std::optional<int64_t> scopeId;

    bool operator==(const ScopeInfo&) const = default;
    int32_t GetHashCode() const { return CombineHashes(scope, scopeId); }
};

} // namespace Pellory
