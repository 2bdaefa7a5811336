// Makes a hotel's map scene from its file in content/maps (docs/hotels.md). The scene has all node names that levels look for.
#pragma once

#include <string>
#include <string_view>

namespace hotel {

struct MapFiles {
  std::string scene;  // a template (engine/scene/template.h)
  std::string areas;  // JSON: a ResponseAreaConfig for each facility
};

// `json` is the content of `file`, and `name` becomes the name of the scene's root. Throws std::runtime_error with one line per
// mistake in the file: "maps/Map11.json:12: ...".
MapFiles MakeMap(std::string_view file, std::string_view name, std::string_view json);

}  // namespace hotel
