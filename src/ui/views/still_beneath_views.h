#pragma once

#include "engine/scene/component.h"

namespace Nuvo {

struct ViewManagerLayerConfigGroup;

/// Keeps its node still, with all beneath it, while one of these layers has a view. A scene that nobody watches then
/// costs nothing, yet shows what changes in it.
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
