#pragma once

#include "engine/math/vector.h"

#include <sys/types.h>

#include <string>

namespace Engine {

/// An X server for a test, with a mouse pointer and a keyboard of its own. While this object exists, new windows open
/// there.
class VirtualDisplay {
public:
    /// Starts the X server, and waits until it accepts connections. Throws `IoError` if it can't be started.
    explicit VirtualDisplay(Vector2Int size);
    ~VirtualDisplay();
    VirtualDisplay(const VirtualDisplay&) = delete;
    VirtualDisplay& operator=(const VirtualDisplay&) = delete;

    /// Runs xdotool commands. In them, `%1` is the window with this title. Throws `IoError` if a command fails.
    void Act(const std::string& windowTitle, const std::string& commands) const;

    /// Puts these characters on the keys of the number row, so that xdotool can type them. Call this before a window
    /// opens, because the window may notice a change of the keyboard too late.
    void AddKeys(std::u32string_view characters) const;

private:
    void Stop() const;

    pid_t server = 0;
};

} // namespace Engine
