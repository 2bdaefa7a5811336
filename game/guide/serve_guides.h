// Lets the libraries below ask and tell the guides. Once, when the hotel is entered; what it says of levels holds from then on.
#pragma once

namespace Vantrel {

void ServeGuides();
void EndGuides();  // the hotel is left

}  // namespace Vantrel
