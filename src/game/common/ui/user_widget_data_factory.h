#pragma once

#include "runtime/value.h"

namespace Pellory {

struct User;

/// What the cell of another player shows.
class UserWidgetDataFactory {
public:
    /// The player's name, avatar and crew.
    static void PopulateUserPreview(const ValueDictionary& data, const Ref<User>& user);
    /// The same of one who can be invited; its "invite_params" hold the player.
    static void PopulateUserInvitePreview(const ValueDictionary& data, const Ref<User>& user);
};

} // namespace Pellory
