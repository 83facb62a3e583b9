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

    /// Loads the configuration that ships with the build.
    static Ref<RemoteClientConfiguration> LoadShipped();

    /// Loads the shipped configuration, and then the JSON file `file`, whose values take precedence. If `caFile` is a
    /// relative path, it is relative to the folder of `file`. Throws if the file is invalid.
    static Ref<RemoteClientConfiguration> Load(const std::filesystem::path& file);

    const std::string& AppServerUrl() const { return appServerDomain; }
    const std::string& SubscriptionServerUrl() const { return subscriptionServerDomain; }

    /// The host from which assets are downloaded: the content delivery network if there is one, or else the asset
    /// server. After `SkipAssetServerCDN`, it is always the asset server.
    const std::string& AssetServerUrl() const { return UsesCdn() ? assetServerCDN : assetServerDomain; }
    const std::string& AssetServerHostHeader() const { return UsesCdn() ? assetServerCDN : assetServerHostHeader; }
    void SkipAssetServerCDN() { assetServerIndex = 1; }

    /// Returns the name under which the login and other data for this server are stored.
    const std::string& StorageName() const { return refreshTokenPrefix; }
    /// The path of the folder in which the tech tree is cached. It is relative to the data folder, but has a leading
    /// slash.
    std::string TechTreeCache() const;

    std::string gameIdString;
    /// A secret that the client shares with the server, and sends with every login.
    std::string clientSecret;
    /// The path of a PEM file with the certificate to trust instead of the system's root certificates, or empty.
    std::string caFile;
    /// The certificate that `Load` has read from `caFile`.
    std::string certificate;

    std::string appServerDomain;
    std::vector<std::string> appServerIPBackups;
    std::string appServerHostHeader;
    std::vector<CustomHeader> appServerHeaders;
    int appServerInsecurePort = 0;
    int appServerSecurePort = 0;
    /// For a game server with a numeric address: whether its certificate must be valid for the name
    /// `appServerHostHeader`. If false, it must be valid for the address. The certificate is verified in both cases.
    bool validateSSLCertificate = false;
    /// Whether the server supports the header "Idempotency-Key": if several calls have the same key, the server serves
    /// only the first. So the client can repeat a payment until it is answered, and the player pays only once.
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
    /// Links that begin with this text lead to the forum. A tap on such a link opens two pages: first `forumEndpoint`,
    /// which receives the player's access token, and then the linked page.
    std::string forumWeburl;
    bool useBundledTechtree = false;
    bool shouldCacheDNSResults = false;
    /// Part of the names under which the cached tech tree and the user's preferences are stored.
    std::string techTreeCacheDesignation;
    /// Part of the names under which the login and other data for this server are stored. `Load` replaces the value
    /// from the configuration file with a text that identifies the server. It does the same with
    /// `techTreeCacheDesignation`.
    std::string refreshTokenPrefix;
    /// The name under which an earlier build stored the login for this server. `Load` computes it.
    std::string formerStorageName;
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
