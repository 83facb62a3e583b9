#pragma once

#include "runtime/value.h"

namespace Engine {
class Routine;
}

namespace Nuvo {

class IClientInformationProvider;

/// Collects the information about the device that the client sends to the server. If the device doesn't support a
/// query, most functions log an error and return null.
class ClientInformationUtility {
public:
    /// Returns the member "client_information" of a login call.
    static DictionaryRef GetClientInformationMap(const IClientInformationProvider& provider);

    /// Waits until the app set id and the install referrer are available, but at most `maxWaitTime` seconds. The
    /// components `AppSetIdController` and `PlayInstallReferrerController` request them, so a scene must contain both.
    static Routine InitializeAsync(float maxWaitTime);

    /// Returns the device's language and region, such as "en-GB".
    static std::optional<std::string> GetLocale();

    /// This and the next function return null if the device reports a value that many devices share.
    static std::optional<std::string> GetDeviceUniqueIdentifier();
    static std::optional<std::string> GetAndroidId();

    static std::optional<std::string> GetAndroidAdvertisingId();
    static std::optional<std::string> GetInstallReferrer();
    static std::optional<std::string> GetAppSetId();
    static std::optional<bool> GetLimitAdTracking();
    static std::optional<std::string> GetBuild();
    static std::string GetDevice();
    /// Always empty, since operating systems no longer reveal MAC addresses.
    static DictionaryRef GetMacAddresses() { return {}; }
    /// The device's time, in seconds since 1970.
    static double GetTime();
};

} // namespace Nuvo
