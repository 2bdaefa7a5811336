// make_packs ASSETS OUTPUT: makes resource packs of the game's assets.
#include <cstdio>
#include <exception>

#include "tools/content/build.h"
#include "tools/packs/packs.h"

int main(int count, char** words) {
  if (count != 3) {
    std::fprintf(stderr, "make_packs ASSETS OUTPUT\n");
    return 2;
  }
  try {
    packs::Build(words[1], words[2]);
    return 0;
  } catch (const std::exception& e) {
    std::fputs(content::AsErrors(e.what()).c_str(), stderr);
    return 1;
  }
}
