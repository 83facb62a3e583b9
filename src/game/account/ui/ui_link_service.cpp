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

struct Offer {
    int gameId;
    Ref<GameUser> user;
};

std::optional<Offer> ChooseOffer(const LinkSelectionPacket& packet, int currentUserId) {
    std::optional<Offer> current;
    for (const auto& [gameId, users] : packet.linkSelections) {
        for (const Ref<GameUser>& user : users) {
            if (user->userId != currentUserId)
                return Offer{gameId, user};
            current = Offer{gameId, user};
        }
    }
    return current;
}

} // namespace

void UILinkService::AttemptLinkingUser(const Ref<LinkSelectionPacket>& selectionPacket,
                                       const LinkUsersCallback& linkUsersCallback, const std::string& serviceName,
                                       const LinkDisplaySetting& settings) {
    const Ref<User> player = UserStore::Instance().GetGameUser();
    const std::optional<Offer> offer = selectionPacket ? ChooseOffer(*selectionPacket, player->userId) : std::nullopt;
    if (!offer)
        return ShowErrorMessageToPlayer(settings.NoUsersToLinkErrorMessage(serviceName));

    const auto confirm = [&](const std::string& title, const std::string& message) {
        ConfirmationPopupController::Instance().Show(
            title, message, [linkUsersCallback, offer] { linkUsersCallback(offer->gameId, offer->user->userId); },
            LocalizedString("OK"), LocalizedString("Cancel"));
    };
    const std::string& currentName = player->username;
    const std::string& linkedName = offer->user->username;
    if (offer->user->userId == player->userId)
        confirm(settings.LinkConfirmTitle(serviceName, currentName),
                settings.LinkConfirmMessage(serviceName, currentName));
    else
        confirm(settings.SwapConfirmTitle(serviceName, linkedName, currentName),
                settings.SwapConfirmMessage(serviceName, linkedName, currentName));
}

void UILinkService::RestartWithLogin(const Ref<ILoginAuth>& login) {
    BaseAuthStore::overrideLogin = login;
    PelloryApplication::Restart();
}

} // namespace Pellory
