#pragma once

#include "engine/scene/component.h"

namespace Nuvo {

class AbstractWidgetAssetProvider;

/// Sets the default asset provider for all widgets. If there are several of these components, the one that was created
/// last counts.
class WidgetSettings : public Component {
public:
    static Ref<AbstractWidgetAssetProvider> AssetProvider();
    static void SetAssetProvider(Ref<AbstractWidgetAssetProvider> provider);

    static void Describe(Fields<WidgetSettings>& fields);

    Ref<AbstractWidgetAssetProvider> assetProvider;

protected:
    void OnCreate() override;
};

} // namespace Nuvo
