#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class Text;
} // namespace Engine

namespace Nuvo {

class TextExtension {
public:
    static constexpr const char* TRUNCATOR = "…";

    /// When the label cuts its text off, replaces the text by as much of it as fits before a "…".
    static void TruncateToFit(Text& label);
};

} // namespace Nuvo
