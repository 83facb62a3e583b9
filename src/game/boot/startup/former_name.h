#pragma once

namespace Pellory {

/// Renames the data that earlier builds have saved, so that this build finds it. The names of saved data contain the
/// server's name, which was different in earlier builds.
void RenameDataOfEarlierBuilds();

} // namespace Pellory
