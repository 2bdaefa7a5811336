#include "game/sdk/base/mask_word.h"

#include <map>

#include "engine/base/text.h"

namespace Vantrel::MaskWord {
using namespace engine;
namespace {

// Every word, and every beginning of one; true: a whole word.
std::map<std::u32string, bool, std::less<>> wordDict;

char32_t Small(char32_t letter) {
  auto within = [=](char32_t first, char32_t last) { return letter >= first && letter <= last; };
  if (within('A', 'Z') || (within(0xC0, 0xDE) && letter != 0xD7) || within(0x391, 0x3A9) || within(0x410, 0x42F))
    return letter + 32;
  if (within(0x400, 0x40F)) return letter + 80;
  return letter;
}

std::u32string Letters(std::string_view text) {
  std::u32string letters;
  for (std::size_t at = 0; at < text.size();) letters += NextLetter(text, at);
  return letters;
}

std::u32string Small(std::u32string letters) {
  for (char32_t& letter : letters) letter = Small(letter);
  return letters;
}

// How many letters the longest word has that begins at a place; 0: none does.
std::size_t WordAt(std::u32string_view text, std::size_t at) {
  std::size_t longest = 0;
  for (std::size_t length = 1; at + length <= text.size(); ++length) {
    auto found = wordDict.find(text.substr(at, length));
    if (found == wordDict.end()) break;
    if (found->second) longest = length;
  }
  return longest;
}

}  // namespace

void SetWord(std::string_view word) {
  std::u32string letters = Small(Letters(word));
  if (letters.empty()) return;
  for (std::size_t length = 1; length < letters.size(); ++length) wordDict.try_emplace(letters.substr(0, length), false);
  wordDict[letters] = true;
}

void SetWords(std::span<const std::string> words) {
  for (const std::string& word : words) SetWord(word);
}

bool Check(std::string_view text) {
  std::u32string letters = Small(Letters(text));
  for (std::size_t at = 0; at < letters.size(); ++at)
    if (WordAt(letters, at)) return false;
  return true;
}

std::string Format(std::string_view text, char32_t mask) {
  std::u32string letters = Letters(text), small = Small(letters);
  for (std::size_t at = 0; at < letters.size();) {
    std::size_t length = WordAt(small, at);
    letters.replace(at, length, length, mask);
    at += length ? length : 1;
  }
  std::string out;
  for (char32_t letter : letters) AppendLetter(out, letter);
  return out;
}

}  // namespace Vantrel::MaskWord
