#pragma once

#include "platform/device/stand_in.h"

namespace Engine {

/// Stands in for the device's vibration motor. It only counts.
class Vibrator final : public StandIn<Vibrator> {
public:
    static void Vibrate() { ++Current().count; }

    int count = 0;
};

} // namespace Engine
