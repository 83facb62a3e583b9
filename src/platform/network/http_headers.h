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

    /// Replaces any header of that name.
    void Set(std::string name, std::string value);
    /// Keeps any header of that name.
    void Add(std::string name, std::string value) { headers.push_back({std::move(name), std::move(value)}); }

    /// The first value under a name.
    std::optional<std::string> Get(std::string_view name) const;

    auto begin() const { return headers.begin(); }
    auto end() const { return headers.end(); }

private:
    std::vector<Header> headers;
};

} // namespace Engine
