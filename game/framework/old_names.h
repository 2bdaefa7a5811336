// Spellings that are being replaced in these days; gone once nothing uses them any more.
#pragma once

namespace Vantrel {

namespace CommonUtils {
using namespace ::Vantrel;
}
namespace Global {
using namespace ::Vantrel;
}

}  // namespace Vantrel
