#pragma once

#include "runtime/namespaces.h"

#include <cstdint>
#include <string_view>

namespace Nuvo {

/// Returns a hash of the text. It must be the same in every run and in every version of the program.
int32_t StableHash(std::string_view text);

} // namespace Nuvo
