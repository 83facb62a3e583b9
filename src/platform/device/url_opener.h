#pragma once

#include "runtime/namespaces.h"

#include <string>

namespace Engine {

/// Opens web pages in the system's browser. An object of a subclass replaces the browser for as long as it exists. Only
/// for the main thread.
class UrlOpener {
public:
    UrlOpener(const UrlOpener&) = delete;
    UrlOpener& operator=(const UrlOpener&) = delete;
    virtual ~UrlOpener();

    /// Opens a page in the browser. The address may come from the server or another player. So this only logs a warning
    /// if it isn't a valid HTTP or HTTPS address.
    static void Open(const std::string& url);
    /// Whether the address could lead to a web page. Returns false for an invalid address, and for an example such as
    /// "https://example.org". A button that opens such an address should be hidden.
    static bool HasPage(const std::string& url);

    /// Runs if no browser could show a page. This may happen on any thread.
    static inline void (*onNoBrowser)() = [] {};
    /// Runs instead of opening the browser if the address is only an example, such as "https://example.org".
    static inline void (*onNoPage)() = [] {};

protected:
    UrlOpener();

    virtual void Launch(const std::string& url);
    /// Returns false for addresses that are reserved for examples, such as "example.org". Nobody can have a page there.
    virtual bool IsRealAddress(const std::string& url) const;

private:
    UrlOpener* previous;
};

} // namespace Engine
