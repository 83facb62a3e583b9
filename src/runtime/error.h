#pragma once

#include "runtime/namespaces.h"

#include <array>
#include <stdexcept>
#include <string>
#include <typeinfo>

namespace Engine {

/// Base of everything this program throws. Remembers where it was made.
class Error : public std::runtime_error {
public:
    explicit Error(const std::string& message);

    /// One frame to a line, as module and offset, which `llvm-symbolizer` turns into file and line.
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
/// Data that is malformed or does not fit its type. The message begins with the place.
struct DataError : Error { using Error::Error; };
// clang-format on

/// The stack trace of one of our errors; empty for any other exception.
std::string StackTraceOf(const std::exception& error);

/// A type's name with its namespace, as in "Nuvo::Logging".
std::string TypeName(const std::type_info& type);

/// A type's name without namespaces or template arguments, as in "Logging".
std::string ShortTypeName(const std::type_info& type);

} // namespace Engine
