#pragma once

#include "runtime/namespaces.h"

#include <array>
#include <stdexcept>
#include <string>
#include <typeinfo>

namespace Engine {

/// The base class of all errors that this program throws. Each error stores the call stack of the place where it was
/// created.
class Error : public std::runtime_error {
public:
    explicit Error(const std::string& message);

    /// Returns the call stack with one frame per line, each as a module and an offset. `llvm-symbolizer` converts these
    /// to a file and a line.
    std::string StackTrace() const;

private:
    std::array<void*, 16> frames{};
    int frameCount = 0;
};

// clang-format off
struct ArgumentError : Error { using Error::Error; };
struct ArgumentOutOfRangeError : ArgumentError { using ArgumentError::ArgumentError; };
struct FormatError : Error { using Error::Error; };
struct InvalidCastError : Error { using Error::Error; };
struct InvalidOperationError : Error { using Error::Error; };
struct IoError : Error { using Error::Error; };
struct KeyNotFoundError : Error { using Error::Error; };
struct NotImplementedError : Error { using Error::Error; };
struct NullReferenceError : Error { using Error::Error; };
struct OverflowError : Error { using Error::Error; };
/// Thrown for data that is malformed or has the wrong type. The message usually begins with the place of the mistake.
struct DataError : Error { using Error::Error; };
// clang-format on

/// Returns the stack trace of an `Error`. Empty for all other exceptions.
std::string StackTraceOf(const std::exception& error);

/// A type's name with its namespace, as in "Nuvo::Logging".
std::string TypeName(const std::type_info& type);

/// A type's name without namespaces or template arguments, as in "Logging".
std::string ShortTypeName(const std::type_info& type);

} // namespace Engine
