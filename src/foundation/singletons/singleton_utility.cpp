#include "foundation/singletons/singleton_utility.h"

#include <algorithm>
#include <vector>

namespace Nuvo {
namespace {

using Singletons = std::vector<Ref<IClearableSingleton>>;

struct Registry {
    Singletons singletons;
    /// These functions reset static variables.
    std::vector<void (*)()> variableResets;
};

/// The registry is never destroyed. Otherwise, it would destroy its singletons when the program ends, and static
/// variables that they need may already be gone by then.
Registry& GetRegistry() {
    static auto* registry = new Registry;
    return *registry;
}

/// Whether the singleton was destroyed. Components can be destroyed without being unregistered.
bool IsGone(const Handle<IClearableSingleton>& singleton) {
    return !singleton;
}

/// Calls a function of all singletons that are registered now, and returns these singletons. It uses a copy of the
/// list, because the called function may register another singleton.
Singletons CallOnAll(void (IClearableSingleton::*function)()) {
    const Singletons singletons = GetRegistry().singletons;
    for (const Ref<IClearableSingleton>& singleton : singletons) {
        if (!IsGone(singleton))
            (*singleton.*function)();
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
    std::vector<void (*)()>& resets = GetRegistry().variableResets;
    if (std::ranges::find(resets, reset) == resets.end())
        resets.push_back(reset);
}

void SingletonUtility::PreSingletonInstancesClearOnly() {
    CallOnAll(&IClearableSingleton::PreSingletonInstanceClear);
}

void SingletonUtility::ClearSingletonInstances() {
    PreSingletonInstancesClearOnly();
    Singletons cleared = CallOnAll(&IClearableSingleton::ClearSingletonInstance);
    // Releases the newest singletons first, because they may need older ones.
    while (!cleared.empty()) {
        UnregisterSingleton(cleared.back());
        cleared.pop_back();
    }
    // Uses a copy of the list, so that these functions can register others.
    for (const auto resetVariable : std::vector(GetRegistry().variableResets))
        resetVariable();
}

void ThrowNoInstance(const std::type_info& type) {
    throw NullReferenceError("There is no instance of " + TypeName(type));
}

} // namespace Nuvo
