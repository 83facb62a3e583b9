#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/dictionary.h"

namespace Nuvo {

class IAchievementProvider;
struct AchievementConfigAsset;

/// Unlocks achievements in the platform's achievement service as the player's progress reaches their required values.
class AchievementController : public SingletonBehaviour<AchievementController> {
public:
    static constexpr int64_t MIN_VALUE = 0;

    static void Describe(Fields<AchievementController>& fields);

    /// Unlocks the achievements for `achievementTarget` that the player reaches with `value`. `onComplete` runs for
    /// each of them, with true if it was unlocked. If there are none, or if the player isn't signed in, `onComplete`
    /// runs once with false. It doesn't run at all if an earlier call has already unlocked achievements for this or a
    /// greater value.
    void TryUnlock(const std::string& achievementTarget, int64_t value, Completion<void(bool)> onComplete = {});

    Ref<AchievementConfigAsset> config;

protected:
    void OnStart() override;

private:
    void OnProviderReady(bool ready) { isInitialized = ready && config; }

    Ref<IAchievementProvider> provider;
    bool isInitialized = false;
    Dictionary<std::string, int64_t> targetValueLastChecked;
};

} // namespace Nuvo
