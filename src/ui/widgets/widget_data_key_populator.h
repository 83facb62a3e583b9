#pragma once

#include "ui/widgets/widget_data_path.h"

namespace Engine {
class SceneNode;
}

namespace Nuvo {

/// Writes one computed value into a populator's data, under a key at the end of a path.
class WidgetDataKeyPopulator : public Object {
public:
    /// `context` is named when the path is missing. `dirtyAction` runs after each write.
    WidgetDataKeyPopulator(ValueDictionary widgetData, std::string_view path, WidgetDataKey key,
                           Handle<SceneNode> context, Callback<> dirtyAction = nullptr);

    void Populate();

protected:
    virtual Value PopulateKeyData() = 0;

private:
    ValueDictionary widgetData;
    WidgetDataPath widgetDataPath;
    WidgetDataKey widgetDataKey;
    Handle<SceneNode> context;
    Callback<> dirtyAction;
};

} // namespace Nuvo
