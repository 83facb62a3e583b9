#pragma once

#include "runtime/namespaces.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// The headers of a request, in the order in which they are sent. Upper and lower case make no difference in their
/// names.
class HttpHeaders {
public:
    struct Header {
        std::string name;
        std::string value;
    };

    /// Whether this is a control character, such as a line break. Headers must not contain control characters, because
    /// a line break would begin another header.
    static bool IsControl(char c) { return (c >= 0 && c < ' ') || c == 127; }

    /// Sets a header. This removes all others with the same name.
    void Set(std::string name, std::string value);
    /// Adds a header, even if there is another with the same name. Control characters in the value are left out,
    /// because the value may come from a server.
    void Add(std::string name, std::string value);

    /// Returns the value of the first header with this name, or nothing if there is none.
    std::optional<std::string> Get(std::string_view name) const;

    auto begin() const { return headers.begin(); }
    auto end() const { return headers.end(); }

private:
    std::vector<Header> headers;
};

} // namespace Engine
