#pragma once

namespace Pellory {

struct TutorialConversation;

/// Decides when the conversation of a tutorial's sub-step is shown.
class TutorialConversationExtension {
public:
    /// Whether to show the conversation now that the player has reached the sub-step `index`, counted from 0.
    /// `previousIndex` is the sub-step at the last check.
    static bool ShouldDisplay(const TutorialConversation& conversation, int previousIndex, int index);
    /// Whether the conversation has been shown and is neither waiting nor being played now. If the conversation can be
    /// repeated, it must have been shown in this session.
    static bool IsOver(const TutorialConversation& conversation);
};

} // namespace Pellory
