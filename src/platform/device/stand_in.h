#pragma once

#include "runtime/namespaces.h"

#include <utility>

namespace Engine {

/// The base of local stand-ins for the services of a phone, such as push messages. `Current` returns the program's own
/// stand-in. If a test creates another `T`, that one replaces it for as long as it exists. Only for the main thread.
template <class T>
class StandIn {
public:
    StandIn(const StandIn&) = delete;
    StandIn& operator=(const StandIn&) = delete;

    static T& Current() {
        if (!current) {
            // Its constructor makes it the current service.
            static T defaultService;
        }
        return static_cast<T&>(*current);
    }

protected:
    StandIn() : previous(std::exchange(current, this)) {}
    ~StandIn() { current = previous; }

private:
    static inline StandIn* current = nullptr;
    StandIn* previous;
};

} // namespace Engine
