#pragma once

#include "net/base_api.h"

namespace Pellory {

struct UserHero;
struct UserLandState;

/// What screens do to a hero. A refusal is shown in an alert before `failure` hears of it.
class UIHeroService {
public:
    static void AssignHero(int heroType, const UserLandState& land, Completion<> success = {},
                           RemoteFailureCallback<> failure = {});
    /// `success` gets the hero as the answer left it.
    static void UnassignHero(int heroType, Completion<void(const Ref<UserHero>&)> success = {},
                             RemoteFailureCallback<> failure = {});

    // TODO(UIHeroService): raising a level, a tier or a rank, healing, and choosing the starting hero.
};

} // namespace Pellory
