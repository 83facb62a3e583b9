/*
 * Switches the glow of the HUD's attack warning on and off as enemies approach. `OnStart`
 * subscribes to the realm's marches, activities and sites, and each change leads to
 * `UpdateGlowState`. That method decides between no attacker, one that is still far off, and one
 * that is near enough for the glow. For a distant attacker it schedules itself for the moment when
 * the glow is due.
 */
#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "engine/tween/tweens.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "runtime/fields.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Pellory {
namespace {

/// Makes the HUD's attack warning glow. The glow starts some minutes before the next enemy reaches the player.
class AttackIndicatorController final : public Component {
public:
    static void Describe(Fields<AttackIndicatorController>& fields);

protected:
    void OnStart() override;

private:
    void UpdateGlowState();
    void ScheduleGlowStateUpdate(int64_t updateTime);
    void CancelGlowStateUpdate();
    void ActivateGlow();
    void DeactivateGlow();

    Handle<Image> glowImage;
    float fadeDuration = 1;
    Ease fadeCurve = Ease::InOutSine;

    /// Runs as long as the warning glows.
    Tween glowTween;
    /// Starts the glow later. Null if the warning glows already, or if no enemy is coming.
    Ref<ScheduledCallback> pendingUpdate;
};

constexpr int64_t secondsPerMinute = 60;

} // namespace

void AttackIndicatorController::OnStart() {
    // In a preview of the HUD, the stores don't exist.
    if (AbstractWidgetPopulator::useDesignerData)
        return;
    RealmStore& realm = RealmStore::Instance();
    const ObserverCallback<> update{this, &AttackIndicatorController::UpdateGlowState};
    realm.marches.Observe(update);
    realm.activities.Observe(update);
    realm.userSites.Observe(update);
    // Enemies may already be on their way when the HUD starts, so the first state doesn't wait for
    // a change.
    UpdateGlowState();
}

void AttackIndicatorController::UpdateGlowState() {
    // A callback planned for an earlier state must go first. Otherwise `pendingUpdate` could be
    // overwritten while the old callback is still scheduled.
    CancelGlowStateUpdate();
    const RealmService::Marches attackersByArrival = RealmService::GetAttackers();
    if (attackersByArrival.empty())
        return DeactivateGlow();
    const int64_t glowSeconds = ConfigStore::Config().enemyMarchWarningGlowDuration * secondsPerMinute;
    // Only the front entry counts, so this relies on the list being sorted by arrival. With an
    // arrival at 10000 and a setting of 5 minutes, the glow starts at 10000 - 300 = 9700.
    const int64_t glowStartTime = attackersByArrival.front()->arrivalTime - glowSeconds;
    if (TimeSyncStore::Instance().CurrentServerTimestamp() >= static_cast<double>(glowStartTime))
        return ActivateGlow();
    ScheduleGlowStateUpdate(glowStartTime);
    // The glow may still run for an attacker that is no longer in the list, while the next one is
    // further away.
    DeactivateGlow();
}

void AttackIndicatorController::ScheduleGlowStateUpdate(int64_t updateTime) {
    pendingUpdate = TimerTrackingController::Instance().ScheduleCallback(
        {this, &AttackIndicatorController::UpdateGlowState}, updateTime);
}

void AttackIndicatorController::CancelGlowStateUpdate() {
    if (TimerTrackingController* timers = TimerTrackingController::TryInstance())
        timers->CancelScheduledCallback(std::exchange(pendingUpdate, nullptr));
}

void AttackIndicatorController::ActivateGlow() {
    // Updates also arrive while the warning glows. A restart would make it jump back to alpha 0.
    if (glowTween)
        return;
    glowImage->SetEnabled(true);
    glowImage->SetAlpha(0);
    // A full pulse takes twice `fadeDuration`, once up to alpha 1 and once back to 0.
    glowTween = Tweens::Fade(*glowImage, 1, fadeDuration).WithEase(fadeCurve).WithLoops(Tween::forever, LoopType::Yoyo);
}

void AttackIndicatorController::DeactivateGlow() {
    // The member must be emptied, because `ActivateGlow` returns early as long as it holds a
    // tween.
    std::exchange(glowTween, {}).Kill();
    glowImage->SetEnabled(false);
}

void AttackIndicatorController::Describe(Fields<AttackIndicatorController>& fields) {
    using Self = AttackIndicatorController;
    fields.Add("glow", &Self::glowImage).Add("fadeDuration", &Self::fadeDuration).Add("fadeCurve", &Self::fadeCurve);
}

const Registration attackIndicatorController([](TypeRegistry& types) { types.Add<AttackIndicatorController>(); });

} // namespace Pellory
