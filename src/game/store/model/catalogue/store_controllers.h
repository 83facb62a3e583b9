#pragma once

#include "engine/scene/component.h"
#include "runtime/dictionary.h"

// These components keep the shop's catalogue up to date. They belong in a scene that stays loaded after the login.

namespace Pellory {

/// Fetches the catalogue at the start, whenever the game resumes, and within a minute after a promotion has ended. Also
/// requests the delivery of orders that the player has paid for but not received: at the start, on resuming, and when
/// the WebSocket is connected again.
class StoreDataPreloadController : public Component {
protected:
    void OnStart() override;

private:
    void RefreshAndDeliverOpenOrders();
    void OnConnectionUpdate();
    void Refresh();
    void ScheduleNextPromotionPoll();
};

/// Fetches the catalogue when the player gains or loses an extra construction, march or research slot, because the
/// products on sale depend on these slots.
class StorePrerequisiteController : public Component {
protected:
    void OnStart() override;

private:
    void OnAttributeGroupsUpdated(const std::string& group);

    Dictionary<std::string, float> attributeGroupValues;
};

} // namespace Pellory
