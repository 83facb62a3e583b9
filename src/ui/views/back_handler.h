#pragma once

namespace Nuvo {

/// A component on a view's root that says what the back key does instead of dismissing the view.
class IBackHandler {
public:
    virtual ~IBackHandler() = default;

    virtual void OnBack() = 0;
};

} // namespace Nuvo
