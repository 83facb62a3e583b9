#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to chat, mail, notices and friends.
void RegisterChatTypes(TypeRegistry& registry);

} // namespace Pellory
