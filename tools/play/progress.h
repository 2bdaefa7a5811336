// A player's game, begun anew.
#pragma once

namespace Vantrel {

bool BeginNewGame(unsigned seed);  // the first profile and the tables, in the running world; false: the tables can't be read

}  // namespace Vantrel
