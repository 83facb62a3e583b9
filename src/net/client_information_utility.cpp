/*
 * Gathers what the server learns about the device and the application into one dictionary.
 * `GetClientInformationMap` fills it from the provider, the screen and the getters further down,
 * several of which return null for a value that is missing or shared by many devices. Those that
 * use `QueryDevice` also turn an exception into a log entry and null. The dictionary holds what is
 * known at the time of the call, so `InitializeAsync` has to finish first if the app set id and
 * the install referrer should be in it.
 */
#include "net/client_information_utility.h"

#include "engine/frame/frame_time.h"
#include "engine/frame/routine.h"
#include "engine/render/screen.h"
#include "foundation/logging/logging.h"
#include "net/client_information_provider.h"
#include "platform/device/device.h"
#include "platform/runtime_platform.h"
#include "runtime/console.h"
#include "runtime/text.h"

namespace Nuvo {
namespace {

/// `InitializeAsync` waits until the device has stored the app set id and the install referrer. This is the time
/// between two checks, in milliseconds.
constexpr int APP_SET_ID_INIT_WAIT_TIME = 50;

// These names must match the ones under which the values are stored. Otherwise the getters don't
// find them, and `InitializeAsync` waits until its deadline.
constexpr std::string_view INSTALL_REFERRER_PREF_NAME = "install_referrer";
constexpr std::string_view INSTALL_REFERRER_PREF_KEY = "referrer";
constexpr std::string_view APP_SET_ID_PREF_NAME = "app_set_id";
constexpr std::string_view APP_SET_ID_PREF_KEY = "app_set_id";

// Identifiers that many devices share, because they have none of their own. Some devices report them as MD5 hashes.
constexpr std::string_view UNSEEDED_ANDROID_ID = "9774d56d682e549c";
constexpr std::string_view EMPTY_STRING_HASH = "d41d8cd98f00b204e9800998ecf8427e";
constexpr std::string_view ZERO_HASH = "cfcd208495d565ef66e7dff9f98764da";
constexpr std::string_view ZERO_GUID_HASH = "9f89c84a559f573636a47ff8daed0d33";
constexpr std::string_view UNSEEDED_ANDROID_ID_HASH = "cf95dc53f383f9a836fd749f3ef439cd";

/// Returns what `query`, a function of `Device`, returns. If it throws an exception, logs this and returns null.
template <class T = std::string, class Query, class... Args>
std::optional<T> QueryDevice(std::string_view failureMessage, Query query, Args... arguments) {
    // `Device::Current()` is called inside the `try` too, so its exceptions also give null. `T`
    // can't be deduced from `query`, so a query for anything but a string must name it, as
    // `GetLimitAdTracking` does.
    try {
        return (Device::Current().*query)(arguments...);
    } catch (const std::exception& error) {
        Logging::LogException(error, failureMessage);
        return std::nullopt;
    }
}

void SetIfKnown(const DictionaryRef& information, std::string_view key, const Value& value) {
    // A value whose text is empty adds no key, so the server can't confuse it with a real value.
    if (!value.ToString().empty())
        information.Set(key, value);
}

std::string_view OsName(RuntimePlatform platform) {
    switch (platform) {
    case RuntimePlatform::Android: return "Android";
    case RuntimePlatform::IOS: return "iOS";
    default: return "Unknown";
    }
}

void AddAndroidIdentifiers(const DictionaryRef& information) {
    using Utility = ClientInformationUtility;
    const DictionaryRef identifiers{{"android_id", Utility::GetAndroidId()},
                                    {"android_advertising", Utility::GetAndroidAdvertisingId()},
                                    {"referrer", Utility::GetInstallReferrer()},
                                    {"app_set_id", Utility::GetAppSetId()}};
    std::vector<std::string> loggedTexts;
    for (const auto& [key, identifier] : identifiers) {
        // Must run before the log text is chosen, because `Contains` then tells whether an Android
        // id was found. Only an id that was found is logged as withheld.
        SetIfKnown(information, key, identifier);
        // The Android id isn't logged: it is all that a temporary login needs, so it must be kept secret like a
        // password.
        loggedTexts.push_back(key == "android_id" && information.Contains(key) ? "<withheld>" : identifier.ToString());
    }
    Console::Log("Android Information: " + Join(loggedTexts, " "));
}

} // namespace

DictionaryRef ClientInformationUtility::GetClientInformationMap(const IClientInformationProvider& provider) {
    const Device& device = Device::Current();
    const RuntimePlatform platform = CurrentPlatform();
    // `const` protects only the reference, so the entries below and those from
    // `AddAndroidIdentifiers` still go into this same dictionary.
    const DictionaryRef information{{"bundle_id", provider.BundleId()},
                                    {"vantle_uuid", GetDeviceUniqueIdentifier()},
                                    {"os_name", OsName(platform)}};
    // On iOS, neither branch runs. On a desktop system, for example, "os_name" is "Unknown" and
    // "udid" is set.
    if (platform == RuntimePlatform::Android)
        AddAndroidIdentifiers(information);
    else if (platform != RuntimePlatform::IOS)
        // Unlike "vantle_uuid", this isn't null if many devices share the identifier.
        information["udid"] = device.UniqueIdentifier();

    information["ether_map"] = GetMacAddresses();
    information["os_version"] = device.OperatingSystem();
    // On Android, the server gets both the name from the system's build and the engine's name for the device.
    const std::string nameFromBuild = GetDevice();
    // If the build's name can't be read, `GetDevice` falls back to the engine's name, and both
    // entries are then the same.
    information["device_model"] = nameFromBuild;
    information["hardware_version"] = device.Model();
    SetIfKnown(information, "limit_ad_tracking", GetLimitAdTracking());
    information["screen_width"] = Screen::Width();
    information["screen_height"] = Screen::Height();
    SetIfKnown(information, "locale", GetLocale());
    // `SetIfKnown` wouldn't work here, because the text with its prefix is never empty. A build
    // "ABC" becomes "Build/ABC", and without a build the key is left out.
    if (const std::string build = GetBuild().value_or(""); !build.empty())
        information["os_build"] = "Build/" + build;
    return information;
}

Routine ClientInformationUtility::InitializeAsync(float maxWaitTime) {
    // Dividing by 1000.0 gives 0.05 seconds. An integer division would give 0.
    constexpr double secondsBetweenChecks = APP_SET_ID_INIT_WAIT_TIME / 1000.0;
    const double deadline = Time::RealtimeSinceStartup() + maxWaitTime;
    // `AppSetIdController` and `PlayInstallReferrerController` request both values. This only waits for them.
    while (!GetAppSetId() || !GetInstallReferrer()) {
        // Tested only after a check has failed, so the values are checked once even if
        // `maxWaitTime` is 0. With 0.12, the checks come at about 0, 0.05, 0.10 and 0.15 seconds,
        // and the last one gives up.
        if (Time::RealtimeSinceStartup() >= deadline) {
            Logging::LogError("Waiting for App Set Id has exceeded maximum allotted time of {0} seconds.", maxWaitTime);
            // Ends normally, so the caller isn't told about the timeout. A missing value stays
            // null in its getter.
            co_return;
        }
        co_await RealSeconds(secondsBetweenChecks);
    }
}

std::optional<std::string> ClientInformationUtility::GetLocale() {
    // Turns "en_US" into "en-US", for example. Null stays null.
    const std::optional<std::string> locale = QueryDevice("Could not retrieve locale", &Device::Locale);
    return locale ? ReplaceAll(*locale, "_", "-") : locale;
}

std::optional<std::string> ClientInformationUtility::GetDeviceUniqueIdentifier() {
    std::string identifier = Device::Current().UniqueIdentifier();
    for (const std::string_view sharedByManyDevices :
         {EMPTY_STRING_HASH, ZERO_HASH, ZERO_GUID_HASH, UNSEEDED_ANDROID_ID_HASH}) {
        if (identifier == sharedByManyDevices)
            return std::nullopt;
    }
    return identifier;
}

std::optional<std::string> ClientInformationUtility::GetAndroidId() {
    const std::optional<std::string> id = QueryDevice("Error getting Android ID", &Device::AndroidId);
    // A null id is unequal to the constant, so it is returned as null.
    return id == UNSEEDED_ANDROID_ID ? std::nullopt : id;
}

std::optional<std::string> ClientInformationUtility::GetAndroidAdvertisingId() {
    return QueryDevice("Error getting Android Advertising ID", &Device::AdvertisingId);
}

// Null keeps `InitializeAsync` waiting. An empty text ends the wait, but `SetIfKnown` leaves it
// out.
std::optional<std::string> ClientInformationUtility::GetInstallReferrer() {
    return QueryDevice("Error getting install referrer", &Device::SharedPreference, INSTALL_REFERRER_PREF_NAME,
                       INSTALL_REFERRER_PREF_KEY);
}

std::optional<std::string> ClientInformationUtility::GetAppSetId() {
    return QueryDevice("Error getting App Set ID", &Device::SharedPreference, APP_SET_ID_PREF_NAME,
                       APP_SET_ID_PREF_KEY);
}

// Null means unknown, which isn't the same as false, so callers must test for a value before they
// read it.
std::optional<bool> ClientInformationUtility::GetLimitAdTracking() {
    return QueryDevice<bool>("Error getting ClientInformation.LimitAdTracking", &Device::IsAdTrackingLimited);
}

std::optional<std::string> ClientInformationUtility::GetBuild() {
    return QueryDevice("Error getting ClientInformation.Build", &Device::BuildId);
}

std::string ClientInformationUtility::GetDevice() {
    // The argument of `value_or` is evaluated in any case and outside `QueryDevice`, so an
    // exception from `Model` reaches the caller.
    return QueryDevice("Error getting ClientInformation.Device", &Device::BuildModel)
        .value_or(Device::Current().Model());
}

double ClientInformationUtility::GetTime() {
    return DateTime::UtcNow().ToUnixSeconds();
}

} // namespace Nuvo
