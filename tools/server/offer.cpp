#include "tools/server/offer.h"

#include <fstream>

#include "engine/base/log.h"

namespace Vantrel::ServerSide {

const Json& Offer::File(const std::string& name) {
  const std::string path = content_ + "/" + name;
  std::error_code missing;
  const auto changed = std::filesystem::last_write_time(path, missing);
  auto [file, isNew] = files_.try_emplace(name);
  if (!isNew && file->second.changed == changed) return file->second.json;
  file->second.changed = changed;
  engine::Guarded(path, [&] {
    if (missing) throw std::runtime_error("it is missing");
    file->second.json = Json::parse(std::ifstream(path));
  });
  return file->second.json;
}

}  // namespace Vantrel::ServerSide
