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

// What a level of the Living Room brings is introduced one at a time, in the order of `data/server/novelties.json` and
// with some minutes in between. Each begins with the conversation of its id, if it has one. Once that has been heard
// the player holds the requirement of its id, which the tables ask for before they show anything of it.

namespace LocalServer {
namespace {

constexpr int secondsBetweenLooks = 30;
constexpr int secondsBetween = 180;
constexpr int secondsToSettle = 60;
constexpr int secondsOfConfetti = 3;
constexpr const char* roomEvent = "room_celebrated";
constexpr const char* lastKey = "last_novelty";
/// The ids of those that have opened before anybody had said a word of them.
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

/// False when it is open already, and the player has found out all that there was to say.
bool Introduce(const Player& player, const Value& novelty) {
    const bool isOpen = std::erase(Untold(player), novelty.Get("id")) > 0;
    const bool isTold = !player.state.isQuiet && OfferConversation(player, IdOf(novelty));
    if (isTold)
        player[lastKey] = player.Now();
    else if (!isOpen)
        Open(player, novelty);
    return isTold || !isOpen;
}

/// The player first has a minute to look round.
void LetSettle(const Player& player, int64_t last) {
    player[lastKey] = std::max(last, player.Now() + secondsToSettle - secondsBetween);
}

/// A feast is for a new level of the Living Room, or for the first place of all. It waits for nothing.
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

/// Whoever has come so far without a word has played before there were any.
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

/// A feast begins when the confetti has fallen.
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

/// Whoever is faster with the story than with the novelties is not led to what is still closed. What there is to say
/// comes once the player has looked at the new task. A stage that runs against the clock is not talked over at all: the
/// one before it says what is new.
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
    // A chapter that ends with a talk has shown the player something, too.
    if (HasSomethingToHear(player))
        player[lastKey] = player.Now();
    OpenWhatStoryNeeds(player);
}

/// The story may ask for more than when the player left.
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
