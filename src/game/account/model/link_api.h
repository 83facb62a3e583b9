#pragma once

#include "net/base_api.h"

namespace Pellory {

struct AppleIdAuthentication;
struct LinkDisplayInfoPacket;
struct LinkSelectionPacket;
struct NuvoIdAuthentication;

/// Maps the id of a game to the id of the player in that game who is to be linked with an external account.
using UserIdSelectionMap = Dictionary<int, int>;

class AppleLinkAPI : public BaseAPI {
public:
    static void GetSelections(const AppleIdAuthentication& authentication,
                              RemoteSuccessCallback<Ref<LinkSelectionPacket>> success, RemoteFailureCallback<> failure,
                              bool retry);
    static void LinkUsers(const AppleIdAuthentication& authentication, const UserIdSelectionMap& userIdSelectionMap,
                          RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
};

class NuvoIdLinkAPI : public BaseAPI {
public:
    /// Creates a Nuvo account, but doesn't link the player to it.
    static void CreateAccount(const std::string& username, const std::string& password, bool consentedToMarketing,
                              RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void GetSelections(const NuvoIdAuthentication& authentication,
                              RemoteSuccessCallback<Ref<LinkSelectionPacket>> success, RemoteFailureCallback<> failure,
                              bool retry);
    static void LinkUsers(const NuvoIdAuthentication& authentication, const UserIdSelectionMap& userIdSelectionMap,
                          RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
};

/// The calls about the external accounts to which the player is already linked.
class LinkAPI : public BaseAPI {
public:
    static void GetLinkDisplayInfo(RemoteSuccessCallback<Ref<LinkDisplayInfoPacket>> success,
                                   RemoteFailureCallback<> failure, bool retry);
    static void UpdateMarketingConsent(bool consented, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                       bool retry);
    static void DisconnectCurrentDevice(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure);
};

} // namespace Pellory
