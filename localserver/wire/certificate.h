#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace LocalServer {

/// A self-signed certificate and its private key. To trust the server, a client names `file` as its certificate
/// authority.
struct Certificate {
    std::filesystem::path file;
    /// The private key, in PEM form. Clients recognise the server by the public key that belongs to it.
    std::string key;

    /// Returns `previousKey` if it contains a private key. Otherwise returns a new key.
    static std::string KeepOrMakeKey(const std::string& previousKey = {});

    /// Loads the certificate from `folder`. Replaces it if it is missing, damaged, expired or made for another key.
    /// `names` are the host names and addresses for which a new certificate is valid.
    static Certificate LoadOrCreate(const std::filesystem::path& folder, const std::string& keyPem,
                                    const std::vector<std::string>& names);
};

} // namespace LocalServer
