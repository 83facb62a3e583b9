#pragma once

#include "runtime/callback_list.h"
#include "runtime/console.h"

namespace Engine {

/// An event to which listeners can be added: `onClick.Add({this, &Menu::Open})`. `onClick.Invoke()` calls them. Adding
/// an equal listener again does nothing. As in every `CallbackList`, an event does not keep the owners of its listeners
/// alive, and listeners may change the event while they are called.
template <class... Args>
class Event : public CallbackList<void(Args...)> {
public:
    /// Like `Invoke`, but if a listener throws, the error is logged and the other listeners are still called.
    void InvokeAndLogErrors(Args... args) const {
        this->InvokeSafe([](const std::exception& error, bool) { Console::LogException(error); }, args...);
    }
};

} // namespace Engine
