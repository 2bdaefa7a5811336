// Starts a new game for the tools in this folder.
#pragma once

#include <cstdint>

namespace Vantrel {

constexpr std::int64_t kNewYearsNoon = 1'767'268'800'000;  // 1 January 2026, 12:00

// Creates a new profile and reads the tables. A World must exist. Returns false if a table can't be read.
bool BeginNewGame(unsigned seed, std::int64_t now = kNewYearsNoon);

}  // namespace Vantrel
