#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/value.h"
#include "ui/text/native_edit_bridge.h"

namespace Nuvo {

class AbstractNativeComponent;

/// Owns the bridge, numbers the native components and carries messages between them and the plugin.
class NativeEditController final : public SingletonBehaviour<NativeEditController> {
public:
    explicit NativeEditController(Ref<NativeEditBridge> bridge = New<DummyNativeEditBridge>())
        : bridge(std::move(bridge)) {}

    bool CreatesControls() const { return bridge->CreatesControls(); }

    /// Ids count from 1 and are never reused.
    int Register(Handle<AbstractNativeComponent> receiver);
    void RemoveReceiver(int id) { receivers.Remove(id); }
    /// Null for an unknown id.
    Handle<AbstractNativeComponent> GetReceiver(int senderId) const;

    /// Adds "senderId" to the message and sends it. Gives the plugin's answer, or null.
    Value UpdateNativeEdit(int senderId, const ValueDictionary& message);
    /// Where the plugin's messages come in. Throws for a text that is no JSON object.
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
