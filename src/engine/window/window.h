#pragma once

#include "engine/render/texture.h"
#include "runtime/time_span.h"

#include <memory>

namespace Engine {

/// The window of the program. It sets the size of `Screen`, passes the player's input to `Input`, and pauses the frame
/// loop while it is minimised. The picture in the window has the proportions of a phone.
class Window {
public:
    /// Throws `IoError` if there is no display.
    explicit Window(const std::string& title);
    ~Window();

    /// Handles the events that have arrived. If there are none, waits for the first one, but no longer than `wait`.
    void HandleEvents(TimeSpan wait = {});
    /// Draws the current frame if the picture has changed. If a texture in it isn't available at any size yet, the
    /// previous frame stays visible.
    void Present();
    /// Returns the current frame as this window draws it.
    Bitmap Capture();

private:
    struct Native;

    void HandleWindowEvent(int kind);
    void FitScreen();
    void UpdateSystemTextInputAndClipboard();
    void ReadClipboard();

    std::unique_ptr<Native> native;
    std::optional<uint64_t> presentedPictureVersion;
    std::string sharedClipboard;
};

} // namespace Engine
