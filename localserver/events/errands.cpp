#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "runtime/format.h"
#include "runtime/sort.h"

#include <algorithm>

// Errands come from two pools, "city" and "clan". Only players in a crew get errands from "clan".
// `data/server/errands.json` lists the errands that each pool offers in turn.

namespace LocalServer {
namespace {

constexpr const char* errandsKey = "duration_quests";
constexpr const char* errandsUnfolding = "DURATION_QUEST";

/// An errand counts as finished this many seconds early, and new errands are offered this much earlier. The client
/// knows the time only to a second, so it may make its calls a little too early.
constexpr int secondsClientMayBeEarly = 2;
constexpr int refreshSeconds = 300;
constexpr size_t maxErrands = 4;
constexpr int maxRunningErrands = 2;
constexpr int maxVideoRefreshes = 3;

struct Pool {
    /// The name of this pool of errands, such as "city". In answers, the members about the pool begin with this name,
    /// such as "city_quests".
    std::string name;
    int questType;
};

const Pool cityPool{"city", 6};
const Pool crewPool{"clan", 7};

ListRef ErrandsOf(const Player& player, const Pool& pool) {
    return ListAt(player.Rows(errandsKey), pool.name + "_quests");
}

DictionaryRef RefreshStatusOf(const Player& player, const Pool& pool) {
    return DictionaryAt(player.Rows(errandsKey), pool.name + "_quest_update");
}

bool IsRunning(const Value& errand) {
    return !errand.Get("start_date").IsNull();
}

/// Creates the next errand for the player. The errands of the pool's list follow one another, and after the last one
/// the first one comes again.
DictionaryRef NextErrand(const Player& player, const Pool& pool) {
    const int id = player.state.NextNumber("errand");
    const int turn = player.state.NextNumber(Format("{0}_errand_{1}", pool.name, player.Id()));
    const ListRef errandsOfPool = World::Setting("errands").Get(pool.name).AsList();
    const DictionaryRef errand = errandsOfPool[turn % errandsOfPool.Count()].DeepClone().AsDictionary();
    errand["id"] = id;
    errand["quest_type"] = pool.questType;
    errand["sort_rank"] = id;
    errand["last_update"] = player.Now();
    return errand;
}

/// Replaces all errands that the player has not started. The new ones differ from each other and from those that are
/// running.
void ReplaceOffers(const Player& player, const Pool& pool) {
    const ListRef errands = ErrandsOf(player, pool);
    std::erase_if(errands.Items(), [](const Value& errand) { return !IsRunning(errand); });
    // This ends, because each pool has more than `maxErrands` different errands.
    while (errands.Items().size() < maxErrands) {
        const DictionaryRef newErrand = NextErrand(player, pool);
        const auto isSame = [&](const Value& errand) { return errand.Get("quest_id") == newErrand["quest_id"]; };
        if (std::ranges::none_of(errands, isSame))
            errands.Add(newErrand);
    }
}

bool IsPoolUnlocked(const Player& player, const Pool& pool) {
    return IsUnfolded(player, errandsUnfolding) && (&pool == &cityPool || CrewIdOf(player));
}

/// Updates the members that describe the pool to clients, such as its limits.
void UpdatePoolInfoForClients(const Player& player, const Pool& pool) {
    const DictionaryRef refreshStatus = RefreshStatusOf(player, pool);
    const DictionaryRef errandData = player.Rows(errandsKey);
    errandData[pool.name + "_quest_total_slots"] = maxRunningErrands;
    errandData[pool.name + "_quest_total_ad_refreshes"] = maxVideoRefreshes;
    refreshStatus["quest_type"] = pool.questType;
    refreshStatus["duration"] = refreshSeconds;
    refreshStatus["unlocked"] = IsPoolUnlocked(player, pool);
}

void RefreshIfDue(const Player& player, const Pool& pool) {
    UpdatePoolInfoForClients(player, pool); // Clients need this even if there are no new errands.
    const DictionaryRef refreshStatus = RefreshStatusOf(player, pool);
    const bool isDue =
        player.Now() + secondsClientMayBeEarly >= refreshStatus.Get("next_refresh").AsOrDefault<int64_t>();
    if (!IsPoolUnlocked(player, pool) || !isDue)
        return;
    refreshStatus["next_refresh"] = player.Now() + refreshSeconds;
    refreshStatus["ad_refresh_count"] = 0;
    ReplaceOffers(player, pool);
}

void AnswerWithErrands(Call& call, const Player& player) {
    const DictionaryRef errandData = player.Rows(errandsKey);
    errandData["last_updated"] = player.Now();
    call.answer[errandsKey] = errandData;
}

void RequirePoolUnlocked(const Player& player, const Pool& pool) {
    if (!IsPoolUnlocked(player, pool))
        throw Refusal(
            &pool == &crewPool && !CrewIdOf(player)
                ? "Join a Crew to run these errands."
                : "You haven't unlocked errands yet. You'll get them soon after your Living Room reaches level 2.");
}

/// Returns the errand whose id is in the call. Refuses the call if `errands` doesn't contain it.
std::vector<Value>::iterator RequireErrand(const Call& call, std::vector<Value>& errands) {
    const auto found = std::ranges::find(errands, Value(call.Int("quest_instance_id")),
                                         [](const Value& errand) { return errand.Get("id"); });
    if (found == errands.end())
        throw Refusal("This errand is no longer available. Choose another errand.");
    return found;
}

void StartErrand(Call& call, const Player& player, const Pool& pool) {
    RequirePoolUnlocked(player, pool);
    std::vector<Value>& errands = ErrandsOf(player, pool).Items();
    const DictionaryRef errand = RequireErrand(call, errands)->AsDictionary();
    // Leaves the errand as it is if it is already running. This happens when a client has lost the answer and repeats
    // the call.
    if (!IsRunning(errand)) {
        if (std::ranges::count_if(errands, IsRunning) >= maxRunningErrands)
            throw Refusal(Format(
                "You can only run {0} errands at the same time. Wait until one is finished, and collect its reward.",
                maxRunningErrands));
        errand["start_date"] = player.Now();
        errand["completion_date"] = player.Now() + errand.At("duration").As<int>();
        errand["last_update"] = player.Now();
        // Puts the errand that ends next first, because the client's timer menu shows only the first running errand.
        SortBy(errands, [](const Value& errandInList) { return errandInList.Get("completion_date").AsOr(INT64_MAX); });
    }
    AnswerWithErrands(call, player);
}

void CollectReward(Call& call, const Player& player, const Pool& pool) {
    RequirePoolUnlocked(player, pool);
    std::vector<Value>& errands = ErrandsOf(player, pool).Items();
    const auto errand = RequireErrand(call, errands);
    if (!IsRunning(*errand) || player.Now() + secondsClientMayBeEarly < errand->Get("completion_date").As<int64_t>())
        throw Refusal("You can collect this reward when the errand is finished.");
    call.answer["collected_rewards"] = GrantAll(player, errand->Get("rewards"));
    errands.erase(errand);
    AnswerWithErrands(call, player);
}

void RefreshWithVideo(Call& call, const Player& player, const Pool& pool) {
    RequirePoolUnlocked(player, pool);
    const DictionaryRef refreshStatus = RefreshStatusOf(player, pool);
    const int usedRefreshes = refreshStatus.Get("ad_refresh_count").AsOrDefault<int>();
    if (usedRefreshes >= maxVideoRefreshes)
        throw Refusal("You can't get more errands by watching videos now. You'll get new errands in a few minutes.");
    refreshStatus["ad_refresh_count"] = usedRefreshes + 1;
    ReplaceOffers(player, pool);
    AnswerWithErrands(call, player);
}

/// Adds the calls of a pool. The handlers keep a reference to `pool`, so it must outlive them.
void AddCallsOfPool(Game& game, const Pool& pool) {
    const auto addCall = [&](const std::string& path, void (*handler)(Call&, const Player&, const Pool&)) {
        game.AddCall("game/duration_quests/" + path, [&pool, handler](Call& call, const Player& player) {
            RefreshIfDue(player, pool);
            handler(call, player, pool);
        });
    };
    addCall("get_" + pool.name + "_quests/",
            [](Call& call, const Player& player, const Pool&) { AnswerWithErrands(call, player); });
    addCall("start_" + pool.name + "_quest/", StartErrand);
    addCall("collect_" + pool.name + "_quest/", CollectReward);
    addCall("refresh_" + pool.name + "_quests_with_rewarded_video/", RefreshWithVideo);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = errandsKey, .isInGameState = false});
    game.AddCall("game/duration_quests/get_quests/", [](Call& call, const Player& player) {
        RefreshIfDue(player, cityPool);
        RefreshIfDue(player, crewPool);
        AnswerWithErrands(call, player);
    });
    AddCallsOfPool(game, cityPool);
    AddCallsOfPool(game, crewPool);
});

} // namespace
} // namespace LocalServer
