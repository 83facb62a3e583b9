#include "foundation/json/interned_string.h"

#include <mutex>
#include <unordered_set>

namespace Nuvo {

InternedString::InternedString(std::string_view characters) {
    static std::mutex mutex;
    // The pool is never destroyed, because static variables may still use its texts while the program ends.
    static auto& pool = *new std::unordered_set<std::string>();
    const std::lock_guard lock(mutex);
    text = &*pool.emplace(characters).first;
}

} // namespace Nuvo
