/*
 * Reads a scroller's current padding and writes back the sum of it and the insets.
 */
#include "ui/controls/safe_area_scroller_padder.h"

#include "engine/controls/recycling_scroller.h"
#include "runtime/fields.h"

namespace Nuvo {

void SafeAreaScrollerPadder::ApplyMaskedSafeArea(const RectOffset& insets) {
    // Without a `scroller`, this node must have a `RecyclingScroller`, because the result is
    // dereferenced.
    RecyclingScroller& padded = scroller ? *scroller : *GetComponent<RecyclingScroller>();
    padded.SetPadding(padded.Padding() + insets);
}

void SafeAreaScrollerPadder::Describe(Fields<SafeAreaScrollerPadder>& fields) {
    fields.Inherit<AbstractSafeAreaHandler>().Add("scroller", &SafeAreaScrollerPadder::scroller);
}

} // namespace Nuvo
