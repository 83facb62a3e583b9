#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <string_view>

namespace Nuvo {

/// The kind of credentials that a login presents.
class GrantType {
public:
    static const GrantType TEMPORARY, FACEBOOK, PASSWORD, REFRESH_TOKEN, VERIFICATION, GOOGLE, PANELAPI, GAME_CENTER,
        APPLE_ID, GOOGLE_PLAY_GAME_SERVICE;

    /// The value of the parameter "grant_type".
    std::string ToString() const { return std::string(myName); }

private:
    constexpr explicit GrantType(std::string_view name) : myName(name) {}

    std::string_view myName;
};

inline constexpr GrantType GrantType::TEMPORARY{"urn:orvane:temporary:v1"};
inline constexpr GrantType GrantType::FACEBOOK{"urn:orvane:facebook:v1"};
inline constexpr GrantType GrantType::PASSWORD{"password"};
inline constexpr GrantType GrantType::REFRESH_TOKEN{"refresh_token"};
inline constexpr GrantType GrantType::VERIFICATION{"verification"};
inline constexpr GrantType GrantType::GOOGLE{"urn:orvane:google:v1"};
inline constexpr GrantType GrantType::PANELAPI{"urn:orvane:panelapi:v1"};
inline constexpr GrantType GrantType::GAME_CENTER{"urn:orvane:gamecenter:v1"};
inline constexpr GrantType GrantType::APPLE_ID{"urn:orvane:appleid:v1"};
inline constexpr GrantType GrantType::GOOGLE_PLAY_GAME_SERVICE{"urn:orvane:googleplaygameservice:v1"};

} // namespace Nuvo
