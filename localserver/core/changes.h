#pragma once

#include "localserver/core/game.h"

// These functions find the changes in a document that clients must receive, and give the changed rows a higher version.

namespace LocalServer {

/// Increments the "row_version" or "version" of the changed records, also in nested dictionaries, and updates their
/// "last_modified". Clients ignore a record if its version isn't newer than theirs.
void UpdateVersionsAndDates(const Value& after, const Value& before, int64_t time);

/// Returns the changed members of a document, in the form in which clients receive them.
DictionaryRef ChangedMembers(State& state, const PublishingRules& rules, const DictionaryRef& after,
                             const Value& before);

} // namespace LocalServer
