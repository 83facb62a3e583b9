#pragma once

#include "runtime/equality.h"

#include <string>

namespace Nuvo {

/// A text that is stored in memory only once, however many records contain it. Such texts are never freed. Can be used
/// on any thread.
class InternedString {
public:
    InternedString() : InternedString(std::string_view()) {}
    explicit InternedString(std::string_view characters);

    const std::string& ToString() const { return *text; }

    bool operator==(const InternedString&) const = default;
    int32_t GetHashCode() const { return CombineHashes(text); }

private:
    const std::string* text;
};

} // namespace Nuvo
