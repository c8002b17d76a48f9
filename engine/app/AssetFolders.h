#pragma once

#include <string>
#include <vector>

// Otherwise it has been installed, and its assets are nobody's work.
bool RunsWhereItWasBuilt();

// Where this program's assets lie, in the order of Assets::AddFolder: beside it, and in its checkout or, when it is not
// run from the folder that it was built in, under the prefix that it is installed in.
std::vector<std::string> AssetFolders();

// What to tell the player when there are none; otherwise empty.
std::string WhyAssetsAreMissing();
