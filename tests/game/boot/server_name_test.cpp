/*
 * Checks which saved data the client finds again after its server configuration has changed. Each
 * launch writes a configuration file, loads it and restarts the application on the same data
 * folder. Changes that leave the server the same must find the old data, changes that lead to
 * another server must find none, and data under the names of earlier builds must carry over.
 * `PlayOnServer` has to come before `SaveData` and `SavedData`, because these work on whichever
 * server is current.
 */
#include "app/launch_settings.h"
#include "app/storage/base_user_key_value_storage.h"
#include "foundation/utility/encoding_utilities.h"
#include "game/core/stores/auth_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "localserver/wire/certificate.h"
#include "platform/device/device.h"
#include "platform/storage/device_storage.h"
#include "runtime/files.h"
#include "tests/game/harness/game_fixture.h"
#include "tests/support/temp_folder.h"

namespace Pellory {
namespace {

using testing::Each;
using testing::IsEmpty;

/// Plays on several servers, one after the other, with the same data folder.
class ServerName : public GameTest {
protected:
    void TearDown() override {
        // This setting is static and outlives the test, so a name left here would reach the next
        // one.
        LaunchSettings::formerServerName.clear();
        GameTest::TearDown();
    }

    // The place of the file matters: a relative `caFile` is looked up from the folder that holds
    // the configuration. The application is stopped before the configuration is overwritten, and
    // starts again with the new one.
    void PlayOnServer(const DictionaryRef& fields, const std::filesystem::path& file) {
        StopApplication();
        WriteFileAtomically(file, Json::Write(fields));
        *configuration = *RemoteClientConfiguration::Load(file);
        configuration->metricsEnabled = false;
        StartApplication();
        // The user's storage is named after the current server's designation, so it has to be made
        // again after each change of server.
        New<BaseUserKeyValueStorage>(configuration->techTreeCacheDesignation, playerId);
    }
    void PlayOnServer(const DictionaryRef& fields) { PlayOnServer(fields, folder.Path() / "client.json"); }

    // The path depends on the current server, so it is worked out at each use and not kept.
    static std::filesystem::path CachedTableFile() { return TechTreeStore::PatchedTechTreePath() / "table"; }

    // The same text goes to all four places, so a single `Each` matcher can check them together.
    void SaveData(const std::string& text) {
        AuthStore::Instance().SetRefreshToken(text);
        BaseUserKeyValueStorage::Instance().SetString("note", text);
        WriteFileAtomically(CachedTableFile(), text);
        appStore.Purchase(New<PlatformProduct>(ProductDefinition{text}));
    }

    /// Returns what the client has saved for the current server: the login, a value in the user's storage, the tables
    /// and a purchase.
    std::vector<std::string> SavedData() {
        // Whatever is missing becomes an empty string, so the result has four entries in any case.
        // `Each(IsEmpty())` then means that nothing was found, and `Each("home's")` fails if even
        // one item is lost.
        const std::vector<Order> orders = appStore.UnconfirmedOrders();
        return {AuthStore::Instance().RefreshToken().value_or(""),
                BaseUserKeyValueStorage::Instance().GetString("note", ""),
                std::filesystem::exists(CachedTableFile()) ? ReadFile(CachedTableFile()) : "",
                orders.empty() ? "" : orders.front().product->definition.id};
    }

    static std::string Identifiers() { return Device::Current().UniqueIdentifier() + Device::Current().AndroidId(); }

    /// Creates a certificate in a folder of this name. Each folder has its own private key.
    std::string MakeCertificate(const std::string& name) {
        // The reference stores the key back in the map. A second call with the same name therefore
        // passes on the key of the first, and the new certificate belongs to the same server.
        std::string& key = keys[name];
        key = LocalServer::Certificate::KeepOrMakeKey(key);
        return LocalServer::Certificate::LoadOrCreate(folder.Path() / name, key, {"home.test"}).file;
    }

    TempFolder folder;
    std::map<std::string, std::string> keys;
};

DictionaryRef WithChanges(const DictionaryRef& fields, const DictionaryRef& changes) {
    // The fields are cloned because a `DictionaryRef` shares its contents. Without this, the
    // changes of one round would stay in `home` for all later rounds.
    const DictionaryRef changed = fields.Clone();
    for (const auto& [field, value] : changes)
        changed.Set(field, value);
    return changed;
}

TEST_F(ServerName, IsTheSameWhateverAnHonestServerChangesAndAnothersIsNot) {
    const std::string certificate = MakeCertificate("own");
    const DictionaryRef home{
        {"appServerDomain", "home.test"}, {"subscriptionServerDomain", "home.test"}, {"caFile", "own/certificate.pem"}};
    PlayOnServer(home);
    SaveData("home's");
    const std::string identifiers = Identifiers();

    // None of these changes makes it another server: ports, the client's secret, the shop, a forum
    // on the same host, other names for the saved data, or the absolute path of the same
    // certificate.
    for (const DictionaryRef& changes : std::vector<DictionaryRef>{
             {{"appServerSecurePort", 8443}, {"subscriptionServerPort", 8443}},
             {{"clientSecret", "new"}, {"IAPEnabled", false}, {"forumEndpoint", "https://home.test/forum"}},
             {{"refreshTokenPrefix", "new"}, {"techTreeCacheDesignation", "../new"}},
             {{"caFile", certificate}}}) {
        SCOPED_TRACE(Json::Write(changes));
        PlayOnServer(WithChanges(home, changes));
        EXPECT_THAT(SavedData(), Each("home's"));
        EXPECT_EQ(Identifiers(), identifiers);
    }
    const std::string before = ReadFile(certificate);
    // This text is no certificate, so the next call has to create a new one, with the key it
    // already has. The assertion makes sure that the file did change. The data must still be
    // found, as the key is the same.
    WriteFileAtomically(certificate, "expired");
    MakeCertificate("own");
    ASSERT_NE(ReadFile(certificate), before);
    PlayOnServer(WithChanges(home, {{"caFile", "../own/certificate.pem"}}), folder.Path() / "elsewhere/client.json");
    EXPECT_THAT(SavedData(), Each("home's"));

    // The file "both.pem" contains two certificates: the server's own, and that of another server. The client must not
    // trust the other server.
    const std::string another = ReadFile(MakeCertificate("other"));
    WriteFileAtomically(folder.Path() / "both.pem", ReadFile(certificate) + another);
    PlayOnServer(WithChanges(home, {{"caFile", "both.pem"}}));
    EXPECT_THAT(SavedData(), Each("home's"));
    // Only the first certificate of the file is left in the configuration, so the second one is
    // dropped and not just left out of the name.
    EXPECT_EQ(configuration->certificate, ReadFile(certificate));

    // `home` sets no prefix itself, so this one results from loading. The second case below writes
    // it into the file without a certificate, and must not reach home's data that way.
    const std::string nameOfHome = configuration->refreshTokenPrefix;
    for (const DictionaryRef& changes : std::vector<DictionaryRef>{
             {{"caFile", "other/certificate.pem"}},
             {{"caFile", ""}, {"refreshTokenPrefix", nameOfHome}, {"techTreeCacheDesignation", nameOfHome}},
             {{"caFile", ""}, {"appServerSecurePort", 8443}},
             {{"appServerDomain", "evil.test"}},
             {{"appServerHostHeader", "evil.test"}},
             {{"subscriptionServerDomain", "evil.test"}},
             {{"subscriptionServerHostHeader", "evil.test"}},
             {{"useSecureWebSocket", false}},
             {{"forumEndpoint", "https://evil.test/forum"}}}) {
        SCOPED_TRACE(Json::Write(changes));
        PlayOnServer(WithChanges(home, changes));
        EXPECT_THAT(SavedData(), Each(IsEmpty()));
        EXPECT_NE(Identifiers(), identifiers);
        // Each round leaves its own data behind, so a case must differ from the cases before it as
        // well as from `home`.
        SaveData("another's");
    }
    // Back at home, the first data must be unchanged by all that the other servers saved.
    PlayOnServer(home);
    EXPECT_THAT(SavedData(), Each("home's"));
    EXPECT_EQ(Identifiers(), identifiers);
}

TEST_F(ServerName, OfTheGamesOwnReplacesThoseOfEarlierBuilds) {
    for (const std::string former : {"local-1", "local-2@"}) {
        SCOPED_TRACE(former);
        // The cut to seven characters leaves "local-1" as it is and turns "local-2@" into
        // "local-2". The secrets are stored under the full name, but the preferences and the table
        // under the cut one.
        const std::string saveName = former.substr(0, 7);
        const std::filesystem::path data = DeviceStorage::DataFolder();
        DeviceStorage::Secrets().Set(former + "_refresh_token", "kept");
        DeviceStorage::Secrets().Set(former + "_device_identifier", "device");
        DeviceStorage::Secrets().Set(former + "_android_id", "android");
        DeviceStorage::Preferences().Set(saveName + ":1:note", "kept");
        WriteFileAtomically(data / ("TechTreeStore-" + saveName) / "table", "kept");
        // The name of this file contains no server, unlike the places above. It is written again
        // in each round, so each former name starts with one open order.
        WriteFileAtomically(data / "app_store_orders.json", R"({"1": {"product_id": "kept"}})");
        LaunchSettings::formerServerName = saveName;
        const DictionaryRef own{{"appServerDomain", saveName}};
        // The second launch shows that the data is still there after the first one has taken it
        // over.
        for (int launch = 1; launch <= 2; ++launch) {
            PlayOnServer(own);
            EXPECT_THAT(SavedData(), Each("kept"));
            EXPECT_EQ(Identifiers(), "deviceandroid");
        }
    }
}

TEST_F(ServerName, OfAnyOtherReplacesThatOfAnEarlierBuild) {
    // The hash depends on every byte of this text, so the order, the quotes and the port have to
    // be exact. The port 443 appears in it although the configuration below names none.
    const std::string former =
        "given@" + EncodingUtilities::Sha256(R"(["","home.test:443","","home.test:443",true,""])");
    DeviceStorage::Secrets().Set(former + "_refresh_token", "kept");
    DeviceStorage::Secrets().Set(former + "_device_identifier", "device");
    const DictionaryRef home{
        {"appServerDomain", "home.test"}, {"subscriptionServerDomain", "home.test"}, {"refreshTokenPrefix", "given"}};
    // The differing server plays first. It must find no login, and it must also leave the old
    // entries alone, because `home` needs them in the next launch.
    PlayOnServer(WithChanges(home, {{"subscriptionServerHostHeader", "evil.test"}}));
    EXPECT_FALSE(AuthStore::Instance().RefreshToken());
    PlayOnServer(home);
    EXPECT_EQ(AuthStore::Instance().RefreshToken(), "kept");
    EXPECT_EQ(Device::Current().UniqueIdentifier(), "device");
}

} // namespace
} // namespace Pellory
