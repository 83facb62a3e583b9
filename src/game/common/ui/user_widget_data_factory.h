#pragma once

#include "runtime/value.h"

namespace Pellory {

struct User;

/// Writes the widget data of cells that show other players.
class UserWidgetDataFactory {
public:
    /// Writes the player's name, avatar and crew.
    static void PopulateUserPreview(const DictionaryRef& data, const Ref<User>& user);
    /// Writes the data of a player who can be invited to the crew. The value of "invite_params" is for the button that
    /// sends the invitation.
    static void PopulateUserInvitePreview(const DictionaryRef& data, const Ref<User>& user);
};

} // namespace Pellory
