#include "ui/text/native_edit_controller.h"

#include "foundation/logging/logging.h"
#include "runtime/json.h"
#include "ui/text/abstract_native_component.h"

namespace Nuvo {

int NativeEditController::Register(Handle<AbstractNativeComponent> receiver) {
    receivers.Set(++currentReceiverId, std::move(receiver));
    return currentReceiverId;
}

Handle<AbstractNativeComponent> NativeEditController::GetReceiver(int senderId) const {
    return receivers.Get(senderId);
}

Value NativeEditController::UpdateNativeEdit(int senderId, const DictionaryRef& message) {
    message.Set("senderId", senderId);
    const std::optional<std::string> answer = bridge->UpdateNativeEdit(senderId, Json::Write(message));
    return answer ? Json::Parse(*answer) : Value();
}

void NativeEditController::OnNativeEditUpdate(const std::string& msgJson) {
    if (msgJson.empty())
        return;
    const DictionaryRef message = Json::Parse(msgJson).AsDictionary();
    // The native control sends the id that `Register` has given to its component.
    const Value* senderId = message.Find("senderId");
    if (!senderId)
        return Logging::Log("{0}: Received message without sender id", Logging::GetLogPrefix(this));
    if (const Handle<AbstractNativeComponent> receiver = GetReceiver(senderId->As<int>()))
        receiver->OnNativeEditUpdate(message);
    else
        Logging::Log("{0}: Couldn't find receiver {1}", Logging::GetLogPrefix(this), *senderId);
}

void NativeEditController::OnCreate() {
    bridge->InitNativeEdit(Name());
    SetInstance(this);
}

void NativeEditController::OnDestroy() {
    SingletonBehaviour::OnDestroy();
    bridge->CloseNativeEdit();
}

} // namespace Nuvo
