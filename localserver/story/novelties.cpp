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

constexpr int secondsBetweenLooks = 30;
constexpr int secondsBetween = 180;
constexpr int secondsToSettle = 60;
constexpr int secondsOfConfetti = 3;
constexpr const char* roomEvent = "room_celebrated";
constexpr const char* lastKey = "last_novelty";
/// The key under which the ids of "untold" novelties are saved. These are already unlocked, because a quest needs them,
/// but their conversations have not been offered yet.
constexpr const char* untoldKey = "untold_novelties";

int IdOf(const Value& novelty) {
    return novelty.Get("id").As<int>();
}

bool IsOpen(const Player& player, const Value& novelty) {
    return LevelOf(player, IdOf(novelty)) > 0;
}

bool IsDue(const Player& player, const Value& novelty) {
    return !IsOpen(player, novelty) && AreMet(player, novelty.Get("prerequisites"));
}

std::vector<Value>& Untold(const Player& player) {
    return ListAt(player.Saved(), untoldKey).Items();
}

bool IsUntold(const Player& player, const Value& novelty) {
    return std::ranges::count(Untold(player), novelty.Get("id")) > 0;
}

void Open(const Player& player, const Value& novelty) {
    player[lastKey] = player.Now();
    Grant(player, {RewardType::Requirement, IdOf(novelty), 1});
}

/// Offers the conversation that introduces a novelty. If there is none, unlocks the novelty at once. Returns false if
/// there is no conversation and the novelty is already unlocked.
bool Introduce(const Player& player, const Value& novelty) {
    const bool isOpen = std::erase(Untold(player), novelty.Get("id")) > 0;
    const bool isTold = !player.state.isQuiet && OfferConversation(player, IdOf(novelty));
    if (isTold)
        player[lastKey] = player.Now();
    else if (!isOpen)
        Open(player, novelty);
    return isTold || !isOpen;
}

/// Gives the player at least a minute before the next novelty. `last` is when they got the previous one.
void LetSettle(const Player& player, int64_t last) {
    player[lastKey] = std::max(last, player.Now() + secondsToSettle - secondsBetween);
}

/// Whether the player should now get a feast. This is a novelty that only celebrates something, such as a new level of
/// the Living Room. It doesn't wait for its turn.
bool IsFeastDue(const Player& player, const Value& novelty) {
    return novelty.Get("is_feast") == Value(true) && IsDue(player, novelty);
}

bool HasRested(const Player& player) {
    return HasCompletedTutorial(player) && !IsExpectingDrama(player) &&
           player[lastKey].AsOr<int64_t>() + secondsBetween <= player.Now();
}

void IntroduceNext(const Player& player) {
    if (HasSomethingToHear(player))
        return;
    const ValueList novelties = World::Setting("novelties").AsList();
    const auto introduceFirst = [&](auto isMeant) {
        return std::ranges::any_of(novelties,
                                   [&](const Value& each) { return isMeant(player, each) && Introduce(player, each); });
    };
    if (!introduceFirst(IsFeastDue) && HasRested(player) && !introduceFirst(IsUntold))
        introduceFirst(IsDue);
}

/// Whether the player began on an earlier version of the server, which had no novelties. Such a player has completed
/// the tutorial and upgraded the Living Room, but has never been introduced to a novelty.
bool IsOldHand(const Player& player) {
    constexpr int livingRoomId = 1;
    return player[lastKey].IsNull() && HasCompletedTutorial(player) &&
           player.Row("user_lands", livingRoomId).Get("building_level").AsOr(0) > 1;
}

void LookAfter(const Player& player) {
    if (player.state.isQuiet || IsOldHand(player))
        OpenWhatIsDue(player);
    else
        IntroduceNext(player);
    if (player[lastKey].IsNull() || !HasCompletedTutorial(player))
        player[lastKey] = player.Now();
}

void LookAround(State& state) {
    std::ranges::for_each(Player::Playing(state), LookAfter);
}

/// Looks for a due novelty after a room was upgraded. This happens some seconds later, when the client has shown its
/// confetti for the upgrade.
void LookAtNewRoom(Call&, const Player& player) {
    if (player.state.isQuiet)
        OpenWhatIsDue(player);
    else
        player.Schedule(player.Now() + secondsOfConfetti, roomEvent);
}

void OpenWhatWasIntroduced(Call& call, const Player& player) {
    for (const Value& novelty : World::Setting("novelties").AsList()) {
        if (novelty.Get("id") == Value(call.Int("conversation_id")))
            Open(player, novelty);
    }
}

/// Unlocks the novelties that the player's current quest stages need, even if it isn't their turn. Their conversations
/// follow at least a minute later, when the player has seen the new task. For a stage with a time limit, no
/// conversation follows.
void OpenWhatStoryNeeds(const Player& player) {
    for (const QuestRun& run : QuestRun::AllOf(player)) {
        for (const Value& novelty : World::Setting("novelties").AsList()) {
            const ValueList stages = novelty.Get("stages").AsOr<ValueList>();
            if (std::ranges::count(stages, run.StageRun().At("stage_id")) == 0 || IsOpen(player, novelty))
                continue;
            const int64_t last = player[lastKey].AsOr<int64_t>();
            Open(player, novelty);
            if (!run.Stage().Get("duration").IsNull())
                continue;
            Untold(player).push_back(novelty.Get("id"));
            LetSettle(player, last);
        }
    }
}

void OnProgress(Call&, const Player& player) {
    // If the player has a conversation to hear, such as one that the quest has just offered, the next novelty waits for
    // some minutes.
    if (HasSomethingToHear(player))
        player[lastKey] = player.Now();
    OpenWhatStoryNeeds(player);
}

/// Runs at each login, and unlocks the novelties that the player's quest stages need. After an update of the server,
/// they may need more novelties than before.
void OnReturn(Call& call) {
    const Player player = call.Caller();
    if (const auto last = player[lastKey].TryAs<int64_t>()) {
        OpenWhatStoryNeeds(player);
        LetSettle(player, *last);
    }
}

const Feature feature([](Game& game) {
    game.OnLogin(OnReturn);
    game.AddRecurringEvent("novelties", secondsBetweenLooks, LookAround);
    game.AddConsequence("game/conversation/complete_conversation/", OpenWhatWasIntroduced);
    game.AddEvent(roomEvent, [](const Player& player, const ValueDictionary&) { LookAfter(player); });
    for (const char* path : {"game/city/complete_building_construction/", "game/city/speedup_building_construction/"})
        game.AddConsequence(path, LookAtNewRoom);
    for (const char* path : {"game/quests/complete_story_quest_stage/", "game/quests/choose_choice/"})
        game.AddConsequence(path, OnProgress);
});

} // namespace

void OpenWhatIsDue(const Player& player) {
    for (const Value& novelty : World::Setting("novelties").AsList()) {
        if (IsDue(player, novelty))
            Open(player, novelty);
    }
}

bool IsIntroduced(const Player& player, int noveltyId) {
    return LevelOf(player, noveltyId) > 0 && !HasSomethingToHear(player) &&
           std::ranges::count(Untold(player), Value(noveltyId)) == 0;
}

} // namespace LocalServer
