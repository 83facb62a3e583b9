#pragma once

#include "runtime/object.h"
#include "ui/views/view_hash.h"

namespace Pellory {

/// Keeps a toast up, beneath the later ones, until it is released. It travels among the toast's arguments.
class ToastHold final : public Object {
public:
    static constexpr const char* KEY = "hold";

    void OnShown(ViewHash toast) { view = toast; }
    void Release();
    bool IsReleased() const { return isReleased; }
    /// Whether the toast was shown and the player has closed it.
    bool IsClosed() const;

private:
    std::optional<ViewHash> view;
    bool isReleased = false;
};

} // namespace Pellory
