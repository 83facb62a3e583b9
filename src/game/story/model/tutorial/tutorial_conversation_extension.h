#pragma once

namespace Pellory {

struct TutorialConversation;

/// When the conversation of a sub-step is shown.
class TutorialConversationExtension {
public:
    /// Asked at the sub-step `index`, counted from 0. `previousIndex` is where the player was at the last check.
    static bool ShouldDisplay(const TutorialConversation& conversation, int previousIndex, int index);
    /// Whether it has been shown, in this sitting if it is repeated, and neither waits nor plays.
    static bool IsOver(const TutorialConversation& conversation);
};

} // namespace Pellory
