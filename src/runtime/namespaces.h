#pragma once

// Code in `Nuvo` can use the names of `Engine` without a prefix. Code in `Pellory` can use the names of `Nuvo` and
// `Engine` without a prefix.

namespace Engine {}

namespace Nuvo {
using namespace Engine;
}

namespace Pellory {
using namespace Nuvo;
}
