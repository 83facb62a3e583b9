#pragma once

#include "runtime/enum_names.h"

namespace Engine {

NAMED_ENUM(RuntimePlatform, Android, IOS, Desktop);

/// Returns the platform on which the program claims to run. This is Android, unless `SetCurrentPlatform` changes it.
/// Can be used on any thread.
RuntimePlatform CurrentPlatform();
void SetCurrentPlatform(RuntimePlatform platform);

} // namespace Engine
