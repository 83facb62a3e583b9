#pragma once

#include "game/chat/ui/chat_input.h"
#include "game/chat/ui/ui_chat_service.h"
#include "runtime/value.h"

namespace Pellory {

/// Sends the messages that the player writes in one of the chat channels, and limits their length.
class ChannelSender {
public:
    using Channel = UIChatService::Channel;

    ChannelSender(Channel channel, const Handle<NativeInputField>& field, const char* unfoldingStep,
                  int characterLimit);

    void OnInput(const std::string& text);
    void PopulateCharacterCount(const DictionaryRef& channelTab) const;
    /// Sends the text if it can be sent; see `EnsureCanSend`.
    void Send(const std::string& text) const;

private:
    /// Returns whether the text can be sent. If not, this usually tells the player why.
    bool EnsureCanSend(const std::string& text) const;

    Channel channel;
    Ref<ChatInput> input;
    const char* unfoldingStep;
    int characterLimit;
    /// The length of the text in the input field, in UTF-16 units.
    int inputLength = 0;
};

} // namespace Pellory
