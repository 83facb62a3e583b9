/*
 * Sends the requests that link a player to an Apple or Nuvo account, show the existing links and
 * disconnect the device. Linking takes two steps: `GetSelections` asks which players can be
 * linked, and `LinkUsers` sends the credentials again, together with the chosen player for each
 * game. Both steps take their parameters from `AsRemoteCallParams`, so a new kind of account
 * mainly needs its own `ILinkServiceAuthentication`.
 */
#include "game/account/model/link_api.h"

#include "app/push/push_notification_controller.h"
#include "game/account/model/link_authentication.h"
#include "game/account/model/link_packets.h"

namespace Pellory {
namespace {

DictionaryRef LinkParameters(const ILinkServiceAuthentication& authentication, const UserIdSelectionMap& selection) {
    // Both kinds of authentication build a new dictionary on each call, so adding a key here
    // doesn't change the credentials themselves.
    const DictionaryRef data = authentication.AsRemoteCallParams();
    // The selection travels as one string of JSON, not as a nested dictionary.
    data.Add("user_id_selection_map", Json::Write(ToValue(selection)));
    return data;
}

} // namespace

void AppleLinkAPI::GetSelections(const AppleIdAuthentication& authentication,
                                 RemoteSuccessCallback<Ref<LinkSelectionPacket>> success,
                                 RemoteFailureCallback<> failure, bool retry) {
    Call("game/link/apple_get_selections/", authentication.AsRemoteCallParams(), success, failure, OverSocket(retry));
}

void AppleLinkAPI::LinkUsers(const AppleIdAuthentication& authentication, const UserIdSelectionMap& userIdSelectionMap,
                             RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    // Unlike `GetSelections`, this passes only the retry setting and doesn't use `OverSocket`.
    // `NuvoIdLinkAPI::LinkUsers` does the same, so keep the two alike.
    Call("game/link/apple_link_users/", LinkParameters(authentication, userIdSelectionMap), success, failure,
         {.retry = retry});
}

void NuvoIdLinkAPI::CreateAccount(const std::string& username, const std::string& password, bool consentedToMarketing,
                                  RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    // The parameters contain the password in plain text, so they must not be logged.
    Call("game/link/nuvo_create_account/",
         {{"username", username}, {"password", password}, {"consented_to_marketing", consentedToMarketing}}, success,
         failure, OverSocket(retry));
}

void NuvoIdLinkAPI::GetSelections(const NuvoIdAuthentication& authentication,
                                  RemoteSuccessCallback<Ref<LinkSelectionPacket>> success,
                                  RemoteFailureCallback<> failure, bool retry) {
    Call("game/link/nuvo_get_selections/", authentication.AsRemoteCallParams(), success, failure, OverSocket(retry));
}

void NuvoIdLinkAPI::LinkUsers(const NuvoIdAuthentication& authentication, const UserIdSelectionMap& userIdSelectionMap,
                              RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/link/nuvo_link_users/", LinkParameters(authentication, userIdSelectionMap), success, failure,
         {.retry = retry});
}

void LinkAPI::GetLinkDisplayInfo(RemoteSuccessCallback<Ref<LinkDisplayInfoPacket>> success,
                                 RemoteFailureCallback<> failure, bool retry) {
    Call("game/link/get_link_display_info/", {}, success, failure, OverSocket(retry));
}

void LinkAPI::UpdateMarketingConsent(bool consented, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                     bool retry) {
    Call("game/link/update_marketing_consent/", {{"consented", consented}}, success, failure, OverSocket(retry));
}

void LinkAPI::DisconnectCurrentDevice(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) {
    const PushNotificationController* push = PushNotificationController::TryInstance();
    // Without a push controller the token is empty, but the request is still sent, so the device
    // can be disconnected even if it never registered for push messages. The caller has no say in
    // retrying, which is always on.
    Call("game/link/disconnect_current_device/", {{"push_token", push ? push->Token() : std::nullopt}}, success,
         failure, OverSocket(/*retry=*/true));
}

} // namespace Pellory
