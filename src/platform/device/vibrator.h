#pragma once

#include "platform/device/stand_in.h"

namespace Engine {

/// A local stand-in for the device's vibration motor. It only counts how often it was used.
class Vibrator final : public StandIn<Vibrator> {
public:
    static void Vibrate() { ++Current().count; }

    int count = 0;
};

} // namespace Engine
