/*
 * Finds the player to whom an external account can be linked, and asks the current player to
 * agree. `ChooseCandidate` picks from the packet, and its result decides between an error message,
 * a question about swapping players and a question about plain linking. Nothing is linked here:
 * that is up to the callback, which runs only after a yes. `RestartWithLogin` is a separate step
 * for callers that need a different login.
 */
#include "game/account/ui/ui_link_service.h"

#include "app/auth/login_auth.h"
#include "app/stores/base_auth_store.h"
#include "game/account/model/link_packets.h"
#include "game/account/ui/link_display_setting.h"
#include "game/boot/pellory_application.h"
#include "game/common/player_facing_errors.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/core/stores/user_store.h"

namespace Pellory {
namespace {

struct LinkCandidate {
    int gameId;
    Ref<GameUser> user;
};

/// Returns the other player to whom the external account already belongs. If there is none, returns the current player,
/// or null if the packet doesn't contain them.
std::optional<LinkCandidate> ChooseCandidate(const LinkSelectionPacket& packet, int currentUserId) {
    // Only a fallback, since the search goes on after finding the current player. With current
    // user 7 and the selections {1: [7], 2: [9]}, 7 is noted first, and then 9 is returned with
    // game 2. Among several other players, the first one reached wins.
    std::optional<LinkCandidate> currentPlayer;
    for (const auto& [gameId, users] : packet.linkSelections) {
        for (const Ref<GameUser>& user : users) {
            if (user->userId != currentUserId)
                return LinkCandidate{gameId, user};
            currentPlayer = LinkCandidate{gameId, user};
        }
    }
    return currentPlayer;
}

} // namespace

void UILinkService::AttemptLinkingUser(const Ref<LinkSelectionPacket>& selectionPacket,
                                       const LinkUsersCallback& linkUsersCallback, const std::string& serviceName,
                                       const LinkDisplaySetting& settings) {
    const Ref<User> player = UserStore::Instance().GetGameUser();
    // A null packet is treated like one without players, and ends in the same error message.
    const std::optional<LinkCandidate> candidate =
        selectionPacket ? ChooseCandidate(*selectionPacket, player->userId) : std::nullopt;
    if (!candidate)
        return ShowErrorMessageToPlayer(settings.NoUsersToLinkErrorMessage(serviceName));

    // This lambda may capture by reference because it only runs within this call. The inner one
    // holds copies, since the player can answer after the method has returned.
    const auto askToLink = [&](const std::string& title, const std::string& message) {
        ConfirmationPopupController::Instance().Show(
            title, message,
            [linkUsersCallback, candidate] { linkUsersCallback(candidate->gameId, candidate->user->userId); },
            LocalizedString("OK"), LocalizedString("Cancel"));
    };
    const std::string& currentName = player->username;
    const std::string& linkedName = candidate->user->username;
    // If the account already belongs to another player, a yes means that the game continues with that player's home.
    const bool belongsToOtherPlayer = candidate->user->userId != player->userId;
    if (belongsToOtherPlayer)
        askToLink(settings.SwapConfirmTitle(serviceName, linkedName, currentName),
                  settings.SwapConfirmMessage(serviceName, linkedName, currentName));
    else
        askToLink(settings.LinkConfirmTitle(serviceName, currentName),
                  settings.LinkConfirmMessage(serviceName, currentName));
}

void UILinkService::RestartWithLogin(const Ref<ILoginAuth>& login) {
    // Has to be set before the restart, so that the login is in place when the game starts again.
    BaseAuthStore::overrideLogin = login;
    PelloryApplication::Restart();
}

} // namespace Pellory
