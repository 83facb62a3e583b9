#pragma once

#include "engine/math/color.h"
#include "engine/math/ease.h"
#include "ui/widgets/child_widget_populator.h"

namespace Nuvo {
class EnhancedGridWidget;
}

namespace Pellory {

struct ChatMessage;
struct PrivateMessage;

/// The latest lines of the chat, for beside the game: all of them, and those of each channel.
class ChatPreviewPopulator final : public ChildWidgetPopulator {
public:
    static void Describe(Fields<ChatPreviewPopulator>& fields);

private:
    void RegisterCallbacks() override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void OnLateUpdate() override;

    void OnMessagesUpdate();
    void OnUnfoldingsUpdate();

    template <class Messages>
    void Fill(const ValueList& rows, const Messages& messages) const;
    ValueDictionary RowOf(const Ref<Object>& message) const;
    ValueDictionary RowOf(const ChatMessage& message) const;
    ValueDictionary RowOf(const PrivateMessage& message) const;

    void OnAfterReload(const Handle<EnhancedGridWidget>& grid);

    /// Narrower, it has no room for a line.
    float minimumWidth = 0;
    Ease scrollTweenType = Ease::Linear;
    float scrollTweenTime = 0.25f;
    // Of the senders' names.
    Color globalColor = Color::White();
    Color groupColor = Color::White();
    Color privateColor = Color::White();
    Color crossGlobalColor = Color::White();

    /// Those of all messages, the oldest first.
    Dictionary<Ref<Object>, ValueDictionary> rowsByMessage;
    // The tabs' rows.
    const ValueList combinedMessageDataList;
    const ValueList globalMessageDataList;
    const ValueList groupChatDataList;
    const ValueList privateMessageDataList;
    const ValueList crossGlobalMessageDataList;
};

} // namespace Pellory
