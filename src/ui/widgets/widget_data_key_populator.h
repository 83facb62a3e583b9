#pragma once

#include "ui/widgets/widget_data_path.h"

namespace Engine {
class SceneNode;
}

namespace Nuvo {

/// Computes one value and writes it into a populator's data. `path` leads to the dictionary or list that will contain
/// the value, and `key` is the value's key or index in it.
class WidgetDataKeyPopulator : public Object {
public:
    /// `context` is the node that is named in the error if `Populate` cannot find the path. `dirtyAction` runs after
    /// each write.
    WidgetDataKeyPopulator(DictionaryRef widgetData, std::string_view path, WidgetDataKey key,
                           Handle<SceneNode> context, Callback<> dirtyAction = nullptr);

    void Populate();

protected:
    virtual Value PopulateKeyData() = 0;

private:
    DictionaryRef widgetData;
    WidgetDataPath widgetDataPath;
    WidgetDataKey widgetDataKey;
    Handle<SceneNode> context;
    Callback<> dirtyAction;
};

} // namespace Nuvo
