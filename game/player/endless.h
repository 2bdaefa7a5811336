// Something without end for some hours: a booster, energy. It ends by the server's clock. Until the server has told its time, what is
// added goes by the device's, which may be wrong, and is put right then.
#pragma once

#include <cstdint>

namespace Vantrel {

class Endless {
 public:
  std::int64_t Add(std::int64_t end, std::int64_t more);  // milliseconds since 1970; gives the new end
  std::int64_t PutRight(std::int64_t end);  // the server has told its time

 private:
  std::int64_t before_ = 0;  // its end without what was added too early
  std::int64_t at_ = 0, more_ = 0, end_ = 0;
};

}  // namespace Vantrel
