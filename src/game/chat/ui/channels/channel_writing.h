#pragma once

#include "game/chat/ui/chat_input.h"
#include "game/chat/ui/ui_chat_service.h"
#include "runtime/value.h"

namespace Pellory {

/// What the player writes to everybody on one channel.
class ChannelWriting {
public:
    using Channel = UIChatService::Channel;

    ChannelWriting(Channel channel, const Handle<NativeInputField>& field, const char* unfoldingStep,
                   int characterLimit);

    void OnInput(const std::string& text);
    void PopulateCharacterCount(const ValueDictionary& channelTab) const;
    /// When it may not be sent, the player is told why.
    void Send(const std::string& text) const;

private:
    bool CanSend(const std::string& text) const;

    Channel channel;
    Ref<ChatInput> input;
    const char* unfoldingStep;
    int characterLimit;
    /// In UTF-16 units.
    int characterCount = 0;
};

} // namespace Pellory
