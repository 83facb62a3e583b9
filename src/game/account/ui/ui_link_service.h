#pragma once

#include "net/remote_callbacks.h"

namespace Nuvo {
class ILoginAuth;
}

namespace Pellory {

class LinkDisplaySetting;
struct LinkSelectionPacket;

/// The steps of linking that are the same for all kinds of external accounts.
class UILinkService {
public:
    using LinkUsersCallback = Completion<void(int gameId, int userId)>;

    /// Chooses a player from `selectionPacket`, and asks whether to link the external account to this player. After a
    /// yes, calls `linkUsersCallback` with the chosen player. The current player is only chosen if there is no other
    /// one. If the packet contains no players, only shows an error message.
    static void AttemptLinkingUser(const Ref<LinkSelectionPacket>& selectionPacket,
                                   const LinkUsersCallback& linkUsersCallback, const std::string& serviceName,
                                   const LinkDisplaySetting& settings);

    /// Restarts the game, which then logs in with `login`.
    static void RestartWithLogin(const Ref<ILoginAuth>& login);
};

} // namespace Pellory
