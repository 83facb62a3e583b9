#pragma once

#include "runtime/enum_names.h"

namespace Engine {

NAMED_ENUM(RuntimePlatform, Android, IOS, Desktop);

/// The kind of device that the program reports being on: Android unless set otherwise. Safe on any thread.
RuntimePlatform CurrentPlatform();
void SetCurrentPlatform(RuntimePlatform platform);

} // namespace Engine
