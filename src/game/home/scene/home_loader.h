#pragma once

#include "engine/scene/component.h"
#include "runtime/dictionary.h"

namespace Engine {
class Renderer;
}

namespace Pellory {

struct UserLandState;

/// Marks the root of a building's model.
class FurnitureController final : public Component {
public:
    static void Describe(Fields<FurnitureController>&) {}
};

/// Shows a land as empty, or as the model of its building.
class LandController final : public Component {
public:
    void UpdateLand(const UserLandState& land);

    static void Describe(Fields<LandController>& fields);

private:
    std::vector<Handle<Renderer>> defaultLandRenderers;
};

/// For a scene that shows each land as one model rather than as a room: places them all at its start.
class HomeLoader final : public Component {
public:
    struct UserLandView {
        static void Describe(Fields<UserLandView>& fields);

        Handle<LandController> landObject;
        int landId = 0;
    };

    static void Describe(Fields<HomeLoader>& fields);

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    std::vector<UserLandView> defaultUserLandViews;
    Dictionary<int64_t, Handle<LandController>> userLandMap;
};

} // namespace Pellory
