#pragma once

#include "runtime/namespaces.h"

#include <cstdint>
#include <string_view>

namespace Nuvo {

/// A hash of a text's UTF-16 units that is the same in every run, for ids that are stored. It must never change.
int32_t StableHash(std::string_view text);

} // namespace Nuvo
