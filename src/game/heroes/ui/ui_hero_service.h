#pragma once

#include "net/base_api.h"

namespace Pellory {

struct UserHero;
struct UserLandState;

/// Carries out the player's actions on heroes, for all views. If an action is not possible, a toast or a view explains
/// why, nothing is sent, and `failure` runs with a null value and an empty message. If the server refuses an action, an
/// alert shows the reason before `failure` runs.
class UIHeroService {
public:
    /// Feeds experience items to the hero. `items` maps item ids to amounts.
    static void LevelHero(const UserHero& hero, const Dictionary<int, int64_t>& items, Completion<> success = {},
                          RemoteFailureCallback<> failure = {});
    /// Starts the tier-up. Throws for a cost that is neither a resource nor an item.
    static void TierHero(const UserHero& hero, Completion<> success = {}, RemoteFailureCallback<> failure = {});
    static void RankHero(const UserHero& hero, Completion<> success = {}, RemoteFailureCallback<> failure = {});
    static void ChooseStartingHero(int heroType, Completion<> success = {}, RemoteFailureCallback<> failure = {});

    static void AssignHero(int heroType, const UserLandState& land, Completion<> success = {},
                           RemoteFailureCallback<> failure = {});
    /// `success` receives the hero's updated record.
    static void UnassignHero(int heroType, Completion<void(const Ref<UserHero>&)> success = {},
                             RemoteFailureCallback<> failure = {});

    // Checks before a march. If a check fails, it shows the reason in a toast and returns false.

    static bool ValidateIfHeroIsAvailable(const Ref<UserHero>& hero);
    static bool ValidateIfHeroIsSendableFromHome(int64_t heroType);
    static bool ValidateSendableHeroesAvailable();
};

} // namespace Pellory
