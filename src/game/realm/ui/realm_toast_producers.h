#pragma once

#include "game/common/toasts/toast_producer.h"
#include "game/realm/records/realm_key.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct EncounterReport;
struct March;

/// Announces what other players' marches do to the player and the group.
class RealmToastProducer : public AbstractToastProducer {
public:
    /// After this many seconds, a departure or an arrival is no longer news.
    static constexpr int MAX_TOAST_DELAY = 10;

    void StartProducing() override;

private:
    void ProduceToastForMarch(const Dictionary<RealmKey, Ref<March>>& diff);
};

/// One toast stands for all enemies who are after the player at a time.
class IncomingAttackToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    void OnPotentialIncomingAttackUpdate();

    /// Whether the toast for those who are there has been shown.
    bool hasWarned = false;
};

/// Announces a rally whose report says that it was withdrawn.
class EncounterToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    void ProduceToastForEncounterReports(const Dictionary<int64_t, Ref<EncounterReport>>& diff);
};

} // namespace Pellory
