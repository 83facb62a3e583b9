#pragma once

#include "localserver/core/game.h"

namespace LocalServer {

enum class TimerType { Construction = 1, Research = 2, HeroTier = 5, HeroHealing = 14 };

/// A task of the player that takes time. The player must complete a construction or a research by a call when its timer
/// is due. The timers of heroes end by themselves.
class Timer {
public:
    /// Finds the timer of a land, a research or a hero. Refuses the call if it isn't running.
    Timer(const Player& player, TimerType type, int subjectId);

    /// Starts a timer. `record` says what the timer is for, such as a research and its new level. This function adds
    /// the dates of the start and the end, and saves the record.
    static void Start(const Player& player, TimerType type, const DictionaryRef& record, int seconds);
    static bool IsRunning(const Player& player, TimerType type, int subjectId);
    static int CountRunning(const Player& player, TimerType type);

    /// Adds an action that runs when a timer of that type is due. The action must call `End`, unless timers of this
    /// type are completed by a call of the player.
    static void OnDue(Game& game, TimerType type, void (*action)(const Player&, const Timer&));

    /// Returns the id of what the timer is for: a land, a research or a hero, depending on the timer's type.
    int SubjectId() const { return subjectId; }
    /// The value that is reached when the timer ends: the new level of a room or a research, or the new tier or health
    /// of a hero.
    int Level() const;
    bool IsDue() const;
    void RequireDue() const;

    void Shorten(int64_t seconds) const;
    /// Shortens the timer with speed-up items of the player. The call names the items, which are used up.
    void ShortenWithTokens(const Call& call) const;
    /// Shortens the timer because the player has watched a video. The call contains the id of the ticket that the
    /// player got for this video. The ticket can be used only once.
    void ShortenWithVideo(const Call& call) const;
    /// Charges the points that it costs to end the timer now. The caller must then end it.
    void ChargePointsToEnd() const;
    /// Charges the resources that it costs to end the timer now. The caller must then end it. `offer` maps each
    /// resource to the amount that the client has calculated. Refuses the call if an amount is too low.
    void ChargeResourcesToEnd(const Value& offer) const;

    /// Asks the player's crew to help with this timer.
    void RequestHelp() const;
    void WithdrawHelpRequest() const;
    /// Removes the timer and its request for help.
    void End() const;

private:
    int64_t CompletionDate() const { return record.At("completion_date").As<int64_t>(); }
    std::string HelpKey() const;
    void ScheduleDueEvent() const;

    Player player;
    TimerType type;
    int subjectId;
    DictionaryRef record;
};

/// The two calls with which a player completes a type of timer. One is for a timer that is due, and the other completes
/// it earlier, for points.
struct CompletionCalls {
    TimerType type;
    const char* duePath;
    const char* pointsPath;
    Timer (*findTimer)(const Call&, const Player&);
    /// Gives the player what the timer was for, such as a new level.
    void (*giveResult)(Call&, const Player&, const Timer&);

    void AddTo(Game& game) const;
};

} // namespace LocalServer
