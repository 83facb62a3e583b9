#pragma once

#include "runtime/object.h"

#include <optional>
#include <string>

namespace Nuvo {

/// The road to a plugin that lays the platform's own edit boxes and buttons over the interface.
/// Instructions and answers are JSON objects.
class NativeEditBridge : public Object {
public:
    /// Otherwise the components go on using the interface's controls.
    virtual bool CreatesControls() const = 0;

    /// The plugin addresses its messages to that name.
    virtual void InitNativeEdit(const std::string& objectName) = 0;
    virtual void CloseNativeEdit() = 0;
    virtual std::optional<std::string> UpdateNativeEdit(int senderId, const std::string& instruction) = 0;
};

/// For a build without the plugin: accepts everything and answers nothing.
class DummyNativeEditBridge : public NativeEditBridge {
public:
    bool CreatesControls() const override { return false; }
    void InitNativeEdit(const std::string&) override {}
    void CloseNativeEdit() override {}
    std::optional<std::string> UpdateNativeEdit(int, const std::string&) override { return std::nullopt; }
};

} // namespace Nuvo
