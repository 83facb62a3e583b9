#pragma once

#include "runtime/value.h"

namespace Engine {
class Routine;
}

namespace Nuvo {

class IClientInformationProvider;

/// Collects the information about the device that the client sends to the server. If a query fails, the error is logged
/// and the result is empty.
class ClientInformationUtility {
public:
    /// The "client_information" of a login.
    static ValueDictionary GetClientInformationMap(const IClientInformationProvider& provider);

    /// Waits for the app set id and the install referrer, at most `maxWaitTime` seconds. They are only requested if a
    /// scene contains an `AppSetIdController` and a `PlayInstallReferrerController`.
    static Routine InitializeAsync(float maxWaitTime);

    /// Returns the language and the region, such as "en-GB".
    static std::optional<std::string> GetLocale();

    /// This and the next function return nothing if the device reports a value that many devices share.
    static std::optional<std::string> GetDeviceUniqueIdentifier();
    static std::optional<std::string> GetAndroidId();

    static std::optional<std::string> GetAndroidAdvertisingId();
    static std::optional<std::string> GetInstallReferrer();
    static std::optional<std::string> GetAppSetId();
    static std::optional<bool> GetLimitAdTracking();
    static std::optional<std::string> GetBuild();
    static std::string GetDevice();
    /// Always empty, since operating systems no longer reveal MAC addresses.
    static ValueDictionary GetMacAddresses() { return {}; }
    /// Seconds since 1970 by the device's clock.
    static double GetTime();
};

} // namespace Nuvo
