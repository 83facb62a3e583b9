#include "localserver/events/chests.h"

#include "localserver/cast/deeds.h"
#include "localserver/common/attributes.h"
#include "localserver/common/idempotent.h"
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
constexpr const char* loyaltyStatsKey = "user_clan_chest_reward_stats";
constexpr const char* experienceKey = "loyalty";
constexpr int loyaltyGiftId = 2;

/// The experience at which each loyalty level begins.
constexpr std::array<int64_t, 6> levelStarts{0, 60, 200, 500, 1000, 2000};

Value& LoyaltyExperienceOf(State& state, int crewId) {
    return state.Document("crews", crewId)[experienceKey];
}

DictionaryRef MakeLoyaltyStats(State& state, int crewId) {
    const auto experience = LoyaltyExperienceOf(state, crewId).AsOrDefault<int64_t>();
    const auto nextLevelStart = std::ranges::upper_bound(levelStarts, experience);
    const auto level = nextLevelStart - levelStarts.begin(); // The first level is 1.
    return {{"group_id", crewId},
            {"level", level},
            {"experience", experience},
            {"level_experience_start", *std::prev(nextLevelStart)},
            {"level_experience_end", nextLevelStart == levelStarts.end() ? Value() : Value(*nextLevelStart)},
            {"keys", 0}, // Each member has keys of their own; see `UpdateLoyalty`.
            {"displayed_asset", "Chests/Hamper"}};
}

/// Returns the player's opened or unopened chests of one chest group, in the order in which they were added.
std::vector<DictionaryRef> ChestsOf(const Player& player, int groupId, bool isOpened) {
    std::vector<DictionaryRef> found;
    for (const auto& [id, chest] : player.Rows(chestsKey)) {
        const bool wasRemoved = chest.IsNull();
        if (wasRemoved || chest.Get("collected") != Value(isOpened))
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
    const bool needsSlot =
        !sender.IsNull() && World::RequireRow("clan_chest_groups", groupId).Get("limited").AsOr(false);
    if (needsSlot) {
        const auto usedSlots = static_cast<float>(ChestsOf(player, groupId, /*isOpened=*/false).size());
        if (usedSlots >= Attribute(player, "clan_chest_slots"))
            return;
    }
    const int id = player.state.NextNumber("chests");
    player.Rows(chestsKey)[ToText(id)] = DictionaryRef{{"instance_id", id},
                                                       {"clan_chest_id", chestId},
                                                       {"receive_date", player.Now()},
                                                       {"thanks_username", sender},
                                                       {"collected", false}};
}

void AddChests(const Player& player, const Reward& reward, const Value& sender = {}) {
    for (int64_t i = 0; i < reward.amount; ++i)
        AddChest(player, reward.id, sender);
}

void GiveChestsToCrewmates(const Player& player, const Reward& reward) {
    const std::vector<Player> mates = CrewmatesOf(player);
    if (mates.empty())
        throw Refusal(
            "You have no Crewmates who could get these chests. Join a Crew, or invite other players to your Crew.");
    for (const Player& mate : mates)
        AddChests(mate, reward, player["user"].Get("username"));
}

void AddExperience(const Player& player, const Reward& reward) {
    const int crewId = CrewIdOf(player).value();
    Value& experience = LoyaltyExperienceOf(player.state, crewId);
    experience = experience.AsOrDefault<int64_t>() + reward.amount;
    std::ranges::for_each(MembersOf(player.state, crewId), UpdateLoyalty);
}

void AddKeys(const Player& player, const Reward& reward) {
    const auto keysPerGift = World::Setting("config").Get("keys_for_clan_chest").As<int64_t>();
    Value& keys = player.Rows(loyaltyStatsKey)["keys"];
    const int64_t totalKeys = keys.As<int64_t>() + reward.amount;
    keys = totalKeys % keysPerGift;
    AddChests(player, {RewardType::ClanChest, loyaltyGiftId, totalKeys / keysPerGift});
}

/// Draws the random amounts of a chest's rewards. Draws again for each loyalty level of the crew above 1, and keeps the
/// highest amount of each reward.
std::vector<Reward> DrawRewardsWithLoyaltyBonus(const Player& player, const Value& descriptions) {
    std::vector<Reward> best = DrawRewards(descriptions);
    for (int level = player[loyaltyStatsKey].Get("level").AsOr(1); level > 1; --level) {
        const std::vector<Reward> drawnAgain = DrawRewards(descriptions);
        for (size_t i = 0; i < best.size(); ++i)
            best[i].amount = std::max(best[i].amount, drawnAgain[i].amount);
    }
    return best;
}

/// Opens a chest, gives its rewards to the player, and returns them. A player without a crew gets no keys and no
/// experience for the crew.
ListRef OpenChest(const Player& player, const DictionaryRef& chest) {
    const Value& definition = World::RequireRow("clan_chests", chest.At("clan_chest_id").As<int>());
    const ListRef rewards;
    for (const Reward& reward : DrawRewardsWithLoyaltyBonus(player, definition.Get("reward_descriptions"))) {
        const bool isForCrew =
            reward.type == RewardType::ClanChestExperience || reward.type == RewardType::ClanChestKeys;
        if (!isForCrew || CrewIdOf(player))
            rewards.Add(reward.Write());
    }
    chest["collected"] = true;
    chest["rewards"] = rewards;
    return GrantAll(player, rewards);
}

void RemoveChest(const Player& player, const Value& instanceId) {
    player.RemoveRow(chestsKey, instanceId.ToString());
}

void OpenChestInCall(Call& call, const Player& player) {
    const DictionaryRef chest =
        player.RequireRow(chestsKey, call.Long("instance_id"), "You no longer have this chest.");
    // The chest may already be open. Then the player gets nothing, and the answer only repeats the earlier rewards.
    call.answer["collected_rewards"] =
        chest.At("collected").As<bool>() ? chest.At("rewards").AsList() : OpenChest(player, chest);
    if (call.Bool("clear_on_open"))
        RemoveChest(player, chest.At("instance_id"));
}

/// Adds all of the player's chests to the answer, even if none has changed. They are needed when a client has lost the
/// answer and repeats the call.
void AnswerWithChests(Call& call, const Player& player) {
    call.answer[chestsKey] = player[chestsKey];
}

void RemoveChestInCall(Call& call, const Player& player) {
    const Value& chest = player.Row(chestsKey, call.Long("instance_id"));
    if (chest.Get("collected") == Value(false))
        throw Refusal("Open this chest first. Then you can remove it from the list.");
    if (!chest.IsNull())
        RemoveChest(player, chest.Get("instance_id"));
    AnswerWithChests(call, player);
}

/// Returns a digest of the chests' ids. The client sends the same digest, to say which chests it wants to open. It is
/// the MD5 digest of the ids as little-endian 64-bit numbers, in Base64.
std::string DigestOfIds(const std::vector<DictionaryRef>& chests) {
    std::vector<uint8_t> bytes;
    for (const DictionaryRef& chest : chests) {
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

void OpenAllChests(Call& call, const Player& player) {
    if (Attribute(player, "open_all_level") < 1)
        throw Refusal(
            "You can't open all your chests with one tap yet. To unlock this, upgrade your Living Room to level 2.");
    const std::vector<DictionaryRef> chests = ChestsOf(player, call.Int("clan_chest_group_id"), /*isOpened=*/false);
    call.Expect("hashed_instance_ids", DigestOfIds(chests));
    const ListRef collected = ListAt(call.answer, "collected_rewards");
    for (const DictionaryRef& chest : chests) {
        for (const Value& reward : OpenChest(player, chest))
            collected.Add(reward);
    }
}

void RemoveOpenedChests(Call& call, const Player& player) {
    for (const DictionaryRef& chest : ChestsOf(player, call.Int("clan_chest_group_id"), /*isOpened=*/true))
        RemoveChest(player, chest.At("instance_id"));
    AnswerWithChests(call, player);
}

void GetCrewStats(Call& call) {
    const int crewId = call.Int("group_id");
    CrewCard(call.state, crewId); // Refuses the call if the crew doesn't exist.
    call.answer = MakeLoyaltyStats(call.state, crewId);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = chestsKey});
    game.AddMember({.key = loyaltyStatsKey});
    game.OnLogin([](Call& call) {
        UpdateLoyalty(call.Caller());
        call.DropNullsAtLogin(call.Caller().Rows(chestsKey));
    });
    game.AddReward(RewardType::ClanChestExperience, {.grant = AddExperience});
    game.AddReward(RewardType::ClanChestKeys, {.grant = AddKeys});
    game.AddReward(RewardType::ClanChest,
                   {.grant = [](const Player& player, const Reward& reward) { AddChests(player, reward); }});
    game.AddReward(RewardType::SharedClanChest, {.grant = [](const Player& player, const Reward& reward) {
                       AddChests(player, reward);
                       GiveChestsToCrewmates(player, reward);
                   }});
    game.AddReward(RewardType::CrewmatesClanChest, {.grant = GiveChestsToCrewmates});

    const std::string path = "game/clan_reward/";
    game.AddCall(path + "get_user_clan_chest_reward_stats/",
                 [](Call& call, const Player& player) { call.answer[loyaltyStatsKey] = player[loyaltyStatsKey]; });
    game.AddCall(path + "get_group_clan_chest_reward_stats/", GetCrewStats);
    const std::vector<std::string> changedMembers{chestsKey, loyaltyStatsKey, "resources", "user_items",
                                                  "bank_account"};
    game.AddCall(path + "open_user_clan_chest/", Idempotent(OpenChestInCall, changedMembers, "instance_id"));
    game.AddCall(path + "clear_user_clan_chest/", RemoveChestInCall);
    game.AddCall(path + "collect_all_user_clan_chest/",
                 Idempotent(OpenAllChests, changedMembers, "hashed_instance_ids"));
    game.AddCall(path + "clear_all_user_clan_chest/", RemoveOpenedChests);
});

} // namespace

void UpdateLoyalty(const Player& player) {
    const std::optional<int> crewId = CrewIdOf(player);
    if (!crewId) {
        player[loyaltyStatsKey] = nullptr;
        return;
    }
    const DictionaryRef stats = MakeLoyaltyStats(player.state, *crewId);
    const Value previousStats = player[loyaltyStatsKey];
    const bool isSameCrew = previousStats.Get("group_id") == Value(*crewId);
    // The keys belong to the player. All other values belong to the crew.
    if (isSameCrew)
        stats["keys"] = previousStats.Get("keys");
    player[loyaltyStatsKey] = stats;
}

} // namespace LocalServer
