#include "platform/device/persistent_identifier.h"

#include "platform/storage/device_storage.h"

#include <random>

namespace Engine {

std::string PersistentIdentifier(const std::string& kind, size_t digitCount) {
    // Each server gets its own identifier.
    const std::string key = DeviceStorage::ServerKey(kind);
    KeyValueStore& secrets = DeviceStorage::Secrets();
    if (!secrets.Contains(key)) {
        std::random_device entropy;
        std::string digits;
        while (digits.size() < digitCount)
            digits += "0123456789abcdef"[entropy() % 16];
        secrets.Set(key, digits);
    }
    return secrets.Get(key).ToString();
}

} // namespace Engine
