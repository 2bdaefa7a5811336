// Thai has no blanks between its words, and finding them takes a dictionary that the game doesn't carry.
#pragma once

#include <string>
#include <string_view>

namespace content {

// The text with a zero-width space wherever a line may end inside Thai.
std::string MarkThaiWords(std::string_view text);

}  // namespace content
