#pragma once

#include "observation/transactional.h"

#include <vector>

namespace Nuvo {

/// Begins and commits its members together, in the order they joined. Aggregates nest.
/// It does not own its members, and forgets those that are gone.
class AggregatedTransactional : public Object, public ITransactional {
public:
    template <std::derived_from<ITransactional>... Members>
    explicit AggregatedTransactional(Members&... trxs) {
        AddAll(trxs...);
    }
    AggregatedTransactional(const AggregatedTransactional&) = delete;
    AggregatedTransactional& operator=(const AggregatedTransactional&) = delete;

    /// A member added while the aggregate is open is begun at once. Returns whether this
    /// aggregate now holds a transaction of the member's.
    bool Add(ITransactional& trx);

    template <class... Members>
    void AddAll(Members&... trxs) {
        (Add(trxs), ...);
    }

    bool BeginTransaction() override;

    /// Commits the members that it opened. When one throws, the aggregate stays open and a later
    /// commit finishes the rest.
    void CommitTransaction(bool fake = false) override;

    /// The number of commits, whether or not anything changed. It rises after the last member's.
    uint32_t TransactionCount() const { return transactionCount; }

private:
    struct Member {
        Handle<ITransactional> trx;
        bool openedHere = false;

        void Begin();
    };

    Member& FindOrAppend(ITransactional& trx);
    void CommitMember(size_t index, bool fake);

    std::vector<Member> members;
    bool inTrx = false;
    uint32_t transactionCount = 0;
};

} // namespace Nuvo
