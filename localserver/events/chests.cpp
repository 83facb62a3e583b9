#include "localserver/events/chests.h"

#include "localserver/cast/deeds.h"
#include "localserver/common/attributes.h"
#include "localserver/common/once.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "runtime/format.h"

#include <openssl/evp.h>

#include <algorithm>

// The chests that crewmates give each other. A chest can contain experience, which raises the loyalty level of the
// player's crew, and keys. For enough keys, the player gets another chest, the loyalty gift.

namespace LocalServer {
namespace {

constexpr const char* chestsKey = "user_clan_chests";
constexpr const char* statsKey = "user_clan_chest_reward_stats";
constexpr const char* loyaltyKey = "loyalty";
constexpr int loyaltyGiftId = 2;

/// The experience at which each loyalty level begins.
constexpr std::array<int64_t, 6> levels{0, 60, 200, 500, 1000, 2000};

Value& LoyaltyOf(State& state, int crewId) {
    return state.Document("crews", crewId)[loyaltyKey];
}

ValueDictionary StatsOf(State& state, int crewId) {
    const auto experience = LoyaltyOf(state, crewId).AsOr<int64_t>();
    const auto next = std::ranges::upper_bound(levels, experience);
    return {{"group_id", crewId},
            {"level", next - levels.begin()},
            {"experience", experience},
            {"level_experience_start", *std::prev(next)},
            {"level_experience_end", next == levels.end() ? Value() : Value(*next)},
            {"keys", 0},
            {"displayed_asset", "Chests/Hamper"}};
}

/// Returns the player's opened or unopened chests of one chest group, the oldest first.
std::vector<ValueDictionary> ChestsOf(const Player& player, int groupId, bool areOpened) {
    std::vector<ValueDictionary> found;
    for (const auto& [id, chest] : player.Rows(chestsKey)) {
        if (chest.IsNull() || chest.Get("collected") != Value(areOpened))
            continue;
        const Value& definition = World::RequireRow("clan_chests", chest.Get("clan_chest_id").As<int>());
        if (definition.Get("clan_chest_group_id") == Value(groupId))
            found.push_back(chest.AsDictionary());
    }
    return found;
}

/// Gives the player a chest, but not if the player is a neighbour. `sender` is the name of the crewmate who has sent
/// it, or null. A chest from a crewmate is lost if the player has no free slot for it.
void AddChest(const Player& player, int chestId, const Value& sender) {
    if (IsNeighbour(player))
        return;
    const int groupId = World::RequireRow("clan_chests", chestId).Get("clan_chest_group_id").As<int>();
    if (!sender.IsNull() && World::RequireRow("clan_chest_groups", groupId).Get("limited").AsOr(false) &&
        static_cast<float>(ChestsOf(player, groupId, false).size()) >= Attribute(player, "clan_chest_slots"))
        return;
    const int id = player.state.NextId("chests");
    player.Rows(chestsKey)[ToText(id)] = ValueDictionary{{"instance_id", id},
                                                         {"clan_chest_id", chestId},
                                                         {"receive_date", player.Now()},
                                                         {"thanks_username", sender},
                                                         {"collected", false}};
}

void AddChests(const Player& player, const Reward& reward, const Value& sender = {}) {
    for (int64_t i = 0; i < reward.amount; ++i)
        AddChest(player, reward.id, sender);
}

void TreatCrewmates(const Player& player, const Reward& reward) {
    const std::vector<Player> mates = CrewmatesOf(player);
    if (mates.empty())
        throw Refusal(
            "You have no Crewmates who could get these chests. Join a Crew, or invite other players to your Crew.");
    for (const Player& mate : mates)
        AddChests(mate, reward, player["user"].Get("username"));
}

void AddExperience(const Player& player, const Reward& reward) {
    const int crewId = CrewIdOf(player).value();
    Value& loyalty = LoyaltyOf(player.state, crewId);
    loyalty = loyalty.AsOr<int64_t>() + reward.amount;
    std::ranges::for_each(MembersOf(player.state, crewId), UpdateLoyalty);
}

void AddKeys(const Player& player, const Reward& reward) {
    const auto needed = World::Setting("config").Get("keys_for_clan_chest").As<int64_t>();
    Value& keys = player.Rows(statsKey)["keys"];
    const int64_t sum = keys.As<int64_t>() + reward.amount;
    keys = sum % needed;
    AddChests(player, {RewardType::ClanChest, loyaltyGiftId, sum / needed});
}

/// Draws the random amounts of a chest's rewards. Draws again for each loyalty level of the crew above 1, and keeps the
/// highest amount of each reward.
std::vector<Reward> DrawFor(const Player& player, const Value& descriptions) {
    std::vector<Reward> best = Draw(descriptions);
    for (int level = player[statsKey].Get("level").AsOr(1); level > 1; --level) {
        const std::vector<Reward> other = Draw(descriptions);
        for (size_t i = 0; i < best.size(); ++i)
            best[i].amount = std::max(best[i].amount, other[i].amount);
    }
    return best;
}

/// Opens a chest, gives its rewards to the player, and returns them. A player without a crew gets no keys and no
/// experience for the crew.
ValueList Open(const Player& player, const ValueDictionary& chest) {
    const Value& definition = World::RequireRow("clan_chests", chest.At("clan_chest_id").As<int>());
    const ValueList rewards;
    for (const Reward& reward : DrawFor(player, definition.Get("reward_descriptions"))) {
        const bool isLoyalty =
            reward.type == RewardType::ClanChestExperience || reward.type == RewardType::ClanChestKeys;
        if (!isLoyalty || CrewIdOf(player))
            rewards.Add(reward.Write());
    }
    chest["collected"] = true;
    chest["rewards"] = rewards;
    return GrantAll(player, rewards);
}

void Clear(const Player& player, const Value& instanceId) {
    player.Rows(chestsKey)[instanceId.ToString()] = nullptr;
}

void OpenOne(Call& call, const Player& player) {
    const ValueDictionary chest =
        player.RequireRow(chestsKey, call.Long("instance_id"), "You no longer have this chest.");
    call.answer["collected_rewards"] =
        chest.At("collected").As<bool>() ? chest.At("rewards").AsList() : Open(player, chest);
    if (call.Bool("clear_on_open"))
        Clear(player, chest.At("instance_id"));
}

/// Adds all of the player's chests to the answer, even if none has changed. They are needed when a client has lost the
/// answer and repeats the call.
void ShowChests(Call& call, const Player& player) {
    call.answer[chestsKey] = player[chestsKey];
}

void ClearOne(Call& call, const Player& player) {
    const Value& chest = player.Row(chestsKey, call.Long("instance_id"));
    if (chest.Get("collected") == Value(false))
        throw Refusal("Open this chest first. Then you can remove it from the list.");
    if (!chest.IsNull())
        Clear(player, chest.Get("instance_id"));
    ShowChests(call, player);
}

/// Returns a digest of the chests' ids. The client sends the same digest, to say which chests it wants to open. It is
/// the MD5 digest of the ids as little-endian 64-bit numbers, in Base64.
std::string Fingerprint(const std::vector<ValueDictionary>& chests) {
    std::vector<uint8_t> bytes;
    for (const ValueDictionary& chest : chests) {
        const auto id = chest.At("instance_id").As<int64_t>();
        for (int shift = 0; shift < 64; shift += 8)
            bytes.push_back(static_cast<uint8_t>(id >> shift));
    }
    std::array<uint8_t, 16> digest{};
    EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr);
    std::array<uint8_t, 25> text{};
    const int length = EVP_EncodeBlock(text.data(), digest.data(), static_cast<int>(digest.size()));
    return {text.begin(), text.begin() + length};
}

void OpenAll(Call& call, const Player& player) {
    if (Attribute(player, "open_all_level") < 1)
        throw Refusal(
            "You can't open all your chests with one tap yet. To unlock this, upgrade your Living Room to level 2.");
    const std::vector<ValueDictionary> chests = ChestsOf(player, call.Int("clan_chest_group_id"), false);
    call.Expect("hashed_instance_ids", Fingerprint(chests));
    const ValueList collected = ListAt(call.answer, "collected_rewards");
    for (const ValueDictionary& chest : chests) {
        for (const Value& reward : Open(player, chest))
            collected.Add(reward);
    }
}

void ClearAll(Call& call, const Player& player) {
    for (const ValueDictionary& chest : ChestsOf(player, call.Int("clan_chest_group_id"), true))
        Clear(player, chest.At("instance_id"));
    ShowChests(call, player);
}

void GetCrewStats(Call& call) {
    const int crewId = call.Int("group_id");
    CrewCard(call.state, crewId);
    call.answer = StatsOf(call.state, crewId);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = chestsKey});
    game.AddMember({.key = statsKey});
    game.OnLogin([](Call& call) {
        UpdateLoyalty(call.Caller());
        call.DropForgottenRows(call.Caller().Rows(chestsKey));
    });
    game.AddReward(RewardType::ClanChestExperience, {.grant = AddExperience});
    game.AddReward(RewardType::ClanChestKeys, {.grant = AddKeys});
    game.AddReward(RewardType::ClanChest,
                   {.grant = [](const Player& player, const Reward& reward) { AddChests(player, reward); }});
    game.AddReward(RewardType::SharedClanChest, {.grant = [](const Player& player, const Reward& reward) {
                       AddChests(player, reward);
                       TreatCrewmates(player, reward);
                   }});
    game.AddReward(RewardType::CrewmatesClanChest, {.grant = TreatCrewmates});

    const std::string path = "game/clan_reward/";
    game.AddCall(path + "get_user_clan_chest_reward_stats/",
                 [](Call& call, const Player& player) { call.answer[statsKey] = player[statsKey]; });
    game.AddCall(path + "get_group_clan_chest_reward_stats/", GetCrewStats);
    const std::vector<std::string> changed{chestsKey, statsKey, "resources", "user_items", "bank_account"};
    game.AddCall(path + "open_user_clan_chest/", Once(OpenOne, changed, "instance_id"));
    game.AddCall(path + "clear_user_clan_chest/", ClearOne);
    game.AddCall(path + "collect_all_user_clan_chest/", Once(OpenAll, changed, "hashed_instance_ids"));
    game.AddCall(path + "clear_all_user_clan_chest/", ClearAll);
});

} // namespace

void UpdateLoyalty(const Player& player) {
    const std::optional<int> crewId = CrewIdOf(player);
    const Value before = player[statsKey];
    player[statsKey] = nullptr;
    if (!crewId)
        return;
    const ValueDictionary stats = StatsOf(player.state, *crewId);
    if (before.Get("group_id") == Value(*crewId))
        stats["keys"] = before.Get("keys");
    player[statsKey] = stats;
}

} // namespace LocalServer
