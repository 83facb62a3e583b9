#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// A callback of a populator. Widgets call it by its name.
using ViewCallback = Callback<void(const ListRef&)>;

} // namespace Nuvo
