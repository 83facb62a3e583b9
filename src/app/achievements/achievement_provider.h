#pragma once

#include "runtime/callback.h"

namespace Nuvo {

struct AchievementData;

/// The achievement service of one platform. Each callback receives true if the operation succeeded.
class IAchievementProvider {
public:
    virtual ~IAchievementProvider() = default;

    virtual void Initialize(Completion<void(bool)> onReady) = 0;
    virtual void Unlock(const AchievementData& achievement, Completion<void(bool)> onComplete) = 0;
};

/// Unlocks achievements in Android's games service. `Initialize` signs the player in there.
class GoogleAchievementProvider : public Object, public IAchievementProvider {
public:
    void Initialize(Completion<void(bool)> onReady) override;
    void Unlock(const AchievementData& achievement, Completion<void(bool)> onComplete) override;
};

/// A provider for platforms without an achievement service. It does nothing and always reports success.
class DefaultAchievementProvider : public Object, public IAchievementProvider {
public:
    void Initialize(Completion<void(bool)> onReady) override { onReady(true); }
    void Unlock(const AchievementData&, Completion<void(bool)> onComplete) override { onComplete(true); }
};

} // namespace Nuvo
