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
constexpr const char* unfolding = "DURATION_QUEST";

/// An errand counts as finished this many seconds early, and new errands are offered this much earlier. The client
/// knows the time only to a second, so it may make its calls a little too early.
constexpr int graceSeconds = 2;
constexpr int refreshSeconds = 300;
constexpr size_t offerSize = 4;
constexpr int slots = 2;
constexpr int videos = 3;

struct Pool {
    /// The name of this pool of errands, such as "city". In answers, the members about the pool begin with this name,
    /// such as "city_quests".
    std::string name;
    int questType;
};

const Pool city{"city", 6};
const Pool clan{"clan", 7};

ValueList QuestsOf(const Player& player, const Pool& pool) {
    return ListAt(player.Rows(errandsKey), pool.name + "_quests");
}

ValueDictionary UpdateOf(const Player& player, const Pool& pool) {
    return DictionaryAt(player.Rows(errandsKey), pool.name + "_quest_update");
}

bool IsRunning(const Value& errand) {
    return !errand.Get("start_date").IsNull();
}

/// Creates the next errand for the player. The errands of the pool's list follow one another, and after the last one
/// the first one comes again.
ValueDictionary NextErrand(const Player& player, const Pool& pool) {
    const int id = player.state.NextId("errand");
    const int turn = player.state.NextId(Format("{0}_errand_{1}", pool.name, player.Id()));
    const ValueList all = World::Setting("errands").Get(pool.name).AsList();
    const ValueDictionary errand = all[turn % all.Count()].DeepClone().AsDictionary();
    errand["id"] = id;
    errand["quest_type"] = pool.questType;
    errand["sort_rank"] = id;
    errand["last_update"] = player.Now();
    return errand;
}

/// Replaces all errands that the player has not started. The new ones differ from each other and from those that are
/// running.
void RenewOffer(const Player& player, const Pool& pool) {
    const ValueList errands = QuestsOf(player, pool);
    std::erase_if(errands.Items(), [](const Value& errand) { return !IsRunning(errand); });
    while (errands.Items().size() < offerSize) {
        const ValueDictionary next = NextErrand(player, pool);
        if (std::ranges::none_of(errands,
                                 [&](const Value& errand) { return errand.Get("quest_id") == next["quest_id"]; }))
            errands.Add(next);
    }
}

bool IsOpen(const Player& player, const Pool& pool) {
    return IsUnfolded(player, unfolding) && (&pool == &city || CrewIdOf(player));
}

void BringUpToDate(const Player& player, const Pool& pool) {
    const ValueDictionary update = UpdateOf(player, pool);
    const ValueDictionary packet = player.Rows(errandsKey);
    packet[pool.name + "_quest_total_slots"] = slots;
    packet[pool.name + "_quest_total_ad_refreshes"] = videos;
    update["quest_type"] = pool.questType;
    update["duration"] = refreshSeconds;
    update["unlocked"] = IsOpen(player, pool);
    if (!IsOpen(player, pool) || player.Now() + graceSeconds < update.Get("next_refresh").AsOr<int64_t>())
        return;
    update["next_refresh"] = player.Now() + refreshSeconds;
    update["ad_refresh_count"] = 0;
    RenewOffer(player, pool);
}

void Answer(Call& call, const Player& player) {
    const ValueDictionary packet = player.Rows(errandsKey);
    packet["last_updated"] = player.Now();
    call.answer[errandsKey] = packet;
}

void RequireOpen(const Player& player, const Pool& pool) {
    if (!IsOpen(player, pool))
        throw Refusal(
            &pool == &clan && !CrewIdOf(player)
                ? "Join a Crew to run these errands."
                : "You haven't unlocked errands yet. You'll get them soon after your Living Room reaches level 2.");
}

/// Returns the errand whose id is in the call. Refuses the call if `errands` doesn't contain it.
std::vector<Value>::iterator Find(const Call& call, std::vector<Value>& errands) {
    const auto found = std::ranges::find(errands, Value(call.Int("quest_instance_id")),
                                         [](const Value& errand) { return errand.Get("id"); });
    if (found == errands.end())
        throw Refusal("This errand is no longer available. Choose another errand.");
    return found;
}

void Start(Call& call, const Player& player, const Pool& pool) {
    RequireOpen(player, pool);
    std::vector<Value>& errands = QuestsOf(player, pool).Items();
    const ValueDictionary errand = Find(call, errands)->AsDictionary();
    // Leaves the errand as it is if it is already running. This happens when a client has lost the answer and repeats
    // the call.
    if (!IsRunning(errand)) {
        if (std::ranges::count_if(errands, IsRunning) >= slots)
            throw Refusal(Format(
                "You can only run {0} errands at the same time. Wait until one is finished, and collect its reward.",
                slots));
        errand["start_date"] = player.Now();
        errand["completion_date"] = player.Now() + errand.At("duration").As<int>();
        errand["last_update"] = player.Now();
        // Puts the errand that ends next first, because the client's timer menu shows only the first running errand.
        SortBy(errands, [](const Value& each) { return each.Get("completion_date").AsOr(INT64_MAX); });
    }
    Answer(call, player);
}

void Collect(Call& call, const Player& player, const Pool& pool) {
    RequireOpen(player, pool);
    std::vector<Value>& errands = QuestsOf(player, pool).Items();
    const auto errand = Find(call, errands);
    if (!IsRunning(*errand) || player.Now() + graceSeconds < errand->Get("completion_date").As<int64_t>())
        throw Refusal("You can collect this reward when the errand is finished.");
    call.answer["collected_rewards"] = GrantAll(player, errand->Get("rewards"));
    errands.erase(errand);
    Answer(call, player);
}

void RefreshWithVideo(Call& call, const Player& player, const Pool& pool) {
    RequireOpen(player, pool);
    const ValueDictionary update = UpdateOf(player, pool);
    const int used = update.Get("ad_refresh_count").AsOr<int>();
    if (used >= videos)
        throw Refusal("You can't get more errands by watching videos now. You'll get new errands in a few minutes.");
    update["ad_refresh_count"] = used + 1;
    RenewOffer(player, pool);
    Answer(call, player);
}

void AddPool(Game& game, const Pool& pool) {
    const auto add = [&](const std::string& path, void (*handler)(Call&, const Player&, const Pool&)) {
        game.AddCall("game/duration_quests/" + path, [&pool, handler](Call& call, const Player& player) {
            BringUpToDate(player, pool);
            handler(call, player, pool);
        });
    };
    add("get_" + pool.name + "_quests/", [](Call& call, const Player& player, const Pool&) { Answer(call, player); });
    add("start_" + pool.name + "_quest/", Start);
    add("collect_" + pool.name + "_quest/", Collect);
    add("refresh_" + pool.name + "_quests_with_rewarded_video/", RefreshWithVideo);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = errandsKey, .isInGameState = false});
    game.AddCall("game/duration_quests/get_quests/", [](Call& call, const Player& player) {
        BringUpToDate(player, city);
        BringUpToDate(player, clan);
        Answer(call, player);
    });
    AddPool(game, city);
    AddPool(game, clan);
});

} // namespace
} // namespace LocalServer
