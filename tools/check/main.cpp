// check_content CONTENT ASSETS CODE...: tells what is wrong with the assets, and in "ASSETS.unused.txt" which files and columns nothing uses.
#include <cstdio>
#include <fstream>
#include <iterator>

#include "engine/base/log.h"
#include "tools/check/check.h"
#include "tools/check/tables.h"
#include "tools/content/build.h"

int main(int count, char** words) {
  if (count < 4) {
    std::fprintf(stderr, "check_content CONTENT ASSETS CODE...\n");
    return 2;
  }
  try {
    std::vector<std::string> mistakes = content::FindMistakes(words[1], words[2], {words + 3, words + count});
    for (const std::string& mistake : mistakes) std::fputs(content::AsErrors(mistake).c_str(), stderr);

    // Whoever adds a text writes it in English first; players get all languages.
    std::vector<std::string> untranslated = content::FindUntranslated(words[1]);
    for (const std::string& line : untranslated)
      std::fprintf(stderr, "%s%s\n", engine::kShipping ? "error: " : "warning: ", line.c_str());

    std::string path = engine::Cat(words[2], ".unused.txt"), list;
    std::vector<std::string> unused = content::FindUnused(words[1], words[2], {words + 3, words + count});
    for (const std::string& file : unused) list += file + "\n";
    for (const std::string& column : content::FindUnreadColumns({words + 3, words + count})) list += column + "\n";
    std::ifstream before(path);
    if (std::string(std::istreambuf_iterator<char>(before), {}) != list) {
      std::ofstream(path) << list;
      if (!unused.empty()) std::printf("content: %zu files are used by nothing yet; %s names them\n", unused.size(), path.c_str());
    }
    return mistakes.empty() && (untranslated.empty() || !engine::kShipping) ? 0 : 1;
  } catch (const std::exception& e) {
    std::fputs(content::AsErrors(e.what()).c_str(), stderr);
    return 1;
  }
}
