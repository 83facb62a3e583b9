#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class Text;
} // namespace Engine

namespace Nuvo {

class TextExtension {
public:
    static constexpr const char* TRUNCATOR = "…";

    /// Replaces the end of the text with "…" if the label cuts off a part of the text. Does nothing if the label's
    /// overflow is `TextOverflow::Overflow`.
    static void TruncateToFit(Text& label);
};

} // namespace Nuvo
