#pragma once

#include "foundation/logging/app_logger.h"
#include "runtime/console.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <filesystem>
#include <vector>

namespace Nuvo {

/// The configuration of a deployment: the servers that the client connects to, and the features that are enabled.
struct RemoteClientConfiguration : Object {
    struct CustomHeader {
        static void Describe(Fields<CustomHeader>& fields);

        std::string header;
        std::string value;
    };

    static constexpr std::string_view TECH_TREE_CACHE_PREFIX = "TechTreeStore";

    static void Describe(Fields<RemoteClientConfiguration>& fields);

    /// The values that ship with the build.
    static Ref<RemoteClientConfiguration> LoadShipped();

    /// The shipped values, overridden by those in a JSON file. A relative `caFile` starts at the folder of that file.
    /// If the file is invalid, the exception names the file and the field.
    static Ref<RemoteClientConfiguration> Load(const std::filesystem::path& file);

    const std::string& AppServerUrl() const { return appServerDomain; }
    const std::string& SubscriptionServerUrl() const { return subscriptionServerDomain; }

    /// The content delivery network, or the asset server if there is none or `SkipAssetServerCDN` was called.
    const std::string& AssetServerUrl() const { return UsesCdn() ? assetServerCDN : assetServerDomain; }
    const std::string& AssetServerHostHeader() const { return UsesCdn() ? assetServerCDN : assetServerHostHeader; }
    void SkipAssetServerCDN() { assetServerIndex = 1; }

    /// The folder of the cached configuration tables, with a leading slash.
    std::string TechTreeCache() const;

    std::string gameIdString;
    /// A secret that the client shares with the server, and sends with every login.
    std::string clientSecret;
    /// The path of a PEM file with the certificate to trust instead of the system's root certificates, or empty.
    std::string caFile;
    /// The certificate that was read from `caFile`.
    std::string certificate;

    std::string appServerDomain;
    std::vector<std::string> appServerIPBackups;
    std::string appServerHostHeader;
    std::vector<CustomHeader> appServerHeaders;
    int appServerInsecurePort = 0;
    int appServerSecurePort = 0;
    /// Whether the certificate of a server with a numeric address must be valid for `appServerHostHeader`. Certificates
    /// are verified in any case.
    bool validateSSLCertificate = false;
    /// Whether the server supports the header "Idempotency-Key". Such a server serves only the first of several calls
    /// with the same key, and gives the same answer to all. So the client can repeat a payment until it is answered,
    /// and the player pays only once.
    bool idempotencyKeysEnabled = false;

    std::string subscriptionServerDomain;
    std::vector<std::string> subscriptionServerIPBackups;
    std::string subscriptionServerHostHeader;
    int subscriptionServerPort = 0;
    bool useSecureWebSocket = false;

    std::string assetServerFormat = "https://{0}/{1}";
    std::string assetServerCDN;
    std::string assetServerDomain;
    std::vector<std::string> assetServerIPBackups;
    std::string assetServerHostHeader;

    std::string forumEndpoint;
    /// Links that begin with this text open the forum.
    std::string forumWeburl;
    bool useBundledTechtree = false;
    bool shouldCacheDNSResults = false;
    /// Part of the name under which the configuration tables and the user's preferences are stored.
    std::string techTreeCacheDesignation;
    /// Part of the name under which the login and other data for this server are stored. `Load` replaces this and
    /// `techTreeCacheDesignation` with a text that identifies the server.
    std::string refreshTokenPrefix;
    /// The name under which an earlier build stored the login for this server. `Load` computes it.
    std::string formerName;
    bool IAPEnabled = false;
    bool QueueGetProducts = true;

    bool enableDebugLogging = false;
    bool enableDebugButtons = false;
    LogLevel debugLogLevel = LogLevel::ERROR;
    LogType debugLogType = {};
    bool expectCheatsEnabled = true;

    bool helpwrenEnabled = false;
    std::string helpwrenEndpoint;
    std::string helpwrenProductToken;
    int helpwrenPollIntervalInSeconds = 0;
    bool metricsEnabled = false;
    bool localizationEnabled = false;

private:
    bool UsesCdn() const { return assetServerIndex == 0 && !assetServerCDN.empty(); }

    int assetServerIndex = 0;
};

} // namespace Nuvo
