// One line a message, with its severity. A shipping build keeps none of them.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/text.h"

namespace engine {

enum class Severity { Info, Warning, Error };

#ifdef VANTREL_SHIPPING
inline constexpr bool kShipping = true;
#else
inline constexpr bool kShipping = false;
#endif

using LogSink = std::function<void(Severity, const std::string& line)>;
LogSink SetLogSink(LogSink sink);  // gives the one before; called under a lock, from any thread
void Log(Severity severity, const std::string& line);

template <class... T>
void LogInfo(const T&... pieces) {
  if constexpr (!kShipping) Log(Severity::Info, Cat(pieces...));
}
template <class... T>
void LogWarning(const T&... pieces) {
  if constexpr (!kShipping) Log(Severity::Warning, Cat(pieces...));
}
template <class... T>
void LogError(const T&... pieces) {
  if constexpr (!kShipping) Log(Severity::Error, Cat(pieces...));
}

// Logs the exception that is being handled: "<place>: <what>".
void LogException(std::string_view place);
// Hears of each of them while it is being handled, on any thread, also where no log is kept; nullptr: nobody does.
using FaultListener = void (*)(std::string_view place);
void SetFaultListener(FaultListener listener);

// Runs a call that must not take the frame down with it; what it throws is logged with its place.
template <class F>
bool Guarded(std::string_view place, F&& call) {
  try {
    call();
    return true;
  } catch (...) {
    LogException(place);
    return false;
  }
}

// Keeps all lines away from the console while it lives, for tests that look at them.
class LogCapture {
 public:
  LogCapture();
  ~LogCapture();
  bool Has(std::string_view part) const;
  std::vector<std::string> lines, errors;  // the second: those of them that tell of one

 private:
  LogSink before_;
};

}  // namespace engine
