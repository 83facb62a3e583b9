#pragma once

#include "platform/device/stand_in.h"

#include <string>

namespace Engine {

/// The local stand-in for the service that attributes installs to campaigns. It only keeps what it is told.
class AttributionService : public StandIn<AttributionService> {
public:
    void Start() { isInSession = true; }
    void EndSession() { isInSession = false; }
    void SetCustomUserId(std::string id) { customUserId = std::move(id); }

    bool isInSession = false;
    std::string customUserId;
};

} // namespace Engine
