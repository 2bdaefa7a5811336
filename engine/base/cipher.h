// Ciphers, digests and packed forms, as the profile, the tables and the server's messages use them. Bytes travel in strings.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// AES with PKCS#7 padding. A key or start value of another length throws. Deciphering gives nothing when the bytes can't have
// come from this key.
std::string EncryptAes256Cbc(std::string_view plain, std::string_view key, std::string_view start);  // 32 and 16 bytes
std::optional<std::string> DecryptAes256Cbc(std::string_view bytes, std::string_view key, std::string_view start);
std::string EncryptAes128Ecb(std::string_view plain, std::string_view key);  // 16 bytes
std::optional<std::string> DecryptAes128Ecb(std::string_view bytes, std::string_view key);

std::string Rc4(std::string_view data, std::string_view key);  // there and back; no byte of the key stream is dropped

std::string Md5(std::string_view data);          // 16 bytes
std::string Sha1(std::string_view data);         // 20 bytes
std::string HmacSha256(std::string_view data, std::string_view key);  // 32 bytes: only who has the key can make them
std::string Md5OfFile(const std::string& path);  // in Hex; "" when it can't be read
std::string Hex(std::string_view bytes);         // lower case

std::string ToBase64(std::string_view bytes);  // standard letters, padded
std::optional<std::string> FromBase64(std::string_view text);

std::string Gzip(std::string_view data);
// Nothing when the bytes are damaged, or when more than `most` would come out.
std::optional<std::string> Gunzip(std::string_view data, std::size_t most = 64 << 20);

}  // namespace engine
