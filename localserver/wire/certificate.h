#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace LocalServer {

/// A self-signed certificate and its key. A client trusts the server by naming `file` as its authority.
struct Certificate {
    std::filesystem::path file;
    std::filesystem::path keyFile;

    /// The one kept in `folder`, made anew when it is missing, damaged or expired. Its key is made only once for each
    /// save, since clients know the server by it. `names` are the host names and addresses that a new one vouches for.
    static Certificate LoadOrCreate(const std::filesystem::path& folder, const std::string& saveName,
                                    const std::vector<std::string>& names);
};

} // namespace LocalServer
