// compile_content CONTENT OUTPUT: makes the game's assets of the authored files.
// compile_content DRAWING.svg ICON.png: the window's icon.
#include <cstdio>
#include <exception>

#include "tools/content/build.h"

int main(int count, char** words) {
  if (count != 3) {
    std::fprintf(stderr, "compile_content CONTENT OUTPUT\n");
    return 2;
  }
  try {
    if (std::string_view(words[2]).ends_with(".png")) content::MakeIcon(words[1], words[2]);
    else content::Build(words[1], words[2]);
    return 0;
  } catch (const std::exception& e) {
    std::fputs(content::AsErrors(e.what()).c_str(), stderr);
    return 1;
  }
}
