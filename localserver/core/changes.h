#pragma once

#include "localserver/core/game.h"

// What a client is sent after a change.

namespace LocalServer {

/// Gives every changed record that has a "row_version" or a "version" the next one, and one that has
/// "last_modified" the time, however deep it lies. The client would take it for stale otherwise.
void Stamp(const Value& after, const Value& before, int64_t time);

/// The changed members among those that clients see.
ValueDictionary ChangedMembers(State& state, const SharedKind& kind, const ValueDictionary& after, const Value& before);

} // namespace LocalServer
