#include "app/launch_settings.h"
#include "engine/data/type_registry.h"
#include "engine/window/runner.h"
#include "foundation/localization/localization_service.h"
#include "foundation/singletons/singleton_utility.h"
#include "game/boot/game_registration.h"
#include "game/boot/startup/secrets_gate.h"
#include "game/common/ui/view_preview.h"
#include "localserver/server.h"
#include "net/client_information_utility.h"
#include "platform/storage/device_storage.h"
#include "runtime/console.h"

#include <CLI/CLI.hpp>
#include <malloc.h>

namespace {

using namespace Pellory;

struct Options {
    std::filesystem::path dataFolder;
    std::optional<std::filesystem::path> configFile;
    std::optional<std::string> previewedView;
    RunOptions run{.title = "Pellory"};
};

void Play(const Options& options) {
    const DeviceStorage storage(options.dataFolder.empty() ? DeviceStorage::DefaultFolder() : options.dataFolder,
                                SecretPlace::SystemKeyring);
    std::optional<LocalServer::Server> server;
    if (!options.configFile) {
        server.emplace(LocalServer::ServerOptions{.folder = DeviceStorage::DataFolder() / "server"});
        // Earlier builds stored the game's data for this server under the name of the server's save.
        LaunchSettings::formerServerName = server->SaveName();
    }
    LaunchSettings::serverConfiguration =
        RemoteClientConfiguration::Load(server ? server->WriteClientConfiguration() : *options.configFile);

    Runner runner(options.run);
    SecretsGate::EnterGame();
    runner.Run();
    // Destroys the singletons, because some of them keep the network thread alive. This thread must end before the
    // process cleans up the libraries that the thread uses.
    SingletonUtility::ClearSingletonInstances();
}

void Preview(const Options& options) {
    Runner runner(options.run);
    LocalizationService::ChooseLanguage({ClientInformationUtility::GetLocale().value_or("")});
    ViewPreview::Open(*options.previewedView);
    runner.Run();
}

/// Returns an error message unless the text is a number from 0 to 1e9. Unlike `CLI::Range`, this also rejects "nan".
std::string CheckSeconds(const std::string& text) {
    double seconds = -1;
    return CLI::detail::lexical_cast(text, seconds) && seconds >= 0 && seconds <= 1e9
               ? ""
               : "Expected a number of seconds, found " + text;
}

} // namespace

int main(int argc, char** argv) {
    // Makes the allocator return memory to the system when more than 4 MB are free at the end of a heap. Otherwise,
    // each worker thread would keep the memory that its largest pictures needed. An allocation of 16 MB or more, such
    // as a large texture, gets its own memory mapping.
    mallopt(M_TRIM_THRESHOLD, 4 << 20);
    mallopt(M_MMAP_THRESHOLD, 16 << 20);

    Options options;
    CLI::App commandLine("Pellory, a strategy and city-building game.", "pellory");
    commandLine
        .add_option("--config", options.configFile, "Play on the server that this file names, not the local one")
        ->type_name("FILE.json");
    commandLine.add_option("--data-dir", options.dataFolder, "Where the player's data is kept")->type_name("DIR");
    commandLine.add_option("--preview", options.previewedView, "Show one view with its preview data, not the game")
        ->type_name("ADDRESS");
    commandLine.add_flag("--headless", options.run.headless, "Run without a window");
    commandLine.add_option("--seconds", options.run.seconds, "Quit in the orderly way after this long")
        ->type_name("N")
        ->check(CheckSeconds);
    commandLine.add_option("--screenshot", options.run.screenshot, "Save the last frame")->type_name("FILE.png");
    CLI11_PARSE(commandLine, argc, argv);

    try {
        RegisterGameTypes(TypeRegistry::Instance());
        if (options.previewedView)
            Preview(options);
        else
            Play(options);
    } catch (const std::exception& error) {
        // Logs with `Console`, which replaces control characters. The message may contain text from a server's file,
        // and control characters in it could affect the terminal.
        Console::LogError(error.what());
        return EXIT_FAILURE;
    }
}
