#include "game/realm/ui/realm_toast_producers.h"

#include "app/base_application.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/stores/time_sync_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/realm_toast_rules.h"
#include "game/reports/model/realm_activity_report_store.h"

namespace Pellory {
namespace {

void ShowIfSet(const std::optional<RealmToast>& toast) {
    if (toast)
        PelloryToastManager::Instance().ShowToastToPlayer(toast->type, toast->arguments, /*additionalWidgetData=*/{});
}

bool IsOldNews(const March& march) {
    const double oldestNews = TimeSyncStore::Instance().CurrentServerTimestamp() - RealmToastProducer::MAX_TOAST_DELAY;
    const bool hasSetOutLongAgo = march.IsOutbound() && march.sourceTime < oldestNews;
    const bool hasArrivedLongAgo = march.IsStationing() && march.destinationTime < oldestNews;
    return hasSetOutLongAgo || hasArrivedLongAgo;
}

} // namespace

void RealmToastProducer::StartProducing() {
    observations.ObserveDiff(RealmStore::Instance().marches, {this, &RealmToastProducer::ProduceToastForMarch});
}

void RealmToastProducer::ProduceToastForMarch(const Dictionary<RealmKey, Ref<March>>& diff) {
    if (!BaseApplication::Instance().LoginCompleted())
        return;
    for (const auto& [key, previousRecord] : diff) {
        const Ref<March> march = RealmStore::Instance().marches.Get(key);
        if (!march)
            continue;
        // These marches have all changed at the same time. If one of them set out or arrived too long ago, the client
        // is only catching up with old changes, and the remaining marches get no toast either.
        if (IsOldNews(*march))
            return;
        ShowIfSet(RealmToastRules::ForMarch(*march, previousRecord));
    }
}

void IncomingAttackToastProducer::StartProducing() {
    RealmStore& store = RealmStore::Instance();
    const ObserverCallback<> update{this, &IncomingAttackToastProducer::OnPotentialIncomingAttackUpdate};
    observations.Observe(store.marches, update);
    observations.Observe(store.activities, update);
    observations.Observe(store.userSites, update);
}

void IncomingAttackToastProducer::OnPotentialIncomingAttackUpdate() {
    const RealmService::Marches enemies = RealmService::GetAttackers();
    if (enemies.empty() && hasWarned) {
        hasWarned = false;
        // The warning is out of date now, so the toast manager can go on to the next toasts.
        PelloryToastManager::Instance().DisplayNextToastType();
    }
    // Warns the player once, about the first enemy for whom `ForIncomingAttack` returns a toast. It returns none for an
    // enemy who attacks an idle hero.
    for (size_t i = 0; i < enemies.size() && !hasWarned; ++i) {
        const std::optional<RealmToast> toast = RealmToastRules::ForIncomingAttack(*enemies[i]);
        hasWarned = toast.has_value();
        ShowIfSet(toast);
    }
}

void EncounterToastProducer::StartProducing() {
    observations.ObserveDiff(RealmActivityReportStore::Instance().encounterReportsByInstanceId,
                             {this, &EncounterToastProducer::ProduceToastForEncounterReports});
}

void EncounterToastProducer::ProduceToastForEncounterReports(const Dictionary<int64_t, Ref<EncounterReport>>& diff) {
    if (!BaseApplication::Instance().LoginCompleted())
        return;
    for (const auto& [id, previousReport] : diff) {
        const Ref<EncounterReport> report = RealmActivityReportStore::Instance().encounterReportsByInstanceId.Get(id);
        if (previousReport && !previousReport->completed && report && report->completed)
            ShowIfSet(RealmToastRules::ForCompletedEncounter(*report));
    }
}

} // namespace Pellory
