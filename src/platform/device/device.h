#pragma once

#include "runtime/namespaces.h"

#include <optional>
#include <string>

namespace Engine {

/// The on-screen keyboard. All heights are in pixels of the screen.
struct SoftKeyboard {
    /// The height of the part of the game that the keyboard doesn't cover.
    int visibleFrameHeight = 0;
    /// The height of the keyboard's own text field.
    int inputHeight = 0;
};

/// The memory that the process uses, in kilobytes.
struct MemoryUse {
    int runtime = 0;
    int native = 0;
    int other = 0;
};

/// Information about the device. This class makes up random identifiers instead of using those of the real device. Each
/// server gets its own identifiers, which are saved and stay the same. While an object of a subclass exists, `Current`
/// returns that object. Only for the main thread.
class Device {
public:
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;
    virtual ~Device();

    static Device& Current();

    /// Returns 32 hexadecimal digits.
    virtual std::string UniqueIdentifier() const;
    virtual std::string Model() const;
    virtual std::string OperatingSystem() const;
    /// Returns the language and the country, as in "en_GB".
    virtual std::string Locale() const;
    /// Returns nothing while there is no on-screen keyboard. A desktop never has one.
    virtual std::optional<SoftKeyboard> ShownKeyboard() const { return std::nullopt; }
    virtual MemoryUse ProcessMemory() const;
    /// Whether the device is connected to any network. The server may still be unreachable.
    virtual bool IsInternetReachable() const { return true; }

    // The following functions are for Android. On any other platform, they throw `InvalidOperationError`.

    virtual std::string AndroidId() const;
    virtual std::string AdvertisingId() const;
    virtual bool IsAdTrackingLimited() const;
    virtual std::string BuildId() const;
    virtual std::string BuildModel() const;

    /// Returns a text from the shared preferences of the app, where plugins store their results.
    virtual std::optional<std::string> SharedPreference(std::string_view file, std::string_view key) const;
    /// Requests the app set id, which is then stored in the shared preferences. The next function does the same with
    /// the install referrer.
    virtual void RetrieveAppSetId();
    virtual void RetrieveInstallReferrer();

protected:
    Device();

private:
    Device* previous;
};

} // namespace Engine
