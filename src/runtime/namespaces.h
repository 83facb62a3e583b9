#pragma once

// Each namespace sees the ones beneath it, so call sites say `Ref` and `Logging` unqualified.

namespace Engine {}

namespace Nuvo {
using namespace Engine;
}

namespace Pellory {
using namespace Nuvo;
}
