#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

/// Decides the fight, and writes its report under the activity's id.
void BeginFight(const Player& owner, const ValueDictionary& march, const ValueDictionary& activity,
                const ValueDictionary& site);
/// The site may have gone meanwhile.
void EndFight(State& state, const ValueDictionary& activity, const std::optional<ValueDictionary>& site);

} // namespace LocalServer
