#pragma once

#include "runtime/enum_names.h"
#include "runtime/equality.h"

namespace Pellory {

/// The part of the game that a realm object or its definition belongs to.
NAMED_ENUM(Scope, GENERAL, RAID, RULE_THE_REALM, COMPETITION, STORY_QUEST, STORY_QUEST_STAGE);

struct ScopeInfo {
    Scope scope = Scope::GENERAL;
    std::optional<int64_t> scopeId;

    bool operator==(const ScopeInfo&) const = default;
    int32_t GetHashCode() const { return CombineHashes(scope, scopeId); }
};

} // namespace Pellory
