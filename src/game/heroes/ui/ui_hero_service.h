#pragma once

#include "net/base_api.h"

namespace Pellory {

struct UserHero;
struct UserLandState;

/// Carries out several of the player's actions on heroes. If an action isn't possible, or if the server refuses it, the
/// player is told why, and `failure` runs.
class UIHeroService {
public:
    /// Feeds experience items to the hero. `items` maps item ids to amounts.
    static void LevelHero(const UserHero& hero, const Dictionary<int, int64_t>& items, Completion<> success = {},
                          RemoteFailureCallback<> failure = {});
    /// Starts the upgrade to the next tier. Throws if `HeroTier::tierCosts` contains anything but items.
    static void TierHero(const UserHero& hero, Completion<> success = {}, RemoteFailureCallback<> failure = {});
    static void RankHero(const UserHero& hero, Completion<> success = {}, RemoteFailureCallback<> failure = {});
    static void ChooseStartingHero(int heroType, Completion<> success = {}, RemoteFailureCallback<> failure = {});

    static void AssignHero(int heroType, const UserLandState& land, Completion<> success = {},
                           RemoteFailureCallback<> failure = {});
    /// Makes the hero move out of their room. `success` receives the hero's updated record.
    static void UnassignHero(int heroType, Completion<void(const Ref<UserHero>&)> success = {},
                             RemoteFailureCallback<> failure = {});

    // The next three functions are checks before a march. If a check fails, it shows the reason in a toast and returns
    // false.

    static bool ValidateIfHeroIsAvailable(const Ref<UserHero>& hero);
    static bool ValidateIfHeroIsSendableFromHome(int64_t heroType);
    static bool ValidateSendableHeroesAvailable();
};

} // namespace Pellory
