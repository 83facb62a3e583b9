#pragma once

#include "foundation/logging/app_logger.h"
#include "runtime/console.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <filesystem>
#include <vector>

namespace Nuvo {

/// A deployment: which servers the client talks to, and the switches that go with them.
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

    /// The shipped values, with those of a JSON file over them; a relative `caFile` starts at that file. What it
    /// throws names the file and the field.
    static Ref<RemoteClientConfiguration> Load(const std::filesystem::path& file);

    const std::string& AppServerUrl() const { return appServerDomain; }
    const std::string& SubscriptionServerUrl() const { return subscriptionServerDomain; }

    /// The content delivery network, unless there is none or it has been skipped.
    const std::string& AssetServerUrl() const { return UsesCdn() ? assetServerCDN : assetServerDomain; }
    const std::string& AssetServerHostHeader() const { return UsesCdn() ? assetServerCDN : assetServerHostHeader; }
    void SkipAssetServerCDN() { assetServerIndex = 1; }

    /// The folder of the cached configuration tables, with a leading slash.
    std::string TechTreeCache() const;

    std::string gameIdString;
    /// Shared with the server, and sent with every login.
    std::string clientSecret;
    /// Holds the certificate to trust, in PEM form, in place of the system's roots.
    std::string caFile;
    /// What was found there.
    std::string certificate;

    std::string appServerDomain;
    std::vector<std::string> appServerIPBackups;
    std::string appServerHostHeader;
    std::vector<CustomHeader> appServerHeaders;
    int appServerInsecurePort = 0;
    int appServerSecurePort = 0;
    /// Checks the certificate of a server given by its address against `appServerHostHeader`.
    /// Certificates are verified either way.
    bool validateSSLCertificate = false;
    /// The server serves only the first of the calls that have the same "Idempotency-Key", and answers them all alike.
    /// Any other would charge the player for each, so only with this are calls sent until they are answered.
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
    /// A link that starts with this opens the forum.
    std::string forumWeburl;
    bool useBundledTechtree = false;
    bool shouldCacheDNSResults = false;
    /// Names the table cache and the per-user storage.
    std::string techTreeCacheDesignation;
    /// Names the stored login, and whatever else is kept for the server. Once loaded, both are one name that says who
    /// the server is, whatever the file calls it.
    std::string refreshTokenPrefix;
    /// Under which an earlier build kept its login. Worked out like that.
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
