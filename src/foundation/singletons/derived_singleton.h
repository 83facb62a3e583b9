#pragma once

#include "foundation/singletons/singleton_utility.h"

namespace Nuvo {

/// For a class that takes the place of a singleton it derives from, so that `Instance` has its own
/// type: `class UserStore : public DerivedSingleton<UserStore, BaseUserStore>`.
template <class T, class Base>
class DerivedSingleton : public Base {
public:
    using Base::Base;

    /// Throws `NullReferenceError` when there is none.
    static T& Instance() { return RequireInstance(TryInstance()); }

    /// Null also when the base's instance is no `T`.
    static T* TryInstance() { return dynamic_cast<T*>(Base::TryInstance()); }
};

} // namespace Nuvo
