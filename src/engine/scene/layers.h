#pragma once

#include "runtime/namespaces.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

/// The named layers of nodes. A camera only shows the layers in its mask. "Default" is layer 0. Any other name gets its
/// number when it is first used, so there is no list of names to maintain.
class Layers {
public:
    static constexpr int maxCount = 32;
    static constexpr uint32_t allMask = UINT32_MAX;

    /// Returns the number of a layer. Throws `ArgumentError` if the name is new and there are already 32 layers.
    static int IndexOf(std::string_view name);
    static std::string NameOf(int index);

    /// Returns the bit mask for several names, which are separated by commas, as in "Default, UI".
    static uint32_t MaskOf(std::string_view names);
};

} // namespace Engine
