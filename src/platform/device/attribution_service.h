#pragma once

#include "platform/device/stand_in.h"

#include <string>

namespace Engine {

/// A local stand-in for the service that finds out which advertisement has led to an installation. It only stores its
/// input.
class AttributionService : public StandIn<AttributionService> {
public:
    void Start() { isInSession = true; }
    void EndSession() { isInSession = false; }
    void SetCustomUserId(std::string id) { customUserId = std::move(id); }

    bool isInSession = false;
    std::string customUserId;
};

} // namespace Engine
