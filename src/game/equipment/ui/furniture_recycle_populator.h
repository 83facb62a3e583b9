#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

class FurnitureCare;
struct Reward;

/// Lets the player recycle one piece of furniture. `onRecycle` receives the rewards and must show them to the player.
class FurnitureRecyclePopulator final : public ViewWidgetPopulator {
public:
    using RecycleCallback = Callback<void(const std::vector<Ref<Reward>>&)>;

    static ListRef BuildArgs(int64_t instanceId, const RecycleCallback& onRecycle = {}) {
        return {instanceId, onRecycle};
    }

    static void Describe(Fields<FurnitureRecyclePopulator>& fields);

protected:
    void RuntimeInitialize() override { AddCallback("on_recycle", &FurnitureRecyclePopulator::OnRecycle); }
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnRecycle();

    Handle<FurnitureCare> furnitureActions;
    int64_t equipmentInstanceId = -1;
    RecycleCallback onRecycle;
};

} // namespace Pellory
