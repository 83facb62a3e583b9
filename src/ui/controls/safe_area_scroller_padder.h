#pragma once

#include "ui/views/abstract_safe_area_handler.h"

namespace Engine {
class RecyclingScroller;
} // namespace Engine

namespace Nuvo {

/// Adds the insets to the padding of a recycling scroller: the one on its node, unless data names another.
class SafeAreaScrollerPadder final : public AbstractSafeAreaHandler {
public:
    static void Describe(Fields<SafeAreaScrollerPadder>& fields);

protected:
    void ApplyMaskedSafeArea(const RectOffset& insets) override;

private:
    Handle<RecyclingScroller> scroller;
};

} // namespace Nuvo
