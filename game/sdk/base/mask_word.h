// Words that nobody shall read in names and messages. Capitals don't matter, and words within words count too.
#pragma once

#include <span>
#include <string>
#include <string_view>

namespace Vantrel::MaskWord {

void SetWord(std::string_view word);
void SetWords(std::span<const std::string> words);
bool Check(std::string_view text);                                // true: none of them is in it
std::string Format(std::string_view text, char32_t mask = U'*');  // the mask for each letter of them; the longest word counts

}  // namespace Vantrel::MaskWord
