#pragma once

#include "engine/scene/component.h"

namespace Pellory {

class NoticeController;

/// Stands before the game while the player's login exists but cannot be read: going on without it would
/// lead to a new home in place of theirs.
class SecretsGate : public Component {
public:
    /// Loads the game's first scene, or the one with this gate.
    static void EnterGame();

    static void Describe(Fields<SecretsGate>& fields);

protected:
    void OnStart() override { TryToPass(); }

private:
    /// Why the secrets cannot be read; nothing when they can.
    static std::optional<std::string> FindObstacle();
    void TryToPass();

    Handle<NoticeController> noticeController;
};

} // namespace Pellory
