#include "localserver/chat/chat_text.h"

#include "localserver/common/written.h"
#include "localserver/core/world.h"

namespace LocalServer {

std::string ChatText(const Call& call, const char* lengthSetting) {
    std::string text = WrittenText(call, "message", World::Setting("config").Get(lengthSetting).As<int>());
    // Clients would take such texts for a command, or for a view to show.
    if (text.starts_with('/'))
        throw Refusal("A message can't begin with a slash (/).");
    if (text.starts_with("view://"))
        throw Refusal("A message can't begin with \"view://\".");
    return text;
}

} // namespace LocalServer
