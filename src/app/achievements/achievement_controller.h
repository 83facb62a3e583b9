#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "runtime/dictionary.h"

namespace Nuvo {

class IAchievementProvider;
struct AchievementConfigAsset;

/// Unlocks the platform's achievements as the player's progress passes their thresholds.
class AchievementController : public SingletonBehaviour<AchievementController> {
public:
    static constexpr int64_t MIN_VALUE = 0;

    static void Describe(Fields<AchievementController>& fields);

    /// Unlocks the achievements that the player reaches with `value`. `onComplete` runs once for each achievement, or
    /// once with false if there are none or the player isn't signed in. If an earlier call for this target has unlocked
    /// something with the same or a greater value, this does nothing, and `onComplete` doesn't run.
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
