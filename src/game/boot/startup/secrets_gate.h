#pragma once

#include "engine/scene/component.h"

namespace Pellory {

class NoticeController;

/// Stops the start-up if the player's login is stored but can't be read now. Without the login, the game would create a
/// new home for the player. The player can try again, or go on without the stored login and sign in.
class SecretsGate : public Component {
public:
    /// Loads the first scene of the game. If the device's secrets, such as the player's login, can't be read, loads the
    /// scene with this component instead.
    static void EnterGame();

    static void Describe(Fields<SecretsGate>& fields);

protected:
    void OnStart() override { ShowReadingError(); }

private:
    static bool TryOpenSecrets();
    void ShowReadingError();
    bool TryToPass();
    void OnTryAgain();
    Routine AskForPassword();
    void PassWithoutSecrets();

    /// Why the last attempt to read the device's secrets failed. The player sees this text.
    static inline std::string readingError;

    Handle<NoticeController> noticeController;
    bool isAskingForPassword = false;
};

} // namespace Pellory
