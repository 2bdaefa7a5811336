// Makes a hotel's map scene of what people write in content/maps (docs/hotels.md), with every name that the level looks for.
#pragma once

#include <string>
#include <string_view>

namespace hotel {

struct MapFiles {
  std::string scene;  // a template (engine/scene/template.h)
  std::string areas;  // JSON: a ResponseAreaConfig for each facility
};

// `file` and `name` are for messages and for the scene's root. Throws std::runtime_error that lists all that is wrong, a line
// each: "maps/map11.json:12: ...".
MapFiles MakeMap(std::string_view file, std::string_view name, std::string_view json);

}  // namespace hotel
