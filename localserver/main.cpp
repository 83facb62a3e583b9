#include "localserver/server.h"
#include "runtime/user_folders.h"

#include <CLI/CLI.hpp>

#include <csignal>
#include <iostream>

namespace {

using namespace LocalServer;

void ServeUntilInterrupted(const ServerOptions& options) {
    // Blocks the signals before the server's thread exists. That thread inherits this, so only `sigwait` below receives
    // them.
    sigset_t stopSignals;
    sigemptyset(&stopSignals);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        struct sigaction current;
        sigaction(signal, nullptr, &current);
        // Leaves out a signal that the process ignores, such as SIGHUP under `nohup`. `sigwait` would receive it
        // nevertheless.
        if (current.sa_handler != SIG_IGN)
            sigaddset(&stopSignals, signal);
    }
    pthread_sigmask(SIG_BLOCK, &stopSignals, nullptr);

    const Server server(options);
    const std::filesystem::path configFile = server.WriteClientConfiguration();
    std::cout << "Serving on https://" << Server::host << ":" << server.Port() << "\n"
              << "Play with: pellory --config " << configFile << std::endl;

    int received = 0;
    sigwait(&stopSignals, &received);
}

} // namespace

int main(int argc, char** argv) {
    ServerOptions options{.folder = UserDataFolder() / "pellory-server"};
    CLI::App commandLine("The stand-in game server of Pellory, on loopback only.", "pellory-server");
    commandLine.add_option("--port", options.port, "The port to listen on; a free one by default")
        ->check(CLI::Range(0, 65535));
    commandLine.add_option("--data-dir", options.folder, "Where the certificate and the saved state are kept")
        ->capture_default_str();
    CLI11_PARSE(commandLine, argc, argv);

    try {
        ServeUntilInterrupted(options);
    } catch (const std::exception& error) {
        std::cerr << "pellory-server: " << error.what() << "\n";
        return EXIT_FAILURE;
    }
}
