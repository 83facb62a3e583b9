#pragma once

#include "net/base_api.h"

namespace Pellory {

/// The text that a player shows on their profile.
struct StatusMessage : Object {
    int userId = 0;
    int gameId = 0;
    std::string message;
    std::optional<int64_t> lastDateChanged;

    static void Describe(Fields<StatusMessage>& fields);
};

/// The server calls about status messages. No store keeps these messages, so each screen requests the one that it
/// shows.
class StatusAPI : public BaseAPI {
public:
    static void SetStatusMessage(const std::string& message, RemoteSuccessCallback<Ref<StatusMessage>> success,
                                 RemoteFailureCallback<> failure, bool retry);
    static void GetStatusMessage(int otherUserId, RemoteSuccessCallback<Ref<StatusMessage>> success,
                                 RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
