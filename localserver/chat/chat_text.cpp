#include "localserver/chat/chat_text.h"

#include "localserver/common/written.h"
#include "localserver/core/world.h"

namespace LocalServer {

std::string ChatText(const Call& call, const char* lengthSetting) {
    std::string text = WrittenText(call, "message", World::Setting("config").Get(lengthSetting).As<int>());
    // Clients can take a text that begins with a slash for a command, and one that begins with "view://" for an
    // announcement.
    if (text.starts_with('/'))
        throw Refusal("A message can't begin with a slash (/).");
    if (text.starts_with("view://"))
        throw Refusal("A message can't begin with \"view://\".");
    return text;
}

} // namespace LocalServer
