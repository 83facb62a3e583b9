#pragma once

#include "runtime/namespaces.h"

#include <optional>
#include <string>

namespace Engine {

/// Heights in screen pixels.
struct SoftKeyboard {
    /// Of what it leaves to be seen of the game.
    int visibleFrameHeight = 0;
    /// Of its own text field.
    int inputHeight = 0;
};

/// The process's share of the memory, in kilobytes.
struct MemoryUse {
    int runtime = 0;
    int native = 0;
    int other = 0;
};

/// What the system tells of the device. This class is the local stand-in, whose identifiers are drawn
/// once for each server; a subclass takes its place for as long as it lives. Main thread only.
class Device {
public:
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;
    virtual ~Device();

    static Device& Current();

    /// 32 hexadecimal digits.
    virtual std::string UniqueIdentifier() const;
    virtual std::string Model() const;
    virtual std::string OperatingSystem() const;
    /// As in "en_GB".
    virtual std::string Locale() const;
    /// A desktop never shows one.
    virtual std::optional<SoftKeyboard> ShownKeyboard() const { return std::nullopt; }
    virtual MemoryUse ProcessMemory() const;
    /// Whether the device has any network, not whether the server answers.
    virtual bool IsInternetReachable() const { return true; }

    // The rest is Android's, and throws on another platform.

    virtual std::string AndroidId() const;
    virtual std::string AdvertisingId() const;
    virtual bool IsAdTrackingLimited() const;
    virtual std::string BuildId() const;
    virtual std::string BuildModel() const;

    /// A text that a plugin has left in the app's shared preferences.
    virtual std::optional<std::string> SharedPreference(std::string_view file, std::string_view key) const;
    /// These start plugins, which leave what they find in the shared preferences.
    virtual void RetrieveAppSetId();
    virtual void RetrieveInstallReferrer();

protected:
    Device();

private:
    Device* previous;
};

} // namespace Engine
