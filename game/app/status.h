// ./play --status: what is saved in a folder, for support, tests and whoever wonders. Nothing there changes, also while it is played.
#pragma once

#include <string>

namespace Vantrel {

// A line of JSON: {"level":11004,"hotel":11,"coins":230,"diamonds":30,"energy":5}, or {"error":"..."}. True: it is the first.
bool ReadStatus(const std::string& folder, std::string& line);

}  // namespace Vantrel
