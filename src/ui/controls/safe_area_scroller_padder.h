#pragma once

#include "ui/views/abstract_safe_area_handler.h"

namespace Engine {
class RecyclingScroller;
} // namespace Engine

namespace Nuvo {

/// Adds the safe area's insets to the padding of a recycling scroller. If the XML doesn't name the scroller, it is the
/// one on this component's node.
class SafeAreaScrollerPadder final : public AbstractSafeAreaHandler {
public:
    static void Describe(Fields<SafeAreaScrollerPadder>& fields);

protected:
    void ApplyMaskedSafeArea(const RectOffset& insets) override;

private:
    Handle<RecyclingScroller> scroller;
};

} // namespace Nuvo
