#pragma once

#include "runtime/namespaces.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// The headers of a request, in the order in which they are sent. Names ignore case.
class HttpHeaders {
public:
    struct Header {
        std::string name;
        std::string value;
    };

    /// Whether it may not stand in a header: a line break would begin another, or another request.
    static bool IsControl(char c) { return (c >= 0 && c < ' ') || c == 127; }

    /// Replaces any header of that name.
    void Set(std::string name, std::string value);
    /// Keeps any header of that name. Leaves out control characters, as in a token that a server made up.
    void Add(std::string name, std::string value);

    /// The first value under a name.
    std::optional<std::string> Get(std::string_view name) const;

    auto begin() const { return headers.begin(); }
    auto end() const { return headers.end(); }

private:
    std::vector<Header> headers;
};

} // namespace Engine
