// The cipher of values that the device keeps: the profile, configurations from the server, unfinished payments.
#pragma once

#include <optional>
#include <string>

namespace Vantrel {

namespace RijndaelManager {
std::string EncryptStringToBytes(const std::string& plainText);  // throws for an empty text
std::optional<std::string> DecryptStringFromBytes(const std::string& cipherText);  // nothing when it isn't one of ours
}  // namespace RijndaelManager

namespace Utils {
// In the preferences, enciphered, as Base64.
void SaveToLocal(const std::string& key, std::string text);  // throws for an empty text
// The default when there is none, or when it is damaged.
std::string ReadFromLocal(const std::string& key, const std::string& otherwise);
}  // namespace Utils

}  // namespace Vantrel
