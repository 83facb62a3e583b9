#include "foundation/singletons/singleton_utility.h"

#include <algorithm>
#include <vector>

namespace Nuvo {
namespace {

using Singletons = std::vector<Ref<IClearableSingleton>>;

struct Registry {
    Singletons singletons;
    std::vector<void (*)()> resets;
};

/// Never destroyed: at exit the singletons would outlive statics that they depend on.
Registry& GetRegistry() {
    static auto* registry = new Registry;
    return *registry;
}

/// True also for a component that was destroyed without unregistering.
bool IsGone(const Handle<IClearableSingleton>& singleton) {
    return !singleton;
}

/// Walks a copy, since merely asking for a scene singleton may register it. Returns that copy.
Singletons CallOnAll(void (IClearableSingleton::*hook)()) {
    const Singletons singletons = GetRegistry().singletons;
    for (const Ref<IClearableSingleton>& singleton : singletons) {
        if (!IsGone(singleton))
            (*singleton.*hook)();
    }
    return singletons;
}

} // namespace

void SingletonUtility::RegisterSingleton(const Ref<IClearableSingleton>& singleton) {
    Singletons& singletons = GetRegistry().singletons;
    if (singleton && std::ranges::find(singletons, singleton) == singletons.end())
        singletons.push_back(singleton);
}

void SingletonUtility::UnregisterSingleton(const Ref<IClearableSingleton>& singleton) {
    std::erase(GetRegistry().singletons, singleton);
}

void SingletonUtility::RegisterReset(void (*reset)()) {
    std::vector<void (*)()>& resets = GetRegistry().resets;
    if (std::ranges::find(resets, reset) == resets.end())
        resets.push_back(reset);
}

void SingletonUtility::PreSingletonInstancesClearOnly() {
    CallOnAll(&IClearableSingleton::PreSingletonInstanceClear);
}

void SingletonUtility::ClearSingletonInstances() {
    PreSingletonInstancesClearOnly();
    // The newest goes first, as it may stand on the older ones.
    for (Singletons cleared = CallOnAll(&IClearableSingleton::ClearSingletonInstance); !cleared.empty();
         cleared.pop_back())
        UnregisterSingleton(cleared.back());
    for (const auto reset : std::vector(GetRegistry().resets))
        reset();
}

void ThrowNoInstance(const std::type_info& type) {
    throw NullReferenceError("There is no instance of " + TypeName(type));
}

} // namespace Nuvo
