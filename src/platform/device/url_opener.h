#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// Opens web pages in the system's browser. A subclass takes the browser's place for as long as it
/// lives. Main thread only.
class UrlOpener {
public:
    UrlOpener(const UrlOpener&) = delete;
    UrlOpener& operator=(const UrlOpener&) = delete;
    virtual ~UrlOpener();

    /// Refuses, with a warning, all but http and https addresses: they may come from the server or a player.
    static void Open(const std::string& url);
    /// Whether `Open` has somewhere to lead to. A button that leads nowhere is better hidden.
    static bool HasPage(const std::string& url);

    /// Runs, on any thread, when the system could not show a page.
    static inline void (*onNoBrowser)() = [] {};
    /// Runs in place of the browser for an example's address.
    static inline void (*onNoPage)() = [] {};

protected:
    UrlOpener();

    virtual void Launch(const std::string& url);
    /// False for an address that is set aside for examples, where nobody can have a page.
    virtual bool IsReachable(const std::string& url) const;

private:
    UrlOpener* previous;
};

} // namespace Engine
