#include "platform/device/device.h"

#include "platform/device/persistent_identifier.h"
#include "platform/runtime_platform.h"
#include "platform/storage/device_storage.h"
#include "runtime/format.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <fstream>

namespace Engine {
namespace {

constinit Device* current = nullptr;

void RequireAndroid() {
    if (CurrentPlatform() != RuntimePlatform::Android)
        throw InvalidOperationError("This is not an Android device");
}

utsname SystemNames() {
    utsname names{};
    uname(&names);
    return names;
}

std::string UuidIdentifier(const std::string& key) {
    std::string text = PersistentIdentifier(key, /*digitCount=*/32);
    for (const size_t position : {8, 13, 18, 23})
        text.insert(position, "-");
    return text;
}

std::string SharedPreferenceKey(std::string_view file, std::string_view key) {
    return Format("shared_preferences/{0}/{1}", file, key);
}

} // namespace

Device::Device() : previous(std::exchange(current, this)) {}

Device::~Device() {
    current = previous;
}

Device& Device::Current() {
    if (!current) {
        // Its constructor makes it the current device.
        static Device defaultDevice;
    }
    return *current;
}

std::string Device::UniqueIdentifier() const {
    return PersistentIdentifier("device_identifier", /*digitCount=*/32);
}

std::string Device::Model() const {
    return Format("Desktop {0}", std::string(SystemNames().machine));
}

std::string Device::OperatingSystem() const {
    const utsname names = SystemNames();
    return std::string(names.sysname) + " " + names.release;
}

std::string Device::Locale() const {
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* setting = std::getenv(variable);
        const std::string name = setting ? std::string(setting, std::strcspn(setting, ".@")) : "";
        if (!name.empty() && name != "C" && name != "POSIX")
            return name;
    }
    return "en_US";
}

MemoryUse Device::ProcessMemory() const {
    int64_t mappedPages = 0;
    int64_t residentPages = 0;
    std::ifstream("/proc/self/statm") >> mappedPages >> residentPages;
    return {.native = static_cast<int>(residentPages * sysconf(_SC_PAGESIZE) / 1024)};
}

std::string Device::AndroidId() const {
    RequireAndroid();
    return PersistentIdentifier("android_id", /*digitCount=*/16);
}

std::string Device::AdvertisingId() const {
    RequireAndroid();
    return UuidIdentifier("advertising_id");
}

bool Device::IsAdTrackingLimited() const {
    RequireAndroid();
    return true;
}

std::string Device::BuildId() const {
    RequireAndroid();
    return SystemNames().release;
}

std::string Device::BuildModel() const {
    RequireAndroid();
    return Model();
}

std::optional<std::string> Device::SharedPreference(std::string_view file, std::string_view key) const {
    RequireAndroid();
    return DeviceStorage::Preferences().Get(SharedPreferenceKey(file, key)).TryAs<std::string>();
}

void Device::RetrieveAppSetId() {
    RequireAndroid();
    DeviceStorage::Preferences().Set(SharedPreferenceKey("app_set_id", "app_set_id"), UuidIdentifier("app_set_id"));
}

void Device::RetrieveInstallReferrer() {
    RequireAndroid();
    DeviceStorage::Preferences().Set(SharedPreferenceKey("install_referrer", "referrer"), "utm_medium=organic");
}

} // namespace Engine
