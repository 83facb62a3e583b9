#include "localserver/chat/chat_text.h"

#include "localserver/common/written.h"
#include "localserver/core/world.h"

namespace LocalServer {

std::string ChatText(const Call& call, const char* lengthSetting) {
    std::string text = Written(call, "message", World::Setting("config").Get(lengthSetting).As<int>());
    if (text.starts_with('/'))
        throw Refusal("There are no commands here.");
    if (text.starts_with("view://"))
        throw Refusal("Please write that differently.");
    return text;
}

} // namespace LocalServer
