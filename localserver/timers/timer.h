#pragma once

#include "localserver/core/game.h"

namespace LocalServer {

enum class TimerType { Construction = 1, Research = 2, HeroTier = 5, HeroHealing = 14 };

/// Something that is under way. The player completes a construction or a research once it is due; what a hero
/// does ends by itself.
class Timer {
public:
    /// The timer of a land or a research. Refuses the call when none runs.
    Timer(const Player& player, TimerType type, int scopeId);

    /// `subject` has the record's own members.
    static void Start(const Player& player, TimerType type, const ValueDictionary& subject, int seconds);
    static bool IsRunning(const Player& player, TimerType type, int scopeId);
    static int CountRunning(const Player& player, TimerType type);

    /// What happens once a timer of that type is due. One that the player does not complete must `End` there.
    static void OnDue(Game& game, TimerType type, void (*act)(const Player&, const Timer&));

    /// The land, the research or the hero.
    int Scope() const { return scopeId; }
    /// What the work leads to: a level, a tier or a hero's health.
    int Level() const;
    bool IsDue() const;
    void RequireDue() const;

    void Shorten(int64_t seconds) const;
    /// Spends the tokens that the call names.
    void ShortenWithTokens(const Call& call) const;
    /// The same for the video whose ticket the call names.
    void ShortenWithVideo(const Call& call) const;
    /// Charges the points that the remaining time costs.
    void PayOff() const;
    /// The same in resources. Refuses an offer, by resource, that is too low.
    void PayOffInResources(const Value& offer) const;

    /// Opens a request that the player's group can answer.
    void RequestHelp() const;
    void WithdrawRequest() const;
    /// Removes it, and its request for help.
    void End() const;

private:
    int64_t CompletionDate() const { return record.At("completion_date").As<int64_t>(); }
    std::string HelpKey() const;
    void PlanEnd() const;

    Player player;
    TimerType type;
    int scopeId;
    ValueDictionary record;
};

/// The two calls that complete a kind of timer: one once it is due, and one early, for points.
struct CompletionCalls {
    TimerType type;
    const char* duePath;
    const char* pointsPath;
    Timer (*find)(const Call&, const Player&);
    /// Gives what the work brings.
    void (*deliver)(Call&, const Player&, const Timer&);

    void AddTo(Game& game) const;
    void Complete(Call& call, const Player& player, const Timer& timer) const;
};

} // namespace LocalServer
