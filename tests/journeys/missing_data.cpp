#include "tests/journeys/missing_data.h"

#include "engine/data/type_registry.h"
#include "engine/scene/scene_manager.h"
#include "foundation/logging/logging.h"
#include "tests/journeys/view_names.h"
#include "ui/navigation/navigation_link_widget.h"
#include "ui/views/view_controller.h"
#include "ui/widgets/abstract_widget_populator.h"
#include "ui/widgets/display/visibility_widget.h"

#include <algorithm>
#include <map>

namespace Pellory {
namespace {

/// Whether a populator has filled the model. The two keys are in the data of every view.
bool IsFilled(const WidgetModel& model) {
    return model.GetPopulator() && std::ranges::any_of(model.Data(), [](const auto& entry) {
               return entry.key != "navigation_link_params" && entry.key != "has_navigation_history";
           });
}

void AddKeys(const Value& fieldValue, HashSet<std::string>& keys) {
    if (fieldValue.IsList()) {
        for (const Value& item : fieldValue.AsList())
            AddKeys(item, keys);
    } else if (const auto condition = fieldValue.TryAs<WidgetConditionDataKey>()) {
        if (!condition->TestsPresence())
            keys.Add(condition->keyAsString);
    } else if (const auto key = fieldValue.TryAs<WidgetDataKey>()) {
        keys.Add(std::string(key->DictionaryKey()));
    }
}

HashSet<std::string> KeysOf(const Widget& widget) {
    HashSet<std::string> keys;
    WriteContext context;
    const Component& component = widget;
    const TypeInfo* type = TypeRegistry::Instance().Find(typeid(component));
    for (const std::string_view name : {"key", "keys", "args"}) {
        if (const Field* field = type ? type->fields().Find(name) : nullptr)
            AddKeys(field->Write(TypeInfo::AddressOfMostDerivedObject(widget), context), keys);
    }
    keys.Remove("");
    return keys;
}

/// Returns the file and line where the view uses the key, or an empty text if it is unknown.
std::string PlaceOf(const std::string& key, const std::string& viewAddress) {
    // Searching takes so long that the places are remembered for later calls.
    static std::map<std::pair<std::string, std::string>, std::string> places;
    const auto [entry, isNew] = places.try_emplace({viewAddress, key});
    const CatalogueEntry* file = isNew ? Catalogue::Current().FindOfKind(viewAddress, EntryKind::Node) : nullptr;
    if (file)
        entry->second = ViewNames(*file).PlaceOf(key);
    return entry->second;
}

/// Whether the widget is visible. A condition hides its own node if it is false, so it counts as visible if the node
/// above is.
bool IsInUse(const Widget& widget, bool isCondition) {
    const Handle<SceneNode> node = isCondition ? widget.Node().Parent() : &widget.Node();
    return widget.IsEnabled() && node && node->IsActiveInHierarchy();
}

} // namespace

void ReportMissingData() {
    // The sample data of a preview needn't be complete.
    if (AbstractWidgetPopulator::useDesignerData)
        return;
    HashSet<std::string> problems;
    for (const Handle<Widget>& widget : SceneManager::FindComponents<Widget>(Inactive::Include)) {
        const bool isCondition = widget.Is<VisibilityWidget>();
        const bool isLink = widget.Is<NavigationLinkWidget>(); // Most links have no parameters.
        const Handle<WidgetModel> model = widget->GetModel();
        if (isLink || !model || !IsInUse(*widget, isCondition) || !IsFilled(*model))
            continue;
        for (const std::string& key : KeysOf(*widget)) {
            if (model->ContainsKey(key))
                continue;
            const auto view = widget->GetComponentInParent<ViewController>();
            const std::string place = view ? PlaceOf(key, view->viewAddress) : "";
            // A tag of the kit can have parts that only some views need, such as the badge of a tab. So a view only
            // needs the conditions in its own files.
            if (!isCondition || !view || place.starts_with("views/"))
                problems.Add(Format("{0} {1}: the widget data has no \"{2}\"", place, widget->Node().Path(), key));
        }
    }
    for (const std::string& problem : problems)
        Logging::LogError(problem);
}

} // namespace Pellory
