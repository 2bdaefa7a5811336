// check_content CONTENT ASSETS CODE...: tells what is wrong with the assets. "ASSETS.unused.txt" names files and columns that nothing
// uses, "ASSETS.untranslated.txt" the texts that a language lacks.
#include <cstdio>
#include <fstream>
#include <iterator>

#include "engine/base/log.h"
#include "tools/check/check.h"
#include "tools/check/tables.h"
#include "tools/content/build.h"

// False: the file held them already.
static bool WriteLines(const std::string& path, const std::vector<std::string>& lines) {
  std::string text;
  for (const std::string& line : lines) text += line + "\n";
  std::ifstream before(path);
  if (before && std::string(std::istreambuf_iterator<char>(before), {}) == text) return false;
  std::ofstream(path) << text;
  return true;
}

int main(int count, char** words) {
  if (count < 4) {
    std::fprintf(stderr, "check_content CONTENT ASSETS CODE...\n");
    return 2;
  }
  try {
    std::vector<std::string> mistakes = content::FindMistakes(words[1], words[2], {words + 3, words + count});
    for (const std::string& mistake : mistakes) std::fputs(content::AsErrors(mistake).c_str(), stderr);

    // Whoever adds a text writes it in English first; players get all languages.
    const std::vector<std::string> untranslated = content::FindUntranslated(words[1]);
    const std::string missing = engine::Cat(words[2], ".untranslated.txt");
    WriteLines(missing, untranslated);
    if (!untranslated.empty())
      std::fprintf(stderr, "%s: missing translations: %zu, which %s names\n", engine::kShipping ? "error" : "warning",
                   untranslated.size(), missing.c_str());

    std::vector<std::string> unused = content::FindUnused(words[1], words[2], {words + 3, words + count});
    const std::size_t files = unused.size();
    for (std::string& column : content::FindUnreadColumns({words + 3, words + count})) unused.push_back(std::move(column));
    const std::string path = engine::Cat(words[2], ".unused.txt");
    if (WriteLines(path, unused) && files)
      std::printf("content: %zu files are used by nothing yet; %s names them\n", files, path.c_str());
    return mistakes.empty() && (untranslated.empty() || !engine::kShipping) ? 0 : 1;
  } catch (const std::exception& e) {
    std::fputs(content::AsErrors(e.what()).c_str(), stderr);
    return 1;
  }
}
