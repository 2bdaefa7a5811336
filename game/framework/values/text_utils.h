// Values out of the texts of tables, and small changes of texts. What can't be read is logged and gives the stated value.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace Vantrel {
using namespace engine;

namespace StringUtils {
Vec3 StringToVector3(std::string_view text);                // "x,y,z"; else 0
// "x,y,z;turn x,turn y,turn z;field of view"; else place (1, 1, 1), no turn, 55, and false
bool ParsePosAndRot(std::string_view text, Vec3& position, Vec3& eulerAngles, float& fieldOfView);
int StringToInt(std::string_view text);                     // else 0
unsigned StringToUInt(std::string_view text);
std::vector<int> StringToIntList(std::string_view text);    // "a,b,c"
Colour StringToColor(std::string_view hexadecimal);         // "FF8000"; else white
std::string UPPER_UNDERLINE_2_UpperCamelCase(std::string_view text);  // HOTEL_LEVEL_PASS: HotelLevelPass
Colour HexToColor(std::string hexadecimal);        // "FF8000" or "FF800080"; throws when it isn't hexadecimal
std::string FirstCharToUpper(std::string text);
bool IsWordLetter(char32_t letter);                // or digit, of any script, or "_"
bool IsEmail(std::string_view text);               // whether it looks like an address; linear in its length
std::string SplitString(std::string_view text, std::size_t index);  // the part between "_"; throws beyond the last
}  // namespace StringUtils

namespace StringExtension {
bool IsEmptyString(std::string_view text);         // "" and "none"
}

namespace Sha1 {
std::string Hash(std::string_view text);           // Base64
std::string HashEx(std::string_view text);         // lower-case hexadecimal
}  // namespace Sha1

}  // namespace Vantrel
