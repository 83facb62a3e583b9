#pragma once

#include "game/realm/scene/pointers/location_pointer.h"

namespace Pellory {

struct RealmObject;

/// Points to a place in the city.
class RealmPointer final : public LocationPointer {
public:
    /// Points to a position, which is given in tiles and may be between two tiles. If `target` is a march, a tap on the
    /// pointer makes the camera follow it. Otherwise a tap opens the menu of the site there.
    void UpdatePointer(float x, float y, ILocationPointerManager& manager, const Ref<RealmObject>& target,
                       const LocationPointerLook& look);
    const Ref<RealmObject>& LocationTarget() const { return locationTarget; }

    void OnDespawned() override;
    void OnClick() override;

    static void Describe(Fields<RealmPointer>& fields);

protected:
    Handle<BaseCameraController> FindCamera() const override;
    Vector3 GetTargetWorldPosition() const override;
    void UpdateDistance(Vector3 targetPosition) override;

private:
    float x = 0;
    float y = 0;
    Ref<RealmObject> locationTarget;
};

} // namespace Pellory
