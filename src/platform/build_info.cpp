/*
 * Answers with values that are fixed when the program is compiled, where `NDEBUG` rules out a
 * debug build.
 */
#include "platform/build_info.h"

namespace Engine {

std::string ApplicationIdentifier() {
    return "local.nuvo.pellory";
}

std::string ApplicationVersion() {
    return PELLORY_VERSION;
}

std::string BuildCommit() {
    return PELLORY_COMMIT;
}

bool IsDebugBuild() {
#ifdef NDEBUG
    return false;
#else
    return true;
#endif
}

} // namespace Engine
