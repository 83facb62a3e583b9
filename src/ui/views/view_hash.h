#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// Identifies a view or a type of view until the program ends. The default value identifies no view.
struct ViewHash {
    /// Returns a hash of the address and the layer. It is the same for all views of this type, whatever their
    /// arguments.
    static ViewHash OfType(std::string_view viewAddress, std::string_view layerKey);
    /// Returns a hash of the address, the layer and the arguments. Lists and dictionaries among the arguments count as
    /// equal only if they are the same object.
    static ViewHash OfView(std::string_view viewAddress, std::string_view layerKey, const ListRef& args);

    bool IsValid() const { return *this != ViewHash(); }
    bool operator==(const ViewHash&) const = default;
    int32_t GetHashCode() const { return static_cast<int32_t>(low); }
    std::string ToString() const;

    uint64_t high = 0;
    uint64_t low = 0;
};

} // namespace Nuvo
