#pragma once

#include "engine/scene/component.h"

namespace Pellory {

struct UserLandState;

/// Reports each new level of the living room to the metrics and the achievements.
class HomeAnalyticsController final : public Component {
public:
    static constexpr const char* PARAMETER_LEVEL_UP_LAND_ID = "land_id";

    static void Describe(Fields<HomeAnalyticsController>& fields);

protected:
    void OnStart() override;

private:
    void OnUserLandUpdate(const Ref<UserLandState>& previous, const Ref<UserLandState>& land);

    int livingRoomId = 1;
};

} // namespace Pellory
