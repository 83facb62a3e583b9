#pragma once

#include "platform/device/url_opener.h"

#include <vector>

namespace Pellory {

/// Records the opened URLs. As long as it exists, it replaces the browser.
class RecordingBrowser : public UrlOpener {
public:
    std::vector<std::string> opened;

private:
    void Launch(const std::string& url) override { opened.push_back(url); }
    bool IsRealAddress(const std::string& /*url*/) const override { return true; }
};

} // namespace Pellory
