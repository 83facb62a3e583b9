#include "app/auth/login_auth.h"

namespace Nuvo {

void TemporaryLogin::AddCredentials(AuthParameters& auth) const {
    auth.grantType = GrantType::TEMPORARY;
}

void RefreshTokenLogin::AddCredentials(AuthParameters& auth) const {
    auth.grantType = GrantType::REFRESH_TOKEN;
    auth.parameters.Set("refresh_token", refreshToken);
}

void PasswordLogin::AddCredentials(AuthParameters& auth) const {
    auth.grantType = GrantType::PASSWORD;
    auth.parameters.Set("username", username);
    auth.parameters.Set("password", password);
}

void AppleLogin::AddCredentials(AuthParameters& auth) const {
    auth.grantType = GrantType::APPLE_ID;
    auth.clientInformation.Set("apple_id_token", appleIdToken);
    auth.clientInformation.Set("client_id", clientId);
}

} // namespace Nuvo
