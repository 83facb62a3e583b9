#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

/// Decides the fight, and writes its report under the activity's id. Clients keep the first copy of that, so it is
/// whole from the start.
void BeginFight(const Player& owner, const ValueDictionary& march, const ValueDictionary& activity,
                const ValueDictionary& site);
/// The site may have gone meanwhile.
void EndFight(const Player& owner, const ValueDictionary& march, const ValueDictionary& activity,
              const std::optional<ValueDictionary>& site);

} // namespace LocalServer
