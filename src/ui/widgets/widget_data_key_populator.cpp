/*
 * Writes a value that a subclass computes to a fixed place in the widget data. The path text is
 * parsed once, in the constructor, but followed again on each `Populate`.
 */
#include "ui/widgets/widget_data_key_populator.h"

#include "engine/scene/scene_node.h"
#include "ui/widgets/widget_utils.h"

namespace Nuvo {

WidgetDataKeyPopulator::WidgetDataKeyPopulator(DictionaryRef widgetData, std::string_view path, WidgetDataKey key,
                                               Handle<SceneNode> context, Callback<> dirtyAction)
    : widgetData(widgetData), widgetDataPath(path), widgetDataKey(std::move(key)), context(std::move(context)),
      dirtyAction(std::move(dirtyAction)) {}

void WidgetDataKeyPopulator::Populate() {
    // Runs before the path is followed, so if it throws, nothing is written and `dirtyAction`
    // doesn't run.
    const Value value = PopulateKeyData();
    WidgetUtils::AddLeafNode(WidgetUtils::TraverseTree(widgetData, widgetDataPath, *context), widgetDataKey, value);
    dirtyAction.InvokeIfSet();
}

} // namespace Nuvo
