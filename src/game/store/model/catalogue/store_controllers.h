#pragma once

#include "engine/scene/component.h"
#include "runtime/dictionary.h"

// These keep the catalogue current. They belong in a scene that stays loaded from the login on.

namespace Pellory {

/// Fetches the catalogue at its start, at each resume, and within a minute after a promotion ends. The first two times,
/// and whenever the server can be reached again, it also has the paid orders delivered that are still pending.
class StoreDataPreloadController : public Component {
protected:
    void OnStart() override;

private:
    void CatchUp();
    void OnConnectionUpdate();
    void Refresh();
    void ScheduleNextPromotionPoll();
};

/// Fetches the catalogue when the player gains or loses an extra slot, since that changes what is on offer.
class StorePrerequisiteController : public Component {
protected:
    void OnStart() override;

private:
    void OnAttributeGroupsUpdated(const std::string& group);

    Dictionary<std::string, float> attributeGroupValues;
};

} // namespace Pellory
