#pragma once

#include "runtime/namespaces.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

/// The named layers by which cameras pick nodes. "Default" is 0; any other name gets
/// its number when it is first used, so data and code need no shared table.
class Layers {
public:
    static constexpr int count = 32;
    static constexpr uint32_t allMask = UINT32_MAX;

    /// Throws `ArgumentError` for a thirty-third name.
    static int IndexOf(std::string_view name);
    static std::string NameOf(int index);

    /// The bits of names separated by commas, as in "Default, UI".
    static uint32_t MaskOf(std::string_view names);
};

} // namespace Engine
