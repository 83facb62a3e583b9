#pragma once

#include "runtime/callback.h"

#include <string>
#include <vector>

namespace Engine {

/// A local stand-in for the platform's games service. Its callbacks run at once, and it records the achievements. A new
/// `GamesService` replaces the current one for as long as it exists. Only for the main thread.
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
    /// The ids from all calls of `UnlockAchievement`, in their order.
    std::vector<std::string> unlocked;

private:
    GamesService* previous;
    bool isSignedIn = false;
};

} // namespace Engine
