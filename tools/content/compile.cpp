// compile_content CONTENT OUTPUT: makes the game's assets of the authored files.
#include <cstdio>
#include <exception>

#include "tools/content/build.h"

int main(int count, char** words) {
  if (count != 3) {
    std::fprintf(stderr, "compile_content CONTENT OUTPUT\n");
    return 2;
  }
  try {
    content::Build(words[1], words[2]);
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
