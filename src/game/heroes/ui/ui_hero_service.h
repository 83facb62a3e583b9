#pragma once

#include "net/base_api.h"

namespace Pellory {

struct UserHero;
struct UserLandState;

/// What screens do to a hero. When the player cannot do it, a toast or the missing cost says so, nothing is sent, and
/// `failure` gets neither an answer nor a message. A refusal by the server is shown in an alert before `failure` hears
/// of it.
class UIHeroService {
public:
    /// Feeds experience items, given as amounts by item id.
    static void LevelHero(const UserHero& hero, const Dictionary<int, int64_t>& items, Completion<> success = {},
                          RemoteFailureCallback<> failure = {});
    /// Starts the tier-up. Throws for a cost that is neither a resource nor an item.
    static void TierHero(const UserHero& hero, Completion<> success = {}, RemoteFailureCallback<> failure = {});
    static void RankHero(const UserHero& hero, Completion<> success = {}, RemoteFailureCallback<> failure = {});
    static void ChooseStartingHero(int heroType, Completion<> success = {}, RemoteFailureCallback<> failure = {});

    static void AssignHero(int heroType, const UserLandState& land, Completion<> success = {},
                           RemoteFailureCallback<> failure = {});
    /// `success` gets the hero as the answer left it.
    static void UnassignHero(int heroType, Completion<void(const Ref<UserHero>&)> success = {},
                             RemoteFailureCallback<> failure = {});

    // Before a march: each is true, or a toast says what is in the way.

    static bool ValidateIfHeroIsAvailable(const Ref<UserHero>& hero);
    static bool ValidateIfHeroIsSendableFromHome(int64_t heroType);
    static bool ValidateSendableHeroesAvailable();
};

} // namespace Pellory
