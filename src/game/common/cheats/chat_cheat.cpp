/*
 * Maps the field names of a cheat and of its arguments to their members, so that cheats can be
 * described as data instead of code.
 */
#include "game/common/cheats/chat_cheat.h"

#include "runtime/fields.h"

namespace Pellory {

void CheatArg::Describe(Fields<CheatArg>& fields) {
    fields.Add("argString", &CheatArg::argString).Add("replacementDelegate", &CheatArg::replacementDelegate);
}

void ChatCheat::Describe(Fields<ChatCheat>& fields) {
    fields.Add("name", &ChatCheat::name)
        .Add("tooltip", &ChatCheat::tooltip)
        .Add("command", &ChatCheat::command)
        .Add("args", &ChatCheat::args);
}

} // namespace Pellory
