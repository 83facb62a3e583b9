/*
 * Copies a text without its notes. A note without an end mark reaches to the end.
 */
#include "runtime/text_notes.h"

namespace Engine {

std::string WithoutNotes(std::string_view text) {
    std::string result;
    bool isNote = false;
    for (const char c : text) {
        if (c == noteMark)
            isNote = !isNote;
        else if (!isNote)
            result += c;
    }
    return result;
}

} // namespace Engine
