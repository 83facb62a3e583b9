#pragma once

#include "net/base_api.h"

namespace Pellory {

struct AlliesPacket;
struct Ally;
struct AllyRefundInfo;
struct AllyUpdatePacket;

/// The server calls about allies. Costs are amounts of the resource `AllyService::ALLY_RESOURCE_TYPE`.
class AllyAPI : public BaseAPI {
public:
    static void GetAllyStatsInfo(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
    static void GetOfferedAllies(int allyUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                 bool retry);
    /// Requests the allies that the player has hired.
    static void GetAllies(RemoteSuccessCallback<Ref<AlliesPacket>> success, RemoteFailureCallback<> failure,
                          bool retry);
    static void GetAlly(int allyUserId, int allyId, RemoteSuccessCallback<Ref<Ally>> success,
                        RemoteFailureCallback<> failure, bool retry);
    static void SearchAllies(int64_t maxCost, int64_t minCost, RemoteSuccessCallback<Ref<AlliesPacket>> success,
                             RemoteFailureCallback<> failure, bool retry);
    static void SearchAlliesByUsername(const std::string& allyUsername,
                                       RemoteSuccessCallback<Ref<AlliesPacket>> success,
                                       RemoteFailureCallback<> failure, bool retry);
    /// Hires an ally. If the server refuses the call, its answer can be read as an `AllyUpdateFailurePacket`.
    static void BuyAlly(int allyUserId, int allyId, int64_t expectedCost,
                        RemoteSuccessCallback<Ref<AllyUpdatePacket>> success, RemoteFailureCallback<> failure,
                        bool retry);
    static void GetDropAllyRefund(int allyUserId, int allyId, RemoteSuccessCallback<Ref<AllyRefundInfo>> success,
                                  RemoteFailureCallback<> failure, bool retry);
    static void DropAlly(int allyUserId, int allyId, RemoteSuccessCallback<Ref<AllyUpdatePacket>> success,
                         RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
