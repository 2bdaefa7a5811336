// Lets the libraries below open the windows of this folder. Once, when the game starts.
#pragma once

namespace Vantrel {

void ServeLobby();

}  // namespace Vantrel
