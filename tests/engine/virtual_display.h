#pragma once

#include "engine/math/vector.h"

#include <sys/types.h>

#include <string>

namespace Engine {

/// An X server of the test's own, on which windows open while it lives, with a real pointer and keyboard.
class VirtualDisplay {
public:
    /// Returns once the server listens; throws `IoError` when it cannot be started.
    explicit VirtualDisplay(Vector2Int size);
    ~VirtualDisplay();
    VirtualDisplay(const VirtualDisplay&) = delete;
    VirtualDisplay& operator=(const VirtualDisplay&) = delete;

    /// Runs xdotool commands, in which `%1` is the window with that title. Throws `IoError` when they fail.
    void Act(const std::string& windowTitle, const std::string& commands) const;

    /// Puts characters on the keys of the number row, from the left, before any window opens. Typing one
    /// that no key has makes xdotool borrow a key, which it may give back before the window has looked.
    void AddKeys(std::u32string_view characters) const;

private:
    void Stop() const;

    pid_t server = 0;
};

} // namespace Engine
