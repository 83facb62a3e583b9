#pragma once

#include "runtime/callback.h"

#include <string>
#include <vector>

namespace Engine {

/// The local stand-in for the platform's games service, which answers at once and records what is
/// unlocked. A new one is current for as long as it lives. Main thread only.
class GamesService {
public:
    GamesService();
    GamesService(const GamesService&) = delete;
    GamesService& operator=(const GamesService&) = delete;
    ~GamesService();

    static GamesService& Current();

    void SignIn(const Completion<void(bool)>& onDone);
    bool IsSignedIn() const { return isSignedIn; }
    void UnlockAchievement(const std::string& id, const Completion<void(bool)>& onDone);

    bool acceptsSignIn = true;
    /// Every id that it was asked to unlock, in order.
    std::vector<std::string> unlocked;

private:
    GamesService* previous;
    bool isSignedIn = false;
};

} // namespace Engine
