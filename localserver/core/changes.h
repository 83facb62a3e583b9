#pragma once

#include "localserver/core/game.h"

// Prepares changed documents for the clients that see them.

namespace LocalServer {

/// Increments the "row_version" or "version" of every changed record, at any depth, and updates its "last_modified".
/// Clients ignore a record whose version is not newer than theirs.
void Stamp(const Value& after, const Value& before, int64_t time);

/// The changed members of a document, in the form that clients get.
ValueDictionary ChangedMembers(State& state, const SharedKind& kind, const ValueDictionary& after, const Value& before);

} // namespace LocalServer
