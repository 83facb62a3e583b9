/*
 * Links a widget to its model and, through the model, to the populator. `Wire` chooses a model if
 * none is assigned, and the other methods rely on that choice. Data comes in through `ReadKey`,
 * `ReadKeyOrLogError` and `TestCondition`, which use the model without testing it for null, so one
 * must be set before. Actions go out through `ReportChange` and the member `CallMethod` to the
 * static `CallMethod`, which puts the arguments together and runs the populator's callback.
 */
#include "ui/widgets/widget.h"

#include "foundation/logging/debug_utility.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/widgets/abstract_widget_populator.h"
#include "ui/widgets/widget_settings.h"

namespace Nuvo {
namespace {

void LogPretendedCall(std::string_view methodKey, const ListRef& arguments) {
    const std::string text = "[" + DebugUtility::ConvertListToString(arguments, ", ") + "]";
    Logging::Log("[Widget] Pretending to call method {0} with arguments {1}", methodKey,
                 arguments.IsEmpty() ? "null" : text);
}

} // namespace

// The default from `WidgetSettings` is used in three cases: without a model, without a populator,
// or if the populator has no provider.
Ref<AbstractWidgetAssetProvider> Widget::GetAssetProvider() const {
    const Handle<AbstractWidgetPopulator> populator = widgetModel ? widgetModel->GetPopulator() : nullptr;
    const Ref<AbstractWidgetAssetProvider> provider = populator ? populator->GetAssetProvider() : nullptr;
    return provider ? provider : WidgetSettings::AssetProvider();
}

void Widget::OnWidgetDestroy() {
    if (widgetModel)
        widgetModel->OnWidgetDestroy();
}

void Widget::DestroyWidget() {
    OnWidgetDestroy();
    Node().Destroy();
}

void Widget::CallMethod(std::string_view methodKey, std::string_view argsKey, const ListRef& extraArguments,
                        bool ignoreMissing) const {
    CallMethod(widgetModel, Node(), methodKey, argsKey, extraArguments, ignoreMissing);
}

void Widget::CallMethod(const Handle<WidgetModel>& model, const SceneNode& caller, std::string_view methodKey,
                        std::string_view argsKey, const ListRef& extraArguments, bool ignoreMissing) {
    if (!model)
        return Logging::LogError("{0}[Widget] - no widget model assigned", caller.Path());
    // An empty `argsKey`, a missing key and a stored null all mean that there are no stored
    // arguments. Any other value that isn't a list ends the call with an error, before the
    // populator is asked for a callback.
    const Value& storedArguments = argsKey.empty() ? Value::Null() : model->Data().Get(argsKey);
    if (!storedArguments.IsNull() && !storedArguments.IsList())
        return Logging::LogError(&caller,
                                 "{0} should have been called with {1} arguments, but the type was not List<object>",
                                 methodKey, argsKey);
    // The extra arguments go into a copy, because otherwise each call would make the list in the
    // model's data longer. With 5 stored and true as the extra argument, the callback gets 5 and
    // true.
    const ListRef arguments = storedArguments.IsList() ? storedArguments.AsList().Clone() : ListRef();
    for (const Value& extra : extraArguments)
        arguments.Add(extra);

    const bool isPreview = AbstractWidgetPopulator::useDesignerData;
    if (const Handle<AbstractWidgetPopulator> populator = model->GetPopulator()) {
        if (const ViewCallback callback = populator->GetCallback(methodKey, ignoreMissing))
            callback(arguments);
        else if (isPreview)
            LogPretendedCall(methodKey, arguments);
    } else if (isPreview) {
        // In the game, this is normal for a list cell that isn't in use.
        Logging::LogError("{0} [Widget] does not have a populator assigned!", caller.Path());
    }
}

void Widget::ReportChange(std::string_view methodKey, std::string_view argsKey, const Value& state) const {
    // While a list makes one of its rows show another entry, the controls change without the player's doing.
    if (!RowBinding::IsOngoing())
        CallMethod(methodKey, argsKey, {state});
}

void Widget::StoreInWidgetData(const WidgetDataKey& key, const Value& state) const {
    if (widgetModel && !key.IsEmpty())
        widgetModel->Data().Set(key.keyAsString, state);
}

void Widget::Describe(Fields<Widget>& fields) {
    fields.Add("model", &Widget::widgetModel);
}

// A model that is already assigned is kept. The search includes inactive nodes, so a widget in a
// hidden part of a view finds its model, too.
void Widget::Wire(Widget& widget) {
    if (!widget.widgetModel)
        widget.widgetModel = widget.GetComponentInParent<WidgetModel>(Inactive::Include);
}

// An empty result means that the key is missing. A key that exists with the value null gives a
// filled result that contains null, so callers can tell the two apart.
std::optional<Value> Widget::ReadKey(std::string_view nameInLog, const WidgetDataKey& key) const {
    if (const Value* value = widgetModel->Data().Find(key.keyAsString))
        return std::make_optional(*value);
    // Logs an error only while the widget is visible, because views hide some widgets on purpose while their keys are
    // missing.
    if (IsActiveAndEnabled())
        LogProblem(nameInLog, "widgetModel does not contain key " + key.keyAsString);
    return std::optional<Value>();
}

std::optional<Value> Widget::ReadKeyOrLogError(std::string_view nameInLog, const WidgetDataKey& key) const {
    if (const Value* value = widgetModel->Data().Find(key.keyAsString))
        return std::make_optional(*value);
    Logging::LogError("[{0}]{1}-Widget Data Key {2} not found in {3}[WidgetModel]", nameInLog, GetObjectPath(),
                      key.keyAsString, widgetModel->Name());
    return std::optional<Value>();
}

bool Widget::TestCondition(std::string_view nameInLog, const WidgetConditionDataKey& key) const {
    try {
        return key.GetConditionalResult(*widgetModel);
    } catch (const Error&) {
        // The error about a missing key explains itself.
        if (widgetModel->ContainsKey(key.keyAsString))
            LogProblem(nameInLog, "Could not cast conditional result");
        // The caller gets the error instead of a result, because a failed test is neither true nor
        // false. In a method that `ObserveKey` calls, `RunAndLogErrors` then receives it.
        throw;
    }
}

void Widget::LogProblem(std::string_view nameInLog, std::string_view problem) const {
    Logging::LogError("[{0}]{1} - {2}", nameInLog, GetObjectPath(), problem);
}

} // namespace Nuvo
