#pragma once

#include "foundation/singletons/singleton_utility.h"

namespace Nuvo {

/// The base of a class that derives from a singleton class and replaces it. `Instance` then returns the derived type,
/// as with `class UserStore : public DerivedSingleton<UserStore, BaseUserStore>`.
template <class T, class Base>
class DerivedSingleton : public Base {
public:
    using Base::Base;

    /// Throws `NullReferenceError` if there is no instance of this type.
    static T& Instance() { return RequireInstance(TryInstance()); }

    /// Returns the instance, or null if there is none of type `T`.
    static T* TryInstance() { return dynamic_cast<T*>(Base::TryInstance()); }
};

} // namespace Nuvo
