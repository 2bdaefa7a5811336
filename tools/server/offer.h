// What the server has on offer: the files of content/live, and the texts that they name. What somebody changes there counts at once.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <string>

namespace Vantrel::ServerSide {
using Json = nlohmann::ordered_json;

class Offer {
 public:
  explicit Offer(std::string content) : content_(std::move(content)) {}

  // "live/mails.json". Nothing in it when the file is missing; what it had before when it is damaged. Both are logged.
  const Json& File(const std::string& name);

 private:
  struct Kept {
    std::filesystem::file_time_type changed;
    Json json;
  };
  const std::string content_;
  std::map<std::string, Kept> files_;
};

}  // namespace Vantrel::ServerSide
