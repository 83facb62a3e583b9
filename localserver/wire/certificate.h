#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace LocalServer {

/// A self-signed certificate and its key. A client trusts the server by naming `file` as its authority.
struct Certificate {
    std::filesystem::path file;
    /// In PEM form. Clients know the server by it.
    std::string key;

    /// `former` if that is one, or else a new one.
    static std::string MakeKey(const std::string& former = {});

    /// The one kept in `folder`, made anew when it is missing, damaged, expired or for another key. `names` are the
    /// host names and addresses that a new one vouches for.
    static Certificate LoadOrCreate(const std::filesystem::path& folder, const std::string& key,
                                    const std::vector<std::string>& names);
};

} // namespace LocalServer
