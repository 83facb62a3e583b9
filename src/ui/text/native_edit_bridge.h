#pragma once

#include "runtime/object.h"

#include <optional>
#include <string>

namespace Nuvo {

/// The connection to a plugin that shows native edit boxes and buttons in front of the interface. Both sides send JSON
/// objects.
class NativeEditBridge : public Object {
public:
    /// Whether the plugin creates native controls. If not, the game uses its own text fields and buttons.
    virtual bool CreatesControls() const = 0;

    /// Connects to the plugin for native controls. `objectName` is the name of the node that receives the plugin's
    /// messages.
    virtual void InitNativeEdit(const std::string& objectName) = 0;
    virtual void CloseNativeEdit() = 0;
    virtual std::optional<std::string> UpdateNativeEdit(int senderId, const std::string& instruction) = 0;
};

/// Replaces the plugin for native controls in builds without it. It ignores all instructions, and returns nothing.
class DummyNativeEditBridge : public NativeEditBridge {
public:
    bool CreatesControls() const override { return false; }
    void InitNativeEdit(const std::string&) override {}
    void CloseNativeEdit() override {}
    std::optional<std::string> UpdateNativeEdit(int, const std::string&) override { return std::nullopt; }
};

} // namespace Nuvo
