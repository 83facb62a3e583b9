#pragma once

#include "game/common/toasts/toast_producer.h"
#include "game/realm/records/realm_key.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct EncounterReport;
struct March;

/// Shows toasts about marches that concern the player or the crew.
class RealmToastProducer : public AbstractToastProducer {
public:
    /// How old a departure or an arrival can be, in seconds, to still cause a toast.
    static constexpr int MAX_TOAST_DELAY = 10;

    void StartProducing() override;

private:
    void ProduceToastForMarch(const Dictionary<RealmKey, Ref<March>>& diff);
};

/// Shows a toast when enemies attack one of the player's sites. There is only one toast until no enemies are left.
class IncomingAttackToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    void OnPotentialIncomingAttackUpdate();

    /// Whether a toast has warned the player of the current attackers. Becomes false when there are no attackers any
    /// more.
    bool hasWarned = false;
};

/// Shows a toast when a stored report of a rally changes, and then says that the leader has called the rally off. But
/// `RealmActivityReportStore` never replaces a report, so players only learn this from the notice about the report.
class EncounterToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    void ProduceToastForEncounterReports(const Dictionary<int64_t, Ref<EncounterReport>>& diff);
};

} // namespace Pellory
