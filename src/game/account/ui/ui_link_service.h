#pragma once

#include "net/remote_callbacks.h"

namespace Nuvo {
class ILoginAuth;
}

namespace Pellory {

class LinkDisplaySetting;
struct LinkSelectionPacket;

/// The steps of linking that are the same for every kind of identity.
class UILinkService {
public:
    using LinkUsersCallback = Completion<void(int gameId, int userId)>;

    /// Offers to swap to the first other player that the server names, or else to link the present one.
    /// A null packet names nobody.
    static void AttemptLinkingUser(const Ref<LinkSelectionPacket>& selectionPacket,
                                   const LinkUsersCallback& linkUsersCallback, const std::string& serviceName,
                                   const LinkDisplaySetting& settings);

    /// Restarts the game, which then logs in that way.
    static void RestartWithLogin(const Ref<ILoginAuth>& login);
};

} // namespace Pellory
