/*
 * Turns an Apple credential into the parameters of the link requests, adding the app's bundle id
 * as the client id.
 */
#include "game/account/model/link_authentication.h"

#include "app/base_application.h"
#include "platform/device/apple_sign_in.h"
#include "runtime/unicode.h"

namespace Pellory {

AppleIdAuthentication::AppleIdAuthentication(const AppleIdCredential& credential)
    : appleIdToken(SanitizeUtf8(credential.identityToken)), clientId(BaseApplication::Instance().BundleId()) {
    // Apple supplies the name only when a user first authorizes the app, so later logins usually
    // send both names empty.
    if (credential.fullName) {
        firstName = credential.fullName->givenName;
        lastName = credential.fullName->familyName;
    }
}

DictionaryRef AppleIdAuthentication::AsRemoteCallParams() const {
    return {
        {"apple_id_token", appleIdToken}, {"first_name", firstName}, {"last_name", lastName}, {"client_id", clientId}};
}

} // namespace Pellory
