// What the server has on offer: the files of content/live, and the texts that they name. What somebody changes there counts at once.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>

#include "engine/base/date.h"

namespace google::protobuf {
class Message;
}

namespace Vantrel::ServerSide {
using Json = nlohmann::ordered_json;

using engine::kDay;
inline std::int64_t DayOf(std::int64_t moment) { return moment / kDay * kDay; }  // its first moment, in UTC

// One of the times at which something is on.
struct Occasion {
  std::int64_t start, end;
  int number;
  std::string Name(const Json& id) const;  // "rose_week", "rose_week-2": what comes again begins from nothing
};
// The one that isn't over yet, by the "when" of a row; `grace`: milliseconds that it still counts behind its end.
//   {"first_day": 8, "days": 14, "every_days": 28}        from the player's eighth day on
//   {"date": "2026-02-09", "days": 7, "every_years": 1}
std::optional<Occasion> NextOccasion(const Json& when, std::int64_t playersFirstDay, std::int64_t now, std::int64_t grace = 0);

// A row's columns into the fields of their names. What a text field needs as JSON may be written as such.
void Fill(google::protobuf::Message& message, const Json& row);

class Offer {
 public:
  explicit Offer(std::string content) : content_(std::move(content)) {}

  // "live/mails.json". Nothing in it when the file is missing; what it had before when it is damaged. Both are logged.
  const Json& File(const std::string& name);
  std::vector<std::string> FilesIn(const std::string& folder) const;  // by their names: "live/activities/rose_week.json"
  std::string PathOf(const std::string& name) const { return content_ + "/" + name; }

  // "Mail_welcome_title" by language; as it is where there is no such text.
  const std::map<std::string, std::string>& Texts(const std::string& key);
  std::string Text(const std::string& key, const std::string& language);  // in English where that language lacks it

 private:
  struct Kept {
    std::filesystem::file_time_type changed;
    Json json;
  };
  const std::string content_;
  std::map<std::string, Kept> files_;
  std::map<std::string, std::map<std::string, std::string>> texts_;
};

}  // namespace Vantrel::ServerSide
