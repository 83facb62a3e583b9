/*
 * Keeps the data and the callbacks for widgets, and connects them to a `WidgetModel`. `SetDirty`
 * only sets a flag, and emitted events first wait in their listeners. The late update handles
 * both: it delivers events to the `PRE` listeners, refreshes the model if the flag is set, and
 * then delivers events to the `POST` listeners. A callback is looked up by name, first here and
 * then, with `useParentCallbacks`, in the populators of the models above.
 */
#include "ui/widgets/abstract_widget_populator.h"

#include "foundation/json/json_object_utils.h"
#include "foundation/logging/logging.h"
#include "platform/device/url_opener.h"
#include "runtime/fields.h"
#include "ui/widgets/widget_event.h"
#include "ui/widgets/widget_model.h"
#include "ui/widgets/widget_settings.h"
#include "ui/widgets/widget_utils.h"

#include <algorithm>

namespace Nuvo {

void AbstractWidgetPopulator::StartPopulating() {
    // Subclasses fill in the real data. This function only fills in the sample data of a preview.
    if (!useDesignerData)
        return;
    // Blank sample data is not parsed, but the model still gets a refresh.
    if (!IsBlank(designerData))
        JsonObjectUtils::PopulateDictionaryWithJson(Json::Parse(designerData, Node().Path()).AsDictionary(),
                                                    widgetData);
    SetDirty();
}

void AbstractWidgetPopulator::RefreshModels() {
    // Cleared before the update, so that a `SetDirty` from a handler of `onWidgetDataUpdated` is
    // kept and causes another refresh in the next late update.
    dirty = false;
    const DictionaryRef data = GetData();
    if (widgetModel)
        widgetModel->UpdateData(data);
    else
        Logging::LogError("[WidgetPopulator]{0}'s WidgetPopulator does not have a WidgetModel to populate! Skipping...",
                          Node().Path());
    onWidgetDataUpdated.Invoke();
}

ViewCallback AbstractWidgetPopulator::GetCallback(std::string_view name, bool ignoreMissing) {
    ViewCallback callback = callbacks.Get(name);
    // An own callback hides one with the same name further up, because the search above starts
    // only if none was found here.
    if (!callback && useParentCallbacks)
        callback = GetCallbackOnParent(name);
    if (!callback && !ignoreMissing && !useDesignerData)
        throw KeyNotFoundError(Format("The callback {0} does not exist.", name));
    return callback;
}

ViewCallback AbstractWidgetPopulator::GetCallbackOnParent(std::string_view name) {
    Handle<WidgetModel> model = widgetModel ? widgetModel->parentWidgetModel : nullptr;
    for (; model; model = model->parentWidgetModel) {
        const Handle<AbstractWidgetPopulator> populator = model->GetPopulator();
        // Nested models can have the same populator.
        if (!populator || populator == this)
            continue;
        // With `ignoreMissing`, a populator that lacks the callback returns null instead of
        // throwing, so the loop can go on to the next model above.
        if (ViewCallback callback = populator->GetCallback(name, /*ignoreMissing=*/true))
            return callback;
    }
    return nullptr;
}

Ref<AbstractWidgetAssetProvider> AbstractWidgetPopulator::GetAssetProvider() {
    return WidgetSettings::AssetProvider();
}

void AbstractWidgetPopulator::AddWidgetEventListener(const Ref<WidgetEventListener>& listener) {
    // A listener must keep its `executionType` while it is registered, because
    // `RemoveWidgetEventListener` searches only the group that the current value selects.
    auto& listeners = ListenersOf(listener->executionType).listeners;
    // A listener that was added twice would get each event twice in its queue.
    if (std::ranges::find(listeners, listener) == listeners.end())
        listeners.push_back(listener);
}

void AbstractWidgetPopulator::RemoveWidgetEventListener(const Ref<WidgetEventListener>& listener) {
    std::erase(ListenersOf(listener->executionType).listeners, listener);
}

void AbstractWidgetPopulator::EmitWidgetEvent(const WidgetEventType& eventType, const ListRef& arguments) {
    // Only queues the event. `OnLateUpdate` delivers it to one group before the widgets are updated, and to the other
    // one afterwards.
    for (ListenerGroup& group : widgetEventListeners) {
        for (const Ref<WidgetEventListener>& listener : group.listeners) {
            if (listener->eventType == eventType) {
                listener->events.push_back(arguments);
                // Counts deliveries, not emitted events: if two listeners of a group match, one
                // event adds 2. An event that nobody listens for is dropped.
                ++group.queuedEventCount;
            }
        }
    }
}

void AbstractWidgetPopulator::Describe(Fields<AbstractWidgetPopulator>& fields) {
    fields.Add("model", &AbstractWidgetPopulator::widgetModel)
        .Add("designerData", &AbstractWidgetPopulator::designerData)
        .Add("useParentCallbacks", &AbstractWidgetPopulator::useParentCallbacks)
        .Add("onWidgetDataUpdated", &AbstractWidgetPopulator::onWidgetDataUpdated);
}

void AbstractWidgetPopulator::OnAttached() {
    Node().GetOrAddComponent<WidgetModel>();
}

void AbstractWidgetPopulator::OnCreate() {
    // A model that was set earlier takes precedence over the one on this node.
    if (!widgetModel)
        widgetModel = GetComponent<WidgetModel>();
    // A model that already has a populator keeps it. This one still refreshes the model, but can't
    // be found through it.
    if (widgetModel && !widgetModel->GetPopulator())
        widgetModel->SetPopulator(this);
    AddCallback("invoke", [](const ListRef& arguments) { arguments.Get(0).AsOr(Callback<>()).InvokeIfSet(); });
    // `WriteToData` takes the whole list, because the length of the path varies.
    AddCallback("write_data", &AbstractWidgetPopulator::WriteToData);
    AddCallback("open_url", &AbstractWidgetPopulator::OpenUrl);
}

void AbstractWidgetPopulator::OnLateUpdate() {
    // If a `PRE` handler calls `SetDirty`, the refresh below already includes its change. After a
    // `POST` handler's call, the refresh waits for the next late update.
    DeliverEvents(WidgetEventExecutionType::PRE);
    if (dirty)
        RefreshModels();
    DeliverEvents(WidgetEventExecutionType::POST);
}

void AbstractWidgetPopulator::DropReferences() {
    widgetData = DictionaryRef();
    callbacks.Clear();
    widgetEventListeners = {};
}

void AbstractWidgetPopulator::ThrowWrongArgument(int position, const InvalidCastError& error) const {
    // `position` starts at 0, but the message counts from 1. `typeid(*this)` gives the subclass
    // whose arguments are wrong.
    throw InvalidCastError(Format("{0}: argument {1} of {2}: {3}", Node().Path(), position + 1,
                                  ShortTypeName(typeid(*this)), error.what()));
}

void AbstractWidgetPopulator::DeliverEvents(WidgetEventExecutionType type) {
    ListenerGroup& group = ListenersOf(type);
    const int countBefore = group.queuedEventCount;
    if (countBefore == 0)
        return;
    // Iterates over a copy, because a handler may add or remove listeners, which would invalidate
    // the iterators of `group.listeners`.
    for (const Ref<WidgetEventListener>& listener : std::vector(group.listeners))
        listener->ExecuteEvents();
    // Subtracts only the events that were queued before, because the handlers may have emitted new ones. If this loop
    // has already delivered a new one, the count is too high. This does no harm: the next call may look for events in
    // vain.
    group.queuedEventCount -= countBefore;
}

void AbstractWidgetPopulator::WriteToData(const ListRef& arguments) {
    if (arguments.Count() < 2) {
        Logging::LogError("[WidgetPopulator]-WriteJson Not enough arguments, expects at least 2 arguments. 1 key and 1 "
                          "value.");
        return;
    }
    // The last two arguments are the key and its new value. The others are the path to the dictionary or list that is
    // changed.
    const ListRef steps(std::vector(arguments.begin(), arguments.end() - 2));
    // For the arguments "heroes", 2, "name", "Ann", `steps` is ("heroes", 2), the key is
    // `arguments[2]`, "name", and the value is `arguments[3]`, "Ann". With only two arguments,
    // `steps` is empty.
    const Value container =
        WidgetUtils::TraverseTree(widgetData, WidgetDataPath().AppendToPath(steps), /*nodeInErrors=*/Node());
    const Value key = arguments[steps.Count()];
    const Value value = arguments[steps.Count() + 1];
    // For a key of any other kind, -1 fails the range check below, so a list is never changed
    // through a text key.
    const int index = key.Kind() == ValueKind::Int32 ? key.As<int>() : -1;
    if (container.IsDictionary() && key.IsText()) {
        container.AsDictionary().Set(key.AsText(), value);
    } else if (container.IsList() && index >= 0 && index < container.AsList().Count()) {
        // Only replaces an existing entry. An index equal to the count is an error, so a list
        // can't grow this way.
        container.AsList()[index] = value;
    } else {
        Logging::LogError("[WidgetPopulator]-WriteJson Failed to write to specified path. Args: {0}", arguments);
        return;
    }
    SetDirty();
}

void AbstractWidgetPopulator::OpenUrl(const ListRef& arguments) {
    if (arguments.IsEmpty())
        Logging::LogError("[WidgetPopulator]-OpenUrl Not enough arguments, expects at least 1 arguments. A url to open "
                          "in browser.");
    else if (const auto url = arguments[0].AsOrDefault<std::string>(); !url.empty())
        UrlOpener::Open(url);
}

} // namespace Nuvo
