#pragma once

#include "runtime/callback_list.h"
#include "runtime/console.h"

namespace Engine {

/// Something that happens, with listeners: `onClick.Add({this, &Menu::Open})`, `onClick.Invoke()`.
/// An equal listener is added once; see `CallbackList` for lifetimes and re-entry.
template <class... Args>
class Event : public CallbackList<void(Args...)> {
public:
    /// Like `Invoke`, but a listener that throws is logged and the others still run.
    void InvokeLogged(Args... args) const {
        this->InvokeSafe([](const std::exception& error, bool) { Console::LogException(error); }, args...);
    }
};

} // namespace Engine
