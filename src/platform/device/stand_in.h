#pragma once

#include "runtime/namespaces.h"

#include <utility>

namespace Engine {

/// Base of the local stand-in `T` for a service of the platform. The program has one of its own, and
/// a new one is current for as long as it lives. Main thread only.
template <class T>
class StandIn {
public:
    StandIn(const StandIn&) = delete;
    StandIn& operator=(const StandIn&) = delete;

    static T& Current() {
        if (!current)
            static T programsOwn;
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
