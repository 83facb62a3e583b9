#pragma once

#include "runtime/value.h"

namespace Nuvo {

/// What a populator offers its widgets under a name.
using ViewCallback = Callback<void(const ValueList&)>;

} // namespace Nuvo
