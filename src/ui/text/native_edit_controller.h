#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/value.h"
#include "ui/text/native_edit_bridge.h"

namespace Nuvo {

class AbstractNativeComponent;

/// Owns the connection to the plugin for native controls. It gives each native component an id, and passes the messages
/// between the components and the plugin.
class NativeEditController final : public SingletonBehaviour<NativeEditController> {
public:
    explicit NativeEditController(Ref<NativeEditBridge> bridge = New<DummyNativeEditBridge>())
        : bridge(std::move(bridge)) {}

    bool CreatesControls() const { return bridge->CreatesControls(); }

    /// Adds a component and returns its id. Ids begin at 1, and are never reused.
    int Register(Handle<AbstractNativeComponent> receiver);
    void RemoveReceiver(int id) { receivers.Remove(id); }
    /// Returns the component with this id, which the plugin's messages contain as "senderId". Returns null if the id is
    /// unknown.
    Handle<AbstractNativeComponent> GetReceiver(int senderId) const;

    /// Adds "senderId" to the message, sends it to the plugin for native controls, and returns the plugin's result.
    /// Returns null if the plugin gives no result.
    Value UpdateNativeEdit(int senderId, const DictionaryRef& message);
    /// Passes a message from the plugin for native controls to the component that it is about. Ignores an empty text,
    /// and throws if `msgJson` isn't a JSON object.
    void OnNativeEditUpdate(const std::string& msgJson);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Ref<NativeEditBridge> bridge;
    int currentReceiverId = 0;
    Dictionary<int, Handle<AbstractNativeComponent>> receivers;
};

} // namespace Nuvo
