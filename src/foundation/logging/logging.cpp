#include "foundation/logging/logging.h"

#include "engine/scene/component.h"
#include "foundation/logging/console_logger.h"

#include <mutex>

namespace Nuvo {
namespace {

struct Sinks {
    std::mutex mutex;
    std::vector<Ref<IAppLogger>> loggers{New<ConsoleLogger>(LogLevel::DEBUG)};
};

/// The loggers are never destroyed, because destructors of static variables may still write messages.
Sinks& GetSinks() {
    static auto* sinks = new Sinks;
    return *sinks;
}

/// Returns the logger at this index, or null if there are fewer. The list of loggers is only locked during this call,
/// so that a running logger may itself write messages or add loggers.
Ref<IAppLogger> LoggerAt(size_t index) {
    Sinks& sinks = GetSinks();
    const std::lock_guard lock(sinks.mutex);
    return index < sinks.loggers.size() ? sinks.loggers[index] : nullptr;
}

std::string GetTimestamp() {
    return DateTime::UtcNow().ToString("HH:mm:ss.fff: ");
}

std::string BuildFullMessage(std::string_view message, std::span<const Value> arguments) {
    return arguments.empty() ? std::string(message) : FormatValues(message, arguments);
}

std::string NameOf(const Object& sender) {
    if (const auto* node = dynamic_cast<const SceneNode*>(&sender))
        return node->Name();
    // A component only has a name while it is on a node.
    if (const auto* component = dynamic_cast<const Component*>(&sender); component && component->HasNode())
        return component->Name();
    return std::to_string(sender.GetHashCode());
}

} // namespace

std::string Logging::GetLogPrefix(const Object* sender) {
    if (!sender)
        return "Null (0)";
    return Format("{0} ({1})", TypeName(typeid(*sender)), NameOf(*sender));
}

void Logging::AddLogger(Ref<IAppLogger> logger) {
    if (!logger)
        throw ArgumentError("A logger cannot be null");
    const std::lock_guard lock(GetSinks().mutex);
    GetSinks().loggers.push_back(std::move(logger));
}

void Logging::RemoveLogger(const Ref<IAppLogger>& logger) {
    const std::lock_guard lock(GetSinks().mutex);
    std::erase(GetSinks().loggers, logger);
}

void Logging::DoLog(LogLevel level, const Object* context, std::string_view message, Arguments arguments) {
    const std::string line = GetTimestamp() + BuildFullMessage(message, arguments);
    for (size_t i = 0; const Ref<IAppLogger> logger = LoggerAt(i); ++i)
        logger->Log(level, line, context);
}

void Logging::DoLogException(const std::exception& error, const Object* context, std::string_view message,
                             Arguments arguments) {
    const std::string line = GetTimestamp() + BuildFullMessage(message, arguments);
    for (size_t i = 0; const Ref<IAppLogger> logger = LoggerAt(i); ++i)
        logger->LogException(error, line, context);
}

} // namespace Nuvo
