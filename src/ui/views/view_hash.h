#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// Names a view, or a kind of view, for as long as the program runs. The default names none.
struct ViewHash {
    /// What all presentations of one address on one layer share.
    static ViewHash OfType(std::string_view viewAddress, std::string_view layerKey);
    /// Arguments count in order: lists and dictionaries by identity, all else by its hash code.
    static ViewHash OfView(std::string_view viewAddress, std::string_view layerKey, const ValueList& args);

    bool IsValid() const { return *this != ViewHash(); }
    bool operator==(const ViewHash&) const = default;
    int32_t GetHashCode() const { return static_cast<int32_t>(low); }
    std::string ToString() const;

    uint64_t high = 0;
    uint64_t low = 0;
};

} // namespace Nuvo
