#include "runtime/error.h"

#include <cxxabi.h>
#include <execinfo.h>

#include <cstdlib>
#include <memory>

namespace Engine {
namespace {

template <class T>
using MallocPtr = std::unique_ptr<T, decltype([](T* memory) { std::free(memory); })>;

} // namespace

Error::Error(const std::string& message) : std::runtime_error(message) {
    frameCount = backtrace(frames.data(), static_cast<int>(frames.size()));
}

std::string Error::StackTrace() const {
    const MallocPtr<char*> symbols(backtrace_symbols(frames.data(), frameCount));
    std::string trace;
    // The first frame is the constructor of the error.
    for (int i = 1; symbols && i < frameCount; ++i)
        trace.append(i > 1 ? "\n  at " : "  at ").append(symbols.get()[i]);
    return trace;
}

std::string StackTraceOf(const std::exception& error) {
    const auto* engineError = dynamic_cast<const Error*>(&error);
    return engineError ? engineError->StackTrace() : std::string();
}

std::string TypeName(const std::type_info& type) {
    const MallocPtr<char> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr));
    return name ? name.get() : type.name();
}

std::string ShortTypeName(const std::type_info& type) {
    std::string name = TypeName(type);
    name = name.substr(0, name.find('<'));
    const size_t scope = name.rfind("::");
    return scope == std::string::npos ? name : name.substr(scope + 2);
}

} // namespace Engine
