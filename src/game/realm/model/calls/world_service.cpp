#include "game/realm/model/calls/world_service.h"

#include "engine/frame/routine.h"
#include "game/boot/pellory_application.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/world_state_packet.h"

namespace Pellory {
namespace {

/// Returns a failure callback that requests the game state if the server has refused the call, because the client's
/// objects may then be out of date. After that, it runs `failure`.
WorldService::Failure CatchUpAndThen(const WorldService::Failure& failure) {
    return [failure](const Value& answer, const std::string& message) {
        PelloryApplication::CatchUpAfterRefusal(answer);
        failure(answer, message);
    };
}

/// Asks the server for a site again and again, until an answer contains one or the search isn't needed any more.
class SiteSearch : public Object {
public:
    static inline Ref<SiteSearch> current;

    SiteSearch(SiteFilter filter, WorldService::SiteFoundCallback success, WorldService::SearchFailedCallback failure,
               const ExponentialBackoff& backOff)
        : filter(std::move(filter)), success(std::move(success)), failure(std::move(failure)), backOff(backOff) {}

    void Start() { RunningRoutine::Start(this, WaitAndAsk()); }

private:
    /// False if this search has ended or was replaced, or if the owner of `success` has been destroyed.
    bool IsStillNeeded() const { return current.Get() == this && !success.IsOrphaned(); }

    Routine WaitAndAsk() {
        if (backOff.Current() > 0)
            co_await RealSeconds(backOff.Current());
        if (IsStillNeeded())
            WorldAPI::FindSite(filter, {this, &SiteSearch::OnAnswer}, {this, &SiteSearch::OnFailure},
                               /*retry=*/false);
    }

    void OnAnswer(const Ref<WorldStatePacketWrapper>& packet) {
        if (!IsStillNeeded())
            return;
        if (!packet || !packet->worldState || packet->worldState->sites.IsEmpty()) {
            TryAgain();
            return;
        }
        current = nullptr;
        success.InvokeIfSet(packet);
    }

    void OnFailure(const Value& data, const std::string& message) {
        if (!IsStillNeeded())
            return;
        TryAgain();
        failure.InvokeIfSet(data, message);
    }

    void TryAgain() {
        backOff.MoveNext();
        Start();
    }

    const SiteFilter filter;
    const WorldService::SiteFoundCallback success;
    const WorldService::SearchFailedCallback failure;
    ExponentialBackoff backOff;
};

const ResetOnRestart resetSearch([] { SiteSearch::current = nullptr; });

} // namespace

void WorldService::SendUserReusableMarch(const std::vector<int64_t>& heroTypes, const MarchOrder& order,
                                         std::optional<uint64_t> rallyDuration, MarchSuccess success, Failure failure) {
    WorldAPI::SendUserReusableMarch(heroTypes, order, rallyDuration, success, CatchUpAndThen(failure), /*retry=*/false);
}

void WorldService::MoveUserReusableMarch(MarchType marchType, int64_t marchId, int sourceX, int sourceY, int sourceZ,
                                         const MarchOrder& order, MarchSuccess success, Failure failure) {
    WorldAPI::MoveUserReusableMarch(marchType, marchId, sourceX, sourceY, sourceZ, order, success,
                                    CatchUpAndThen(failure),
                                    /*retry=*/false);
}

void WorldService::RecallUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure) {
    WorldAPI::RecallUserMarch(marchType, marchId, success, CatchUpAndThen(failure), /*retry=*/true);
}

void WorldService::CancelUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure) {
    WorldAPI::CancelUserMarch(marchType, marchId, success, CatchUpAndThen(failure), /*retry=*/true);
}

void WorldService::SendbackOtherUserMarch(MarchType marchType, int64_t marchId, Success success, Failure failure) {
    WorldAPI::SendbackOtherUserMarch(marchType, marchId, success, CatchUpAndThen(failure), /*retry=*/true);
}

void WorldService::RefreshWorldState(const Ref<ObservableObject<bool>>& isAnswered, const Ref<RealmObject>& target,
                                     int x, int y) {
    // If the store already has the target, there is no answer to wait for, and `isAnswered` stays as it is.
    if (target)
        return;
    isAnswered->SetVal(false);
    const auto finish = [isAnswered](const auto&...) { isAnswered->SetVal(true); };
    WorldAPI::GetWorldStateByCoordinates(x, y, /*includeFutureObjects=*/false, finish, finish, /*retry=*/true);
}

void WorldService::FindSiteWithBackOff(const SiteFilter& filter, SiteFoundCallback success,
                                       SearchFailedCallback failure, const ExponentialBackoff& backOff) {
    SiteSearch::current = New<SiteSearch>(filter, std::move(success), std::move(failure), backOff);
    SiteSearch::current->Start();
}

bool WorldService::CanUserShield() {
    return RealmStore::Instance().UserCitySite() != nullptr;
}

} // namespace Pellory
