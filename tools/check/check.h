// Reads all assets with the game's own readers and tells what is wrong, by the files that people write.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace content {

// `assets` is what the build has made of `content`. A line for each mistake: "content/ui/HotelUI/Notice.layout:4: there is no
// picture slto, did you mean slot". In the source files below `code` it looks for texts and sounds that don't exist.
std::vector<std::string> FindMistakes(const std::filesystem::path& content, const std::filesystem::path& assets,
                                      std::vector<std::filesystem::path> code = {});

// A line for each language that lacks some of the English texts: players would see their keys.
std::vector<std::string> FindUntranslated(const std::filesystem::path& content);

// Pictures, sounds and templates whose names stand in no asset and in no source file below the folders of `code`. A name that
// the code puts together, Cat("icon_", kind), counts for all that begin like it.
std::vector<std::string> FindUnused(const std::filesystem::path& content, const std::filesystem::path& assets,
                                    const std::vector<std::filesystem::path>& code);

}  // namespace content
