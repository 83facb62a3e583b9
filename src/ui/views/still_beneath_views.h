#pragma once

#include "engine/scene/component.h"

namespace Nuvo {

struct ViewManagerLayerConfigGroup;

/// Stops most updates of its node, and of all nodes beneath it, while any of the `layers` has a view. So a scene behind
/// views needs less time; see `SceneNode::StandsStill`.
class StillBeneathViews final : public Component {
public:
    static void Describe(Fields<StillBeneathViews>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Update();

    Ref<ViewManagerLayerConfigGroup> layers;
};

} // namespace Nuvo
