#pragma once

#include "engine/scene/component.h"

namespace Nuvo {

class AbstractWidgetAssetProvider;

/// Gives all widgets their default asset provider. The last one created wins.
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
