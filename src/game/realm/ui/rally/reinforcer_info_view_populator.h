#pragma once

#include "game/heroes/records/user_hero.h"
#include "game/realm/records/march.h"
#include "runtime/value.h"

namespace Pellory {

/// Somebody who takes part in a rally or reinforces a city.
class ReinforcerInfoViewPopulator {
public:
    /// Without the hero as the server reported it, the march says what it can of them.
    static ValueList BuildArgs(const Ref<March>& march, const Ref<UserHeroShallow>& hero) { return {march, hero}; }

    // TODO(ReinforcerInfoViewPopulator): the view itself.
};

} // namespace Pellory
