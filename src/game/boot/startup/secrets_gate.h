#pragma once

#include "engine/scene/component.h"

namespace Pellory {

class NoticeController;

/// Stands before the game while the player's login exists but cannot be read: going on without it would
/// lead to a new home in place of theirs. They may choose to, and sign in again.
class SecretsGate : public Component {
public:
    /// Loads the game's first scene, or the one with this gate.
    static void EnterGame();

    static void Describe(Fields<SecretsGate>& fields);

protected:
    void OnStart() override { ShowObstacle(); }

private:
    static bool CanReadSecrets();
    void ShowObstacle();
    bool TryToPass();
    void OnTryAgain();
    Routine AskForPassword();
    void PassWithoutSecrets();

    /// Why the secrets could not be read the last time.
    static inline std::string obstacle;

    Handle<NoticeController> noticeController;
    bool isAsking = false;
};

} // namespace Pellory
