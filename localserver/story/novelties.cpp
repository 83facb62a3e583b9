#include "localserver/story/novelties.h"

#include "localserver/cast/intruders.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/research/requirements.h"
#include "localserver/story/conversations.h"
#include "localserver/story/quest_run.h"
#include "localserver/story/tutorial.h"

#include <algorithm>

// Introduces the novelties of `data/server/novelties.json`. Most of them become due when the Living Room reaches a
// certain level. They are usually introduced in their order, one at a time, with some minutes in between.
//
// To introduce a novelty, the server offers the conversation with the same id. When the player has heard it, they get
// the requirement with the same id, which unlocks the novelty. The tables have this requirement as a prerequisite of
// everything that belongs to the novelty. A novelty without a conversation is unlocked when it is its turn.

namespace LocalServer {
namespace {

constexpr int secondsBetweenChecks = 30;
constexpr int secondsBetweenNovelties = 180;
constexpr int minSecondsBeforeNext = 60;
constexpr int secondsOfConfetti = 3;
constexpr const char* roomUpgradedEvent = "room_celebrated";
constexpr const char* lastNoveltyTimeKey = "last_novelty";
/// The key under which the ids of some novelties are saved: those that were unlocked early, because a quest needs them,
/// and that are still to be introduced.
constexpr const char* unlockedEarlyKey = "untold_novelties";

int IdOf(const Value& novelty) {
    return novelty.Get("id").As<int>();
}

bool IsUnlocked(const Player& player, const Value& novelty) {
    return LevelOf(player, IdOf(novelty)) > 0;
}

bool IsDue(const Player& player, const Value& novelty) {
    return !IsUnlocked(player, novelty) && AreMet(player, novelty.Get("prerequisites"));
}

std::vector<Value>& NoveltiesUnlockedEarly(const Player& player) {
    return ListAt(player.Saved(), unlockedEarlyKey).Items();
}

bool WasUnlockedEarly(const Player& player, const Value& novelty) {
    return std::ranges::count(NoveltiesUnlockedEarly(player), novelty.Get("id")) > 0;
}

/// Returns false if `NoveltiesUnlockedEarly` doesn't contain the novelty.
bool RemoveFromUnlockedEarly(const Player& player, const Value& novelty) {
    return std::erase(NoveltiesUnlockedEarly(player), novelty.Get("id")) > 0;
}

void Unlock(const Player& player, const Value& novelty) {
    player[lastNoveltyTimeKey] = player.Now();
    Grant(player, {RewardType::Requirement, IdOf(novelty), 1});
}

/// Offers the conversation that introduces a novelty. If there is none, unlocks the novelty at once. Returns false if
/// there is no conversation and the novelty is already unlocked.
bool Introduce(const Player& player, const Value& novelty) {
    // This doesn't lock the novelty. `NoveltiesUnlockedEarly` only says which unlocked novelties are still to be
    // introduced.
    const bool wasUnlockedEarly = RemoveFromUnlockedEarly(player, novelty);
    const bool hasConversation = !player.state.isQuiet && OfferConversation(player, IdOf(novelty));
    if (hasConversation) {
        // If the novelty is still locked, `UnlockIntroducedNovelty` unlocks it after the conversation.
        player[lastNoveltyTimeKey] = player.Now();
        return true;
    }
    if (wasUnlockedEarly)
        return false;
    Unlock(player, novelty);
    return true;
}

/// Makes the wait for the next novelty end some minutes after `previousNoveltyTime`, but at least a minute from now.
/// Without this, a novelty that was unlocked just now would restart the wait.
void ResumeWaitForNext(const Player& player, int64_t previousNoveltyTime) {
    // The wait ends `secondsBetweenNovelties` after the saved time.
    const int64_t leastTime = player.Now() + minSecondsBeforeNext - secondsBetweenNovelties;
    player[lastNoveltyTimeKey] = std::max(previousNoveltyTime, leastTime);
}

/// Whether the player should now get a feast. This is a novelty that only celebrates something, such as a new level of
/// the Living Room. It doesn't wait for its turn.
bool IsFeastDue(const Player& player, const Value& novelty) {
    return novelty.Get("is_feast") == Value(true) && IsDue(player, novelty);
}

bool IsReadyForNext(const Player& player) {
    return HasCompletedTutorial(player) && !IsExpectingFight(player) &&
           player[lastNoveltyTimeKey].AsOrDefault<int64_t>() + secondsBetweenNovelties <= player.Now();
}

void IntroduceNext(const Player& player) {
    if (HasWaitingConversation(player))
        return;
    const ListRef novelties = World::Setting("novelties").AsList();
    const auto introduceOneOf = [&](bool (*isCandidate)(const Player&, const Value&)) {
        for (const Value& novelty : novelties) {
            if (isCandidate(player, novelty) && Introduce(player, novelty))
                return true;
        }
        return false;
    };
    const bool hasFeast = introduceOneOf(IsFeastDue);
    if (hasFeast || !IsReadyForNext(player))
        return;
    if (!introduceOneOf(WasUnlockedEarly))
        introduceOneOf(IsDue);
}

/// Whether the player began on an earlier version of the server, which had no novelties. Such a player has completed
/// the tutorial and upgraded the Living Room, but has never been introduced to a novelty.
bool PredatesNovelties(const Player& player) {
    constexpr int livingRoomId = 1;
    return player[lastNoveltyTimeKey].IsNull() && HasCompletedTutorial(player) &&
           player.Row("user_lands", livingRoomId).Get("building_level").AsOr(0) > 1;
}

void IntroduceOrUnlockDue(const Player& player) {
    if (player.state.isQuiet || PredatesNovelties(player))
        UnlockDueNovelties(player);
    else
        IntroduceNext(player);
    // Begins the wait for the next novelty if there was none before, and restarts it until the player has completed the
    // tutorial.
    if (player[lastNoveltyTimeKey].IsNull() || !HasCompletedTutorial(player))
        player[lastNoveltyTimeKey] = player.Now();
}

void CheckActivePlayers(State& state) {
    std::ranges::for_each(Player::Playing(state), IntroduceOrUnlockDue);
}

/// Looks for a due novelty after a room was upgraded. This happens some seconds later, when the client has shown its
/// confetti for the upgrade.
void CheckAfterRoomUpgrade(Call&, const Player& player) {
    if (player.state.isQuiet)
        UnlockDueNovelties(player);
    else
        player.Schedule(player.Now() + secondsOfConfetti, roomUpgradedEvent);
}

void UnlockIntroducedNovelty(Call& call, const Player& player) {
    for (const Value& novelty : World::Setting("novelties").AsList()) {
        if (novelty.Get("id") == Value(call.Int("conversation_id")))
            Unlock(player, novelty);
    }
}

/// Unlocks the novelties that the player's current quest stages need, even if it isn't their turn. Their conversations
/// wait for at least a minute, so that the player sees the task first. No conversation follows for a stage with a time
/// limit, because it would interrupt the player.
void UnlockWhatStoryNeeds(const Player& player) {
    for (const QuestRun& run : QuestRun::RunningOf(player)) {
        for (const Value& novelty : World::Setting("novelties").AsList()) {
            const ListRef stages = novelty.Get("stages").AsOrDefault<ListRef>();
            const bool isNeeded = std::ranges::count(stages, run.StageRun().At("stage_id")) > 0;
            if (!isNeeded || IsUnlocked(player, novelty))
                continue;
            const int64_t previousNoveltyTime = player[lastNoveltyTimeKey].AsOrDefault<int64_t>();
            Unlock(player, novelty); // Also restarts the wait for the next novelty.
            const bool hasTimeLimit = !run.Stage().Get("duration").IsNull();
            if (!hasTimeLimit) {
                NoveltiesUnlockedEarly(player).push_back(novelty.Get("id"));
                // Otherwise, the restart could delay the conversation about this novelty.
                ResumeWaitForNext(player, previousNoveltyTime);
            }
        }
    }
}

void OnStoryProgress(Call&, const Player& player) {
    // If the player has a conversation to hear, such as one that the quest has just offered, the next novelty waits for
    // some minutes.
    if (HasWaitingConversation(player))
        player[lastNoveltyTimeKey] = player.Now();
    UnlockWhatStoryNeeds(player);
}

/// Runs at each login, and unlocks the novelties that the player's quest stages need. After an update of the server,
/// they may need more novelties than before.
void UnlockWhatStoryNeedsAtLogin(Call& call) {
    const Player player = call.Caller();
    if (const auto previousNoveltyTime = player[lastNoveltyTimeKey].TryAs<int64_t>()) {
        UnlockWhatStoryNeeds(player);
        ResumeWaitForNext(player, *previousNoveltyTime);
    }
}

const Feature feature([](Game& game) {
    game.OnLogin(UnlockWhatStoryNeedsAtLogin);
    game.AddRecurringEvent("novelties", secondsBetweenChecks, CheckActivePlayers);
    game.AddConsequence("game/conversation/complete_conversation/", UnlockIntroducedNovelty);
    game.AddEvent(roomUpgradedEvent, [](const Player& player, const DictionaryRef&) { IntroduceOrUnlockDue(player); });
    for (const char* path : {"game/city/complete_building_construction/", "game/city/speedup_building_construction/"})
        game.AddConsequence(path, CheckAfterRoomUpgrade);
    for (const char* path : {"game/quests/complete_story_quest_stage/", "game/quests/choose_choice/"})
        game.AddConsequence(path, OnStoryProgress);
});

} // namespace

void UnlockDueNovelties(const Player& player) {
    for (const Value& novelty : World::Setting("novelties").AsList()) {
        if (IsDue(player, novelty))
            Unlock(player, novelty);
    }
}

bool IsIntroduced(const Player& player, int noveltyId) {
    return LevelOf(player, noveltyId) > 0 && !HasWaitingConversation(player) &&
           std::ranges::count(NoveltiesUnlockedEarly(player), Value(noveltyId)) == 0;
}

} // namespace LocalServer
