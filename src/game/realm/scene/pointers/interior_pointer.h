#pragma once

#include "game/realm/scene/pointers/location_pointer.h"

namespace Pellory {

class MultiSiteInteriorController;
struct March;

/// Points to one of the player's heroes inside a building. Its node must be beneath the `MultiSiteInteriorController`.
class InteriorPointer final : public LocationPointer {
public:
    void UpdatePointer(const Ref<March>& newMarch, ILocationPointerManager& manager, const LocationPointerLook& look);

    void OnDespawned() override;
    void OnClick() override;

    static void Describe(Fields<InteriorPointer>& fields);

protected:
    Handle<BaseCameraController> FindCamera() const override;
    Vector3 GetTargetWorldPosition() const override;

private:
    Handle<MultiSiteInteriorController> Interior() const;

    Ref<March> march;
};

} // namespace Pellory
