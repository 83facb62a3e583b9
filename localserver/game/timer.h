#pragma once

#include "localserver/game/household.h"

namespace LocalServer {

enum class TimerType { Construction = 1, Research = 2 };

/// A construction or a research that is under way. The player completes it once it is due.
class Timer {
public:
    /// The timer of a land or a research. Refuses the call when none runs.
    Timer(const Household& household, TimerType type, int scopeId);

    /// `subject` has the record's own members.
    static void Start(const Household& household, TimerType type, const ValueDictionary& subject, int seconds);
    static bool IsRunning(const Household& household, TimerType type, int scopeId);
    static int CountRunning(const Household& household, TimerType type);

    int Level() const { return record.At("level").As<int>(); }
    bool IsDue() const;
    void RequireDue() const;

    void Shorten(int64_t seconds) const;
    /// Spends the tokens that the call names.
    void ShortenWithTokens(const Call& call) const;
    /// Charges the points that the remaining time costs.
    void PayOff() const;

    /// Opens a request that the household's group can answer.
    void RequestHelp() const;
    /// Removes it, and its request for help.
    void End() const;

private:
    int64_t CompletionDate() const { return record.At("completion_date").As<int64_t>(); }
    std::string HelpKey() const;

    const Household& household;
    TimerType type;
    int scopeId;
    ValueDictionary record;
};

/// The two calls that complete a kind of timer: one once it is due, and one early, for points.
struct CompletionCalls {
    const char* duePath;
    const char* pointsPath;
    Timer (*find)(const Call&, const Household&);
    /// Gives what the work brings.
    void (*deliver)(Call&, const Household&, const Timer&);

    void AddTo(Routes& routes) const;
    void Complete(Call& call, const Household& household, const Timer& timer) const;
};

} // namespace LocalServer
